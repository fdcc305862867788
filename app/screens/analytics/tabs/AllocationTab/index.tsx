/** How the copies are spread over one dimension after another: by what they are worth, or by how many there are. */
import { useEffect, useMemo, useState } from 'react';
import {
  bucketBar,
  bucketLabel,
  bucketLink,
  type BucketLabelContext,
} from '@app/components/analytics/buckets';
import { ChipRow } from '@app/components/analytics/controls';
import {
  analyticsStyles,
  RankedBars,
  RankedBarsSkeleton,
  SectionCard,
  StackedBar,
} from '@app/components/analytics/sections';
import { Button } from '@app/components/ui/Button';
import { SkeletonBar } from '@app/components/ui/placeholders';
import {
  breakdown,
  DIMENSIONS,
  NO_SETS,
  priceBands,
  rankBuckets,
  yearBuckets,
  type AnalyticsDimension,
  type Measure,
} from '@app/lib/analytics/allocation';
import { readDimension, writeDimension } from '@app/lib/analytics/preferences';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { sumBy } from '@app/utils/sums';
import styles from './AllocationTab.module.css';
import { MeasureToggle } from './MeasureToggle';
import { estimatedShape, rememberedShape, rememberShape } from './shapes';
import { useBuckets } from './useBuckets';

/**
 * The filters among these (list, region, product, grading) describe what the rows were already
 * narrowed to; they aren't applied to the rows again here.
 */
type Props = Pick<
  AnalyticsTabProps,
  | 'rows'
  | 'summary'
  | 'listId'
  | 'region'
  | 'product'
  | 'grading'
  | 'heldRegions'
  | 'listNames'
  | 'currency'
  | 'openLink'
> & { dimensions?: readonly AnalyticsDimension[] };

/**
 * The most ranked bars shown while folded; the toggle appears only above this number.
 */
const FEW = 10;
/**
 * The most shown when unfolded. Beyond it the button says "more" instead of "all".
 */
const MANY = 100;

export default function AllocationTab({ dimensions = DIMENSIONS, ...props }: Props) {
  const { t } = useTranslation();
  // The function itself is passed, so the stored preference is read once, on mount, and not on
  // each render.
  const [chosen, setChosen] = useState(readDimension);
  const offered = useOfferedDimensions(dimensions, props);
  // A choice that isn't offered falls back to the first that is, or to "set" if none is. Neither
  // the state nor the preference is changed, so the choice returns when a filter that excluded it
  // is lifted.
  const dimension = offered.includes(chosen) ? chosen : (offered[0] ?? 'set');
  return (
    <div className={analyticsStyles.tab}>
      <ProductSplit {...props} />
      <div className={analyticsStyles.bleed}>
        <ChipRow
          testID="dimension-chips"
          a11yLabel={t('screens:portfolioAnalytics.tabs.allocation')}
          options={offered.map((value) => ({
            value,
            label: t(`screens:portfolioAnalytics.allocation.dimension.${value}`),
          }))}
          value={dimension}
          onChange={(value) => {
            // The state updates this view at once, while the write keeps the choice for the next
            // mount.
            setChosen(value);
            writeDimension(value);
          }}
        />
      </div>
      <DimensionCard {...props} dimension={dimension} />
      <PriceBands {...props} />
    </div>
  );
}

type Scope = Omit<Props, 'dimensions'>;

/** Leaves out dimensions that couldn't split the shown rows, such as the region once one is chosen. */
function useOfferedDimensions(
  dimensions: readonly AnalyticsDimension[],
  { rows, listId, region, product, heldRegions, listNames }: Scope,
): AnalyticsDimension[] {
  // One row with a grader is enough to offer both grading dimensions.
  const hasGraded = useMemo(() => rows.some(({ grader }) => grader !== null), [rows]);
  return dimensions.filter((dimension) => {
    switch (dimension) {
      case 'region':
        // Needs at least two held regions and no chosen one, as otherwise the split would be a
        // single bar.
        return region === null && heldRegions.length > 1;
      case 'product':
        return product === 'all';
      case 'list':
        // The same reasoning as for the region: two lists or more, and none chosen.
        return listId === null && listNames.size > 1;
      case 'grading':
      case 'grade':
        return hasGraded;
      default:
        return true;
    }
  });
}

