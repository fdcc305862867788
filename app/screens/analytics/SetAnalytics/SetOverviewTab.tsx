/*
 * Analyses the user's own copies of a set, in the product and grading scope that arrives with the
 * props. Most sections work from `rows` and `summary`, which are already filtered; the progress,
 * the share of the set and the comparison with it also need the set's cards or its index file.
 * Those parts depend on separate loads, so each decides for itself whether to show a figure, a
 * placeholder or nothing. The scope also decides which sections are mounted at all. The
 * breakdown's dimension is the one choice made here that is stored for later visits.
 */
import { useMemo, useState } from 'react';
import { bucketBar } from '@app/components/analytics/buckets';
import {
  ANALYTICS_WINDOWS,
  ChipRow,
  StatTile,
  WindowChips,
  type AnalyticsWindow,
} from '@app/components/analytics/controls';
import { analyticsStyles, RankedBars, SectionCard } from '@app/components/analytics/sections';
import { estimateChange } from '@app/components/cards/estimateChange';
import { SkeletonBar, SkeletonGroup, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { rankBuckets, sharePercentText, type Measure } from '@app/lib/analytics/allocation';
import {
  readSetDimension,
  SET_DIMENSIONS,
  writeSetDimension,
  type SetDimension,
} from '@app/lib/analytics/preferences';
import { filterByProduct } from '@app/lib/analytics/scope';
import { setProgress } from '@app/lib/analytics/setProgress';
import { ownedSetValueShare } from '@app/lib/analytics/setValue';
import { useIlliquidIds } from '@app/lib/analytics/useIlliquidIds';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { setIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';
import { changeToPct, findSet, vsMarketPp } from '@app/lib/market/indexes';
import { useListValues } from '@app/lib/userData/joinHooks';
import { ALL_LISTS } from '@app/lib/userData/joins';
import { TileStack } from '../Page';
import { BuysSection } from '../sections/BuysSection';
import { Comparison } from '../sections/Comparison';
import { CostTiles } from '../sections/CostTiles';
import { EstimateSection } from '../sections/EstimateSection';
import { MoversSection } from '../sections/MoversSection';
import { PricingNotesSection } from '../sections/PricingNotesSection';
import { TopHoldingsSection } from '../sections/TopHoldingsSection';
import { MeasureToggle } from '../tabs/AllocationTab/MeasureToggle';
import { useBuckets } from '../tabs/AllocationTab/useBuckets';
import type { SetAnalyticsTabProps } from './types';
import styles from './SetAnalytics.module.css';

/** The user's own copies of the set. */
export default function SetOverviewTab(props: SetAnalyticsTabProps) {
  const { rows, summary, grading, product, heldRegions, currency, openList, openCard } = props;
  const illiquid = useIlliquidIds(heldRegions);
  // Only the 'graded' scope drops the estimate, the comparison and the movers. Under 'all' they
  // are mounted, and slabs can still be among the rows they get.
  const onlyGraded = grading === 'graded';
  return (
    <>
      <Tiles {...props} />
      <div className={analyticsStyles.tab}>
        {/* Prices of slabs don't move with the market. */}
        {!onlyGraded && (
          <>
            <EstimateSection rows={rows} currency={currency} />
            {product !== 'sealed' && <VsSetCard {...props} />}
            <MoversSection {...{ rows, illiquid, currency, openList, openCard }} />
          </>
        )}
        <TopHoldingsSection {...{ rows, currency, openList, openCard }} />
        <Breakdown {...props} />
        {COST_BASIS_SOLD_ENABLED && <BuysSection {...props} />}
        <PricingNotesSection {...{ summary, currency, openList }} graded={onlyGraded} />
      </div>
    </>
  );
}

function Tiles(props: SetAnalyticsTabProps) {
  const { t } = useTranslation();
  const { summary, grading, currency, setCards } = props;
  const { valueUsd, cards, sealed, unique } = summary;
  const { cards: all, loading, error } = setCards;
  // The progress is counted from the set's cards, not from the filtered rows, so it is used only
  // while no grading filter is on; otherwise it would not match the tile beside it. While the
  // cards load, after an error or for an empty set it is null, and the tile falls back to the
  // plain `unique` count.
  const progress = useMemo(
    () => (grading === 'all' && all?.length && !loading && !error ? setProgress(all).base : null),
    [grading, all, loading, error],
  );
  // A scope with sealed products but no cards gets a single sealed tile in place of the two card
  // tiles. With neither, the card tiles remain and show zero.
  return (
    <div data-testid="set-tiles">
      <TileStack
        hero={
          <StatTile
            hero
            label={t('components.collectionHeader.totalValue')}
            value={formatConvertedPrice(valueUsd, currency)}
          />
        }
        foot={
          <>
            <ShareTiles {...props} />
            {COST_BASIS_SOLD_ENABLED && <CostTiles {...props} />}
          </>
        }
      >
        {cards === 0 && sealed > 0 ? (
          <StatTile
            label={t('screens:portfolioAnalytics.allocation.bucket.sealed')}
            value={formatLocaleNumber(sealed)}
          />
        ) : (
          <>
            <StatTile
              label={t(
                grading === 'graded'
                  ? 'screens:portfolioAnalytics.slabs'
                  : 'components.collectionHeader.totalCards',
              )}
              value={formatLocaleNumber(cards)}
            />
            <StatTile
              label={t('components.collectionHeader.uniqueCards')}
              value={
                progress
                  ? t('screens:setAnalytics.tiles.uniqueOf', {
                      owned: formatLocaleNumber(progress.owned),
                      total: formatLocaleNumber(progress.total),
                    })
                  : formatLocaleNumber(unique)
              }
            />
          </>
        )}
      </TileStack>
    </div>
  );
}

/** How much of the set's value the user has, and how much of the user's value lies in the set. */
function ShareTiles({ rows, summary, product, grading, setCards }: SetAnalyticsTabProps) {
  const { t } = useTranslation();
  const { cards, loading, error } = setCards;
  // Sealed products are filtered out, and the `Set` merges copies of the same card: three copies
  // of one card count once towards the share. Since `rows` follow the grading filter, so does this
  // share. Null stands for a share that doesn't apply or isn't known yet.
  const ofSet = useMemo(() => {
    if (product === 'sealed' || loading || error || !cards) return null;
    const owned = new Set(filterByProduct(rows, 'cards').map(({ itemId }) => itemId));
    return ownedSetValueShare(cards, owned);
  }, [rows, product, cards, loading, error]);

  // `summary` covers the filtered rows while the total below covers all lists, so the two can be
  // divided only when no filter is on.
  const isWhole = product === 'all' && grading === 'all';
  const lists = useListValues('all');
  const total = lists.values.get(ALL_LISTS)?.totalValue ?? 0;
  // The check on `total` keeps a missing or zero total from being a divisor. A set worth 50 in a
  // collection worth 2000 gives 0.025.
  const ofCollection = isWhole && !lists.loading && total > 0 ? summary.valueUsd / total : null;

  // Each share is in one of three states: a number becomes a tile, null while loading becomes a
  // skeleton, and null after loading is dropped here. A failed load of the cards therefore removes
  // the first tile instead of leaving its skeleton.
  const shares = [
    { key: 'setShare', share: ofSet, isLoading: product !== 'sealed' && loading },
    { key: 'collectionShare', share: ofCollection, isLoading: isWhole && lists.loading },
  ].filter(({ share, isLoading }) => share !== null || isLoading);
  if (!shares.length) return null;
  return (
    <div className={styles.shares} data-testid="set-share-tiles">
      {shares.map(({ key, share }) =>
        share === null ? (
          <SkeletonGroup key={key} className={styles.shareSkeleton}>
            <SkeletonBar width="100%" height={64} radius={SKELETON_RADIUS.card} />
          </SkeletonGroup>
        ) : (
          <StatTile
            key={key}
            label={t(`screens:setAnalytics.tiles.${key}`)}
            value={sharePercentText(share)}
          />
        ),
      )}
    </div>
  );
}

/** Whether the user's cards did better or worse than the whole set. */
function VsSetCard({ rows, setId, set }: SetAnalyticsTabProps) {
  const { t } = useTranslation();
  const [window, setWindow] = useState<AnalyticsWindow>('30d');
  // Under the product scope 'all' the rows can include sealed products, which must not enter a
  // comparison of cards.
  const cards = useMemo(() => filterByProduct(rows, 'cards'), [rows]);
  const estimate = useMemo(() => estimateChange(cards, window), [cards, window]);
  const { payload } = useIndexFile(setIndexStore, set.categoryId);
  const entry = findSet(payload, setId);
  // Without an index entry there is nothing to compare with, and without value or coverage there
  // is no estimate. The return has to stay below the hooks, which React needs in the same order on
  // every render.
  if (!entry || estimate.valueUsd <= 0 || estimate.coverage === null) return null;

  // An estimate that isn't marked as `shown` is passed as null, so its figure doesn't reach the
  // comparison. The index change goes through `changeToPct` first, to be in percent like
  // `coveredChangePct`. If the result is null, the chips stay and a short text replaces the
  // comparison.
  const ahead = vsMarketPp(
    estimate.shown ? estimate.coveredChangePct : null,
    changeToPct(entry.change[window]),
  );
  return (
    <SectionCard title={t('screens:setAnalytics.vsSet.title')}>
      <WindowChips windows={ANALYTICS_WINDOWS} value={window} onChange={setWindow} />
      {ahead === null ? (
        <CustomText as="p" className={analyticsStyles.caption}>
          {t('screens:portfolioAnalytics.estimate.notEnough')}
        </CustomText>
      ) : (
        <Comparison
          testID="vs-set-line"
          points={ahead}
          textOf={(key, options) => t(`screens:setAnalytics.vsSet.${key}`, options)}
        />
      )}
    </SectionCard>
  );
}

function Breakdown({ rows, summary, heldRegions, listNames, currency }: SetAnalyticsTabProps) {
  const { t } = useTranslation();
  // The function itself is passed, so React reads the stored choice once, on mount, and not on
  // every render.
  const [chosen, setChosen] = useState(readSetDimension);
  // Copies without any value would give bars of no length, so the count is the starting measure
  // for them. This is decided on mount only; a later change of `summary` doesn't switch the
  // measure.
  const [measure, setMeasure] = useState<Measure>(() => (summary.valueUsd > 0 ? 'value' : 'count'));
  const hasGraded = useMemo(() => rows.some(({ grader }) => grader !== null), [rows]);
  // Without a graded copy, the two grading dimensions would have nothing to split, so their chips
  // are left out.
  const offered = SET_DIMENSIONS.filter(
    (dimension) => hasGraded || (dimension !== 'grading' && dimension !== 'grade'),
  );
  // The stored choice may not be on offer, such as 'grade' when no copy here is graded. Rarity is
  // then shown, but `chosen` is left as it is, so the choice returns once graded rows do.
  const dimension = offered.includes(chosen) ? chosen : 'rarity';
  const { buckets, names } = useBuckets(rows, dimension);
  const { shown } = useMemo(() => rankBuckets(buckets, measure, null), [buckets, measure]);
  // Placed after the hooks, so that their order is the same with and without rows.
  if (!rows.length) return null;

  const context = { ...names, listNames, otherCount: 0, region: heldRegions[0] ?? null };
  const nameOf = (value: SetDimension) => t(`screens:portfolioAnalytics.allocation.dimension.${value}`);
  return (
    <>
      <div className={analyticsStyles.bleed}>
        <ChipRow
          testID="set-dimension-chips"
          a11yLabel={t('screens:setAnalytics.breakdown.a11y')}
          options={offered.map((value) => ({ value, label: nameOf(value) }))}
          value={dimension}
          onChange={(value) => {
            // The state updates this render; the stored copy is what the next mount starts from.
            setChosen(value);
            writeSetDimension(value);
          }}
        />
      </div>
      <SectionCard title={nameOf(dimension)}>
        <MeasureToggle value={measure} onChange={setMeasure} />
        <RankedBars
          testID="set-breakdown-bars"
          rows={shown.map((bucket) => bucketBar(t, dimension, bucket, context, { measure, currency }))}
        />
      </SectionCard>
    </>
  );
}
