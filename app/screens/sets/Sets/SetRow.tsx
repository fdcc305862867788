/*
 * Draws one set as a pressable row with its symbol, name, count of owned cards and progress, and
 * opens the set's screen when pressed. It looks nothing up about the user: the caller passes in
 * `collected`, and the total comes from the set's own card count. Both the series and the flat
 * list use it, and only the latter asks for the release date.
 */
import { memo } from 'react';
import { useNavigation, type NavigationProp } from '@react-navigation/core';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ProgressBar } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { formatSetReleaseMonthYear } from '@app/lib/catalog/browsing/setDates';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { RouteParams } from '@app/navigation/routes';
import styles from './Sets.module.css';

interface Props {
  set: CatalogSet;
  /** How many different cards of it the user has. */
  collected: number;
  /**
   * Left out, it also selects the spoken label that has no date.
   */
  showReleaseDate?: boolean;
}

/** A set and how much of it the user has; sealed products don't count. */
export const SetRow = memo(function SetRow({ set, collected, showReleaseDate }: Props) {
  const { t, currentLanguage } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams>>();
  const { name, itemCountCards: total } = set;
  const symbol = resolveStoredImageUrl(set.symbol);
  const date = showReleaseDate ? formatSetReleaseMonthYear(set, currentLanguage) : null;
  // A set without cards gets 0 instead of a division by zero, and its percentage is hidden. With
  // 45 of 180 cards the value is 0.25, shown as 25%.
  const progress = total > 0 ? collected / total : 0;
  // Compares the counts, not the rounded percentage: 399 of 400 cards already read as 100% but
  // aren't complete. The check on `total` keeps a set without cards from passing as 0 of 0.
  const isComplete = total > 0 && collected >= total;
  return (
    <Pressable
      accessibilityLabel={
        date
          ? t('screens:setsList.setRowWithDateA11y', { name, date, collected, total })
          : t('screens:setsList.setRowA11y', { name, collected, total })
      }
      className={styles.set}
      onPress={() => navigation.navigate('Set', { setId: set.id })}
    >
      <span className={styles.symbol}>{symbol && <CachedImage uri={symbol} />}</span>
      <span className={styles.setText}>
        <span className={styles.setTitle}>
          <CustomText dir="auto" numberOfLines={1} className={styles.name}>
            {name}
          </CustomText>
          <span className={styles.owned} data-owned={isComplete ? 'all' : collected > 0 ? 'some' : 'none'}>
            {isComplete && <MaterialDesignIcons name="check-circle" size={16} />}
            <CustomText variant="bodySmall" tabular>
              {formatLocaleNumber(collected)}/{formatLocaleNumber(total)}
            </CustomText>
          </span>
        </span>
        <span className={styles.progress}>
          <ProgressBar progress={progress} className={styles.bar} />
          {total > 0 && (
            <CustomText variant="caption" tabular className={styles.percent}>
              {Math.round(progress * 100)}%
            </CustomText>
          )}
        </span>
        {date && (
          <CustomText variant="caption" className={styles.date}>
            {date}
          </CustomText>
        )}
      </span>
    </Pressable>
  );
});