function DimensionCard({ dimension, ...scope }: Scope & { dimension: AnalyticsDimension }) {
  const { t } = useTranslation();
  const { rows, summary, listId, region, product, grading, heldRegions, listNames, currency } = scope;
  const text = (key: string) => t(`screens:portfolioAnalytics.allocation.${key}`);
  // Starts with the count if the rows are worth nothing, where bars by value would all be empty.
  // This is decided once on mount; later changes of the worth don't move the toggle.
  const [measure, setMeasure] = useState<Measure>(() => (summary.valueUsd > 0 ? 'value' : 'count'));
  // Another dimension begins folded.
  const [expanded, setExpanded] = useState<AnalyticsDimension | null>(null);
  // Storing the dimension instead of a flag folds the others without an effect. Unfolding "set"
  // and moving to "year" gives false, while going back to "set" finds it still unfolded.
  const isExpanded = expanded === dimension;

  const { buckets, names, isWaiting } = useBuckets(rows, dimension);
  const isYears = dimension === 'year';
  // Years are never cut to a limit, so there is nothing to unfold.
  const hasToggle = !isYears && buckets.length > FEW;
  // Years go through their own function and keep all its buckets. The other dimensions are ranked
  // by the measure and cut to 10 or 100, and the rest may come back as one `other` bucket.
  const { shown, other, otherCount } = useMemo(
    () =>
      isYears
        ? { shown: yearBuckets(buckets, measure), other: null, otherCount: 0 }
        : rankBuckets(buckets, measure, isExpanded ? MANY : FEW),
    [buckets, measure, isExpanded, isYears],
  );
  // The region is the chosen one or, failing that, the only one held. With several held it is
  // null, as no single region fits the labels.
  const context: BucketLabelContext = {
    ...names,
    listNames,
    otherCount,
    region: region ?? (heldRegions.length === 1 ? heldRegions[0]! : null),
  };
  // The bar for the rest goes last, whatever its size. A bucket without a link gets a disabled
  // bar, by the same `bucketLink` call that a press uses.
  const bars = (other ? [...shown, other] : shown).map((bucket) => ({
    ...bucketBar(t, dimension, bucket, context, { measure, currency }),
    disabled: bucketLink(dimension, bucket.key, listNames) === null,
  }));

  // The filters and the dimension tell the shapes apart; a null filter becomes the text "null", so
  // it keeps its place in the key. The measure isn't part of it, so both measures share one shape.
  const shapeKey = [listId, region, product, grading, dimension].map(String).join('|');
  // Shapes are remembered only from a loaded, folded card. An unfolded one could have a hundred
  // bars, and the next skeleton would be far too high.
  const isWhole = !isWaiting && !isExpanded;
  const barCount = bars.length;
  // Depends on plain values rather than on `bars`, which is a new array on each render and would
  // run the effect each time.
  useEffect(() => {
    if (isWhole) rememberShape(shapeKey, { rows: barCount, toggle: hasToggle });
  }, [isWhole, shapeKey, barCount, hasToggle]);
  // False unless waiting, which also picks the branch below. A shape seen before under the same
  // key comes first, and only without one is it estimated from the rows.
  const shape = isWaiting && (rememberedShape(shapeKey) ?? estimatedShape(rows, dimension, FEW));

  return (
    <SectionCard title={text(`dimension.${dimension}`)}>
      <MeasureToggle value={measure} onChange={setMeasure} />
      {shape ? (
        <div data-testid="allocation-skeleton">
          <RankedBarsSkeleton count={shape.rows} />
          {shape.toggle && (
            <div className={styles.togglePlace}>
              <SkeletonBar width={88} height={14} />
            </div>
          )}
        </div>
      ) : (
        <RankedBars
          testID="allocation-bars"
          rows={bars}
          onPressRow={(key) => {
            // Null means that the bucket leads nowhere, and then the press does nothing.
            const link = bucketLink(dimension, key, listNames);
            if (link) scope.openLink(link);
          }}
        />
      )}
      {hasToggle && !isWaiting && (
        <Button
          compact
          testID="allocation-toggle"
          className={analyticsStyles.cardEndToggle}
          onPress={() => setExpanded(isExpanded ? null : dimension)}
        >
          {text(isExpanded ? 'showLess' : buckets.length > MANY ? 'showMore' : 'showAll')}
        </Button>
      )}
    </SectionCard>
  );
}

/**
 * Enough for labelling the product split, which has no sets, series or lists to name.
 */
const NO_NAMES: BucketLabelContext = {
  setNames: new Map(),
  seriesNames: new Map(),
  listNames: new Map(),
  otherCount: 0,
  region: null,
};

/** Singles against sealed products, for whoever has both. */
function ProductSplit({ rows, summary }: Scope) {
  const { t } = useTranslation();
  // No limit is given, so no part is folded away. Parts with a share of 0, such as products
  // without any value, are dropped before they are counted.
  const parts = useMemo(
    () =>
      rankBuckets(breakdown(rows, 'product', NO_SETS), 'value', null).shown.filter(({ share }) => share > 0),
    [rows],
  );
  // A bar with one part would say nothing, and without any worth the shares have no meaning.
  if (parts.length < 2 || summary.valueUsd <= 0) return null;
  return (
    <SectionCard title={t('screens:portfolioAnalytics.allocation.dimension.product')}>
      <StackedBar
        testID="product-split"
        segments={parts.map(({ key, share }) => ({
          key,
          label: bucketLabel(t, 'product', key, NO_NAMES),
          share,
        }))}
      />
    </SectionCard>
  );
}

function PriceBands({ rows, summary, currency }: Scope) {
  const { t } = useTranslation();
  // Each band runs from `fromUsd` to `toUsd`; a null `toUsd` marks a band without an upper end,
  // which gets its own wording.
  const bands = useMemo(() => priceBands(rows), [rows]);
  // The shares are of copies, not of money: 30 copies in a band out of 120 in all give 0.25.
  const total = sumBy(bands, ({ qty }) => qty);
  const price = (usd: number) => formatConvertedPrice(usd, currency);
  // A total of 0 would make each share a division by zero. The price of 1 tests whether the
  // currency can be formatted at all, since the labels consist of prices.
  if (total === 0 || price(1) === null) return null;
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.allocation.priceBands')}
      note={
        summary.unpricedQty > 0
          ? t('screens:portfolioAnalytics.pricing.unpriced', { count: summary.unpricedQty })
          : undefined
      }
    >
      <RankedBars
        testID="price-bands"
        rows={bands.map(({ fromUsd, toUsd, qty }) => ({
          key: String(fromUsd),
          label:
            toUsd === null
              ? t('screens:portfolioAnalytics.allocation.bandOpen', { from: price(fromUsd) })
              : t('screens:portfolioAnalytics.allocation.bandRange', {
                  from: price(fromUsd),
                  to: price(toUsd),
                }),
          valueText: formatLocaleNumber(qty),
          share: qty / total,
        }))}
      />
    </SectionCard>
  );
}
