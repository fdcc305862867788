/*
 * Shows what a card is worth: the headline price, the market price of each printing, and a
 * collapsible list of prices by condition for one printing at a time. The price helpers turn the
 * item and the user's currency into rows, which are rendered as they come. The state kept here is
 * the printing picked for the conditions and whether their list is collapsed.
 */
import { memo, useState } from 'react';
import {
  CHEVRON_CLEARANCE,
  CollapseChevron,
  Collapsible,
  useCollapsedPref,
} from '@app/components/ui/Collapsible';
import { ConditionBadge, conditionNameKey } from '@app/components/catalog/Condition';
import { InfoContainer } from '@app/components/ui/placeholders';
import { ConditionPrintingMenu } from '@app/components/catalog/PrintingMenu';
import { CustomText } from '@app/components/ui/Text';
import { useItem, usePeekItem, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import {
  conditionPriceRows,
  conditionPrintingChoices,
  itemVariantPrices,
  shownConditionPrinting,
  variantPriceRows,
} from '@app/lib/prices/priceRows';
import { useAppState } from '@app/store/useAppState';
import styles from './ValueContainer.module.css';

/**
 * Names the stored preference. Under another value, a choice that users have already made wouldn't
 * be found.
 */
export const CONDITION_COLLAPSED_STORAGE_KEY = 'conditionPrices.collapsed';

/**
 * Shared by both components, so the headline and the rows below it are converted to the same
 * currency.
 */
const useDisplayCurrency = () => useAppState(({ loginReducer }) => loginReducer.currency);

export function MarketValue({ cardId }: { cardId: string }) {
  const { t } = useTranslation();
  const currency = useDisplayCurrency();
  const item = usePeekItem(cardId);
  // Tells a missing item from a missing price. Only an item whose headline is null gets the "no
  // data" text; without an item, the dash stands in if formatting gives nothing. A headline of 0
  // isn't null, so it is formatted like any other price.
  const value =
    item && item.headline === null
      ? t('components.marketValue.noData')
      : (formatConvertedPrice(item?.headline, currency) ?? '–');
  return (
    <CustomText as="h2" variant="title" numberOfLines={1} minimumFontScale={0.6}>
      {t('components.marketValue.withValue', { value })}
    </CustomText>
  );
}

/** The card's prices: its headline price, and those by printing and by condition. */
export const ValueContainer = memo(function ValueContainer({ cardId }: { cardId: string }) {
  const { t } = useTranslation();
  const currency = useDisplayCurrency();
  const { item } = useItem(cardId);
  useVariantTypesVersion();

  // Stored with the card's id, as the screen reuses this component for the next card. A code
  // picked for the former card then counts as no choice, and null is passed on below.
  const [chosen, setChosen] = useState<{ cardId: string; code: VariantCode }>();
  // The preference says "collapsed" while the list and its chevron take "expanded", hence the
  // negation at both.
  const [collapsed, toggle] = useCollapsedPref(CONDITION_COLLAPSED_STORAGE_KEY, true);

  const printings = variantPriceRows(itemVariantPrices(item), currency);
  const choices = conditionPrintingChoices(item);
  // The order matters: the choices decide which printing can be shown, and that printing decides
  // the condition rows.
  const shown = shownConditionPrinting(item, choices, chosen?.cardId === cardId ? chosen.code : null);
  const conditions = conditionPriceRows(item, shown, currency);
  const title = t('components.condition.prices.title');

  // Space for the chevron is reserved only when there are condition rows, as it is rendered only
  // then. `item!` relies on `conditionPriceRows` giving no rows without an item. Elements with the
  // role "img" hide their content from screen readers, so their labels must carry both the names
  // and the prices.
  return (
    <InfoContainer>
      <div style={{ paddingInlineEnd: conditions.length > 0 ? CHEVRON_CLEARANCE : 0 }}>
        <MarketValue cardId={cardId} />
      </div>
      {printings.length > 0 && (
        <div
          className={styles.printings}
          role="img"
          aria-label={printings
            .map(({ label, market }) => t('components.valueContainer.rowA11y', { label, price: market }))
            .join(', ')}
        >
          {printings.map(({ variant, label, market }) => (
            <div key={variant} className={styles.printing}>
              <CustomText numberOfLines={1} className={styles.name}>
                {label}
              </CustomText>
              <CustomText tabular className={styles.price}>
                {market}
              </CustomText>
            </div>
          ))}
        </div>
      )}
      {conditions.length > 0 && (
        <>
          <Collapsible expanded={!collapsed} bottomSlop={8}>
            <div className={styles.conditionsTitle}>
              <CustomText numberOfLines={1} className={styles.name}>
                {title}
              </CustomText>
              {item!.variants.length > 1 && (
                <ConditionPrintingMenu
                  choices={choices}
                  selected={shown}
                  onSelect={(code) => setChosen({ cardId, code })}
                />
              )}
            </div>
            <div className={styles.conditions}>
              {conditions.map(({ condition, price }) => (
                <div
                  key={condition}
                  className={styles.condition}
                  role="img"
                  aria-label={t('components.condition.prices.a11y', {
                    condition: t(conditionNameKey(condition)),
                    price,
                  })}
                >
                  <ConditionBadge condition={condition} />
                  <CustomText tabular className={styles.price}>
                    {price}
                  </CustomText>
                </div>
              ))}
            </div>
          </Collapsible>
          <CollapseChevron expanded={!collapsed} onPress={toggle} label={title} />
        </>
      )}
    </InfoContainer>
  );
});
