/*
 * Shows the price range of the filter as a slider with a read-out. Prices in dollars are converted
 * to the display currency, from which the stops are built; the range is converted the same way and
 * turned into stop indexes. A moved thumb takes the way back, from indexes to amounts to dollars,
 * and ends in onChange. While prices load, a placeholder stands in for the slider.
 */
import { memo, useMemo } from 'react';
import { FilterSection } from '@app/components/filters';
import type { FilterSheetRequest } from '@app/lib/sheets/filter';
import { SkeletonBar, SkeletonGroup, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { currencyEntry } from '@app/lib/currency';
import { convertUsd, formatLocaleNumber, usdFromDisplay, useTranslation } from '@app/lib/i18n';
import {
  buildValueStops,
  distinctPriceCount,
  indicesToRange,
  rangeToIndices,
  type ValueRange,
} from '@app/lib/cardFilter/valueRange';
import styles from './FilterSheet.module.css';
import { ValueRangeSlider } from './ValueRangeSlider';

interface Props extends Pick<FilterSheetRequest, 'currency' | 'priceOverride'> {
  /** All items of the list, without its filter. */
  items: readonly CatalogListKey[];
  /** In US dollars. */
  range: ValueRange | null;
  onChange: (range: ValueRange | null) => void;
}

/**
 * A constant object, so that falling back to it doesn't invalidate the memo that depends on the
 * currency.
 */
const DOLLARS = { ...currencyEntry('USD'), rate: 1 };
const WHOLE = { maximumFractionDigits: 0 };
const CENTS = { minimumFractionDigits: 2, maximumFractionDigits: 2 };

/** The filter holds US dollars; the slider stops at round amounts of the user's own currency. */
export const ValueBlock = memo(function ValueBlock({
  items,
  priceOverride,
  currency: wanted,
  range,
  onChange,
}: Props) {
  const { t } = useTranslation();
  // Converting one dollar tests whether the wanted currency is usable. If that gives null, amounts
  // are shown in dollars, and the assertion on wanted is reached only after the test has passed.
  const currency = convertUsd(1, wanted) === null ? DOLLARS : wanted!;
  // Null means that the overriding prices are still on their way; undefined means there are none,
  // and the headline prices count.
  const isLoading = priceOverride === null;

  // With overriding prices, an item missing from the map has no price and doesn't fall back to its
  // headline. prices stays in dollars, while the stops are in the display currency.
  const { prices, stops } = useMemo(() => {
    const prices = isLoading
      ? []
      : items.map(({ id, headline }) => (priceOverride ? (priceOverride.get(String(id)) ?? null) : headline));
    const amounts = prices.map((price) => convertUsd(price, currency)).filter((amount) => amount !== null);
    return { prices, stops: buildValueStops(amounts) };
  }, [items, priceOverride, isLoading, currency]);

  // Three items at the same price offer nothing to narrow, so the block is hidden. A range that is
  // already set keeps it visible so that it can be removed.
  const isUseful = stops.length > 1 && (range !== null || distinctPriceCount(prices) > 1);
  if (!isLoading && !isUseful) return null;

  // The direction is given by the function passed in. A bound that is missing or can't be
  // converted becomes undefined.
  const convert = (bound: number | undefined, by: typeof convertUsd) => by(bound, currency) ?? undefined;
  const [low, high] = rangeToIndices(
    range && { min: convert(range.min, convertUsd), max: convert(range.max, convertUsd) },
    stops,
  );
  const labelOf = (stop: number) => {
    const amount = stops[stop] ?? 0;
    // Whole amounts appear without decimals and others with two, as in 12 and 12.50.
    return currency.symbol + formatLocaleNumber(amount, Number.isInteger(amount) ? WHOLE : CENTS);
  };
  const isAny = low === 0 && high === stops.length - 1;

  return (
    <FilterSection
      title={t('components.filterCardsModal.value')}
      accessory={
        !isLoading && (
          <CustomText tabular className={styles.readout} data-set={range ? '' : undefined}>
            {isAny ? t('components.filterCardsModal.valueAny') : `${labelOf(low)} – ${labelOf(high)}`}
          </CustomText>
        )
      }
    >
      {isLoading ? (
        <SliderPlaceholder />
      ) : (
        <ValueRangeSlider
          stopCount={stops.length}
          lo={low}
          hi={high}
          labelFor={labelOf}
          onChange={(low, high) => {
            // Null is handed on unchanged and clears the range.
            const chosen = indicesToRange(low, high, stops);
            onChange(
              chosen && {
                min: convert(chosen.min, usdFromDisplay),
                max: convert(chosen.max, usdFromDisplay),
              },
            );
          }}
        />
      )}
    </FilterSection>
  );
});

const SliderPlaceholder = () => (
  <SkeletonGroup className={styles.sliderPlaceholder}>
    <SkeletonBar width="100%" height={4} />
    <SkeletonBar width={24} height={24} radius={SKELETON_RADIUS.pill} />
    <SkeletonBar width={24} height={24} radius={SKELETON_RADIUS.pill} />
  </SkeletonGroup>
);
