/** The prices of one printing's graded copies: PSA's 10 and everything below on one scale, other companies' 10s beside it. */
import { memo, useState } from 'react';
import { GRADED_SOURCE_NAME, tierLabel } from '@app/components/cards/gradeLabels';
import {
  CHEVRON_CLEARANCE,
  CollapseChevron,
  Collapsible,
  useCollapsedPref,
} from '@app/components/ui/Collapsible';
import { InfoContainer } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { gradedBarLayout, gradedPriceRows, gradedPrintingChips } from '@app/lib/prices/priceRows';
import { useAppState } from '@app/store/useAppState';
import { PrintingChips } from './PrintingChips';
import styles from './GradedPrices.module.css';

/**
 * The key names no card, so folding the section on one card holds for the others too.
 */
export const COLLAPSED_STORAGE_KEY = 'gradedPrices.collapsed';

/**
 * Goes from the item to its printings, from the shown printing to its price rows, and from those
 * to the layout in bars and tens. It draws nothing when there is no graded printing or when the
 * shown one has no rows. Because the item is the only prop, memo skips renders in which the parent
 * passes the same object.
 */
export const GradedPrices = memo(function GradedPrices({ item }: { item: CatalogItem }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  useVariantTypesVersion();
  // Stays undefined until a chip is pressed, so the first printing is shown by default.
  const [chosen, setChosen] = useState<VariantCode>();
  const [collapsed, toggle] = useCollapsedPref(COLLAPSED_STORAGE_KEY);

  const printings = gradedPrintingChips(item);
  // The choice is checked against the current printings on each render. If the item changes and no
  // longer offers the chosen code, the first printing takes over; with no printings at all this is
  // undefined.
  const shown = printings.find(({ code }) => code === chosen) ?? printings[0];
  const rows = shown ? gradedPriceRows(item, shown.code, currency) : [];
  // Has to stay below the hooks above, since React needs the same hooks to run in each render.
  if (!shown || rows.length === 0) return null;

  // Splits the rows in two: bars carry a fraction that sets their length on the common scale,
  // while tens show a label and a price without a bar. Either may be empty, and its block is then
  // left out.
  const { bars, tens } = gradedBarLayout(rows);
  const title = t('components.grading.prices.title');
  // Joins grade and price into one phrase. The rows have the role of an image, so a screen reader
  // reads this phrase and not the separate texts inside.
  const spoken = (grade: string, price: string) => t('components.grading.prices.a11y', { grade, price });
  return (
    <InfoContainer
      title={title}
      titleMarginBottom={0}
      titleRight={<div style={{ inlineSize: CHEVRON_CLEARANCE }} />}
    >
      <Collapsible expanded={!collapsed}>
        <div className={styles.body}>
          {printings.length > 1 ? (
            <PrintingChips
              wraps
              choices={printings}
              selected={shown.code}
              onSelect={setChosen}
              spokenLabel={(printing) => t('components.grading.prices.printingA11y', { printing })}
            />
          ) : (
            item.variants.length > 1 && <CustomText className={styles.printing}>{shown.label}</CustomText>
          )}
          {bars.length > 0 && (
            <div className={styles.bars}>
              {bars.map(({ tier, price, fraction }) => {
                // The same label is drawn and spoken. The bar's width comes from the fraction:
                // 0.25 fills a quarter of the track, as 25%.
                const label = tierLabel(t, tier);
                return (
                  <div key={tier} role="img" aria-label={spoken(label, price)} className={styles.bar}>
                    <CustomText numberOfLines={1} className={styles.grade}>
                      {label}
                    </CustomText>
                    <div className={styles.track}>
                      <div className={styles.fill} style={{ inlineSize: `${fraction * 100}%` }} />
                    </div>
                    <CustomText tabular className={styles.price}>
                      {price}
                    </CustomText>
                  </div>
                );
              })}
            </div>
          )}
          {tens.length > 0 && (
            <div className={styles.tens}>
              {tens.map(({ tier, price }) => {
                // The tier serves as the key, so it must not occur twice within this group.
                const label = tierLabel(t, tier);
                return (
                  <div key={tier} role="img" aria-label={spoken(label, price)} className={styles.ten}>
                    <CustomText className={styles.grade}>{label}</CustomText>
                    <CustomText tabular className={styles.price}>
                      {price}
                    </CustomText>
                  </div>
                );
              })}
            </div>
          )}
          <CustomText className={styles.credit}>{GRADED_SOURCE_NAME}</CustomText>
        </div>
      </Collapsible>
      <CollapseChevron expanded={!collapsed} onPress={toggle} label={title} />
    </InfoContainer>
  );
});
