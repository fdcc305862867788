/*
 * Renders one line with the age of a category's prices, in a wording chosen by whether the
 * category is in the PriceCharting list. The age is worked out during render, so it moves on only
 * when something renders the line again.
 */
import { useEffect, useReducer } from 'react';
import { useNavigation } from '@react-navigation/core';
import { CustomText } from '@app/components/ui/Text';
import { PC_PRICED_CATEGORY_IDS } from '@app/lib/catalog/categories';
import { useValuesSyncedAt } from '@app/lib/catalog/hooks';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { timeSince } from '@app/lib/timeSince';
import styles from './Card.module.css';

/** The source and age of the prices. The age is computed anew whenever the screen comes to the front. */
export function MarketDataLine({ categoryId }: { categoryId: CategoryId }) {
  const { t, currentLanguage } = useTranslation();
  const navigation = useNavigation();
  const syncedAt = useValuesSyncedAt(categoryId);
  // The count is never read; raising it is merely a way to render again.
  const [, tellAgain] = useReducer((count: number) => count + 1, 0);
  // addListener returns the function that unsubscribes, and the effect hands it to React as its
  // cleanup.
  useEffect(() => navigation.addListener('focus', tellAgain), [navigation]);

  const age = { timeSince: timeSince(syncedAt, currentLanguage) };
  return (
    <CustomText as="p" className={styles.marketData}>
      {PC_PRICED_CATEGORY_IDS.includes(categoryId)
        ? t('screens:card.marketDataUpdatedPriceCharting', age)
        : t('screens:card.marketDataUpdated', age)}
    </CustomText>
  );
}
