/** The price level of a region's cards, or of its sealed products, day by day. */
import { useState } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { ChangePill } from '@app/components/market/ChangePill';
import { IndexChart, IndexChartSkeleton } from '@app/components/market/IndexChart';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { RegionSwitcher } from '@app/components/market/RegionSwitcher';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { SkeletonPill } from '@app/components/ui/placeholders';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { priceColumn } from '@app/lib/catalog/categories';
import { asCategory } from '@app/lib/catalog/queries';
import { CATEGORY_REGION, REGION_CATEGORY, REGIONS } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { TIMEFRAME_DAYS } from '@app/lib/market/chart';
import { marketIndexStore } from '@app/lib/market/files';
import { useIndexFile, useNow } from '@app/lib/market/hooks';
import { formatDay, formatIndexPct, windowChangePct, type IndexSeries } from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';
import type { RouteParams } from '@app/navigation/routes';
import { formatLevel } from './formatLevel';
import { AboutBlock, Page } from './Page';
import styles from './market.module.css';

/**
 * The order here is the order of the two toggle segments, and the union type below is derived from
 * it. Each value is also the tail of a translation key and a key of `payload.series`.
 */
const PRODUCTS = ['singles', 'sealed'] as const;
type IndexProduct = (typeof PRODUCTS)[number];
/**
 * Each entry serves as a key of TIMEFRAME_DAYS and as the tail of the timeframe translation keys,
 * so a new window needs an entry in each of those. The loading state also draws one placeholder
 * pill per entry.
 */
const WINDOWS = ['7d', '30d', '6m', '1yr'] as const;
/**
 * One shared array instead of a fresh literal, so that `points` keeps the same identity from
 * render to render while there is no series.
 */
const NONE: IndexSeries = [];

export default function MarketIndex() {
  const { t, currentLanguage } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'MarketIndex'>>();
  useTitle(t('screens:marketIndex.title'));

  const asked = asCategory(params?.categoryId);
  const [region, setRegion] = useState(CATEGORY_REGION[asked]);
  // The category last taken from the route. It is compared with the current one to tell a new
  // navigation from a region the user picked on this screen.
  const [seen, setSeen] = useState(asked);
  // Setting state while rendering makes React start over with the new region at once, before the
  // children render with the old one. The comparison ends the loop, since `seen` equals `asked` on
  // the second pass. A region picked in the switcher leaves `seen` alone, so it holds until the
  // route asks for another category.
  if (asked !== seen) {
    setSeen(asked);
    setRegion(CATEGORY_REGION[asked]);
  }
  const [wanted, setWanted] = useState<IndexProduct>(params?.product === 'sealed' ? 'sealed' : 'singles');

  const categoryId = REGION_CATEGORY[region];
  const { payload, loading, error, retry } = useIndexFile(marketIndexStore, categoryId);
  const now = useNow();
  // A single point has nothing to be compared with, so sealed products count as available from two
  // points on. A series of one point hides the toggle just as an empty one does.
  const hasSealed = (payload?.series.sealed.length ?? 0) > 1;
  // Falls back without touching `wanted`. Someone who chose sealed sees singles in a region with
  // too little sealed data, and sealed again after switching to a region that has enough. Until
  // the payload arrives the choice is taken as it is.
  const shown = payload && wanted === 'sealed' && !hasSealed ? 'singles' : wanted;
  const points = payload?.series[shown] ?? NONE;

  const regionName = t(regionNameKey(region));
  const product = t(`components.market.product.${shown}`);
  const source = priceColumn(categoryId) === 'pc_market' ? 'PriceCharting' : 'TCGplayer';
  // An empty choice is ignored, so one of the two products stays selected.
  const toggle = (
    <ToggleButtonGroup<IndexProduct>
      accessibilityLabel={t('components.filterCardsModal.product')}
      options={PRODUCTS.map((value) => ({ value, label: t(`components.market.product.${value}`) }))}
      value={shown}
      onChange={(chosen) => chosen && setWanted(chosen)}
      equalWidth
      fullWidth
    />
  );

  // A payload wins over `loading` and `error`, so data at hand is shown whatever those two say.
  // The key remounts the chart when the category or product changes, which keeps state inside the
  // chart from carrying over to another series. `generatedAt` is cut to its first ten characters
  // because formatDay is given a day without a time. While loading, `hasSealed` can't be known
  // yet, so the region decides whether the toggle is shown.
  const content = payload ? (
    <>
      {hasSealed && toggle}
      <Badges points={points} now={now} />
      <IndexChart
        key={`${categoryId} ${shown}`}
        points={points}
        now={now}
        formatValue={formatLevel}
        summarize={(move) => t('screens:marketIndex.chartSummary', { region: regionName, product, move })}
      />
      <div>
        {points.length > 0 && (
          <CustomText as="p" variant="caption" className={styles.subtle}>
            {t('screens:marketIndex.footerCaption', {
              region: regionName,
              product,
              source,
              date: formatDay(points[0]![0], currentLanguage),
            })}
          </CustomText>
        )}
        {payload.generatedAt && (
          <CustomText as="p" variant="caption" className={styles.subtle}>
            {t('components.market.updated', {
              date: formatDay(payload.generatedAt.slice(0, 10), currentLanguage),
            })}
          </CustomText>
        )}
      </div>
      <AboutBlock
        title={t('screens:marketIndex.aboutWhatTitle')}
        body={t('screens:marketIndex.aboutWhatBody', { region: regionName })}
      />
      <AboutBlock
        title={t('screens:marketIndex.aboutHowTitle')}
        body={t('screens:marketIndex.aboutHowBody', { product, source })}
      />
    </>
  ) : loading ? (
    <>
      {region !== 'zh' && toggle}
      <IndexChartSkeleton
        above={
          <div className={styles.badges}>
            {WINDOWS.map((window) => (
              <SkeletonPill key={window} sample="+0.00%" />
            ))}
          </div>
        }
      />
    </>
  ) : error ? (
    <MarketStateView
      kind="error"
      message={t('screens:marketIndex.loadFailed')}
      onRetry={retry}
      retryA11y={t('screens:marketIndex.retryA11y')}
    />
  ) : (
    <MarketStateView kind="empty" message={t('screens:marketIndex.notEnoughData')} />
  );
  return (
    <Page>
      <RegionSwitcher regions={REGIONS} value={region} onChange={setRegion} />
      {content}
    </Page>
  );
}

/** The changes over some windows, as far as the index goes back. */
function Badges({ points, now }: { points: IndexSeries; now: number }) {
  const { t } = useTranslation();
  // A window with no change to report gives null and is dropped. The test is against null, not
  // falsiness, so a change of exactly 0 keeps its badge: with 0 for 7d, 1.5 for 30d and null for
  // the others, two badges remain.
  const changes = WINDOWS.flatMap((window) => {
    const pct = windowChangePct(points, TIMEFRAME_DAYS[window], now);
    return pct === null ? [] : [{ window, pct }];
  });
  if (changes.length === 0) return null;
  // The image role with a label lets a screen reader announce the long window name and the
  // percentage as one phrase, in place of the abbreviation and the pill.
  return (
    <div className={styles.badges}>
      {changes.map(({ window, pct }) => (
        <div
          key={window}
          role="img"
          aria-label={`${t(`components.priceHistory.timeframesA11y.${window}`)}, ${formatIndexPct(pct)}`}
          className={styles.badge}
        >
          {t(`components.priceHistory.timeframes.${window}`)}
          <ChangePill pct={pct} decimals={2} />
        </div>
      ))}
    </div>
  );
}
