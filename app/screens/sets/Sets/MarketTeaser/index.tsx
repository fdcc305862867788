/** How the region's market does, above its sets: its index, and the cards that rose most. */
import { memo, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { windowSize } from '@platform/windowSize';
import { MarketIndexStrip } from '@app/components/market/MarketIndexStrip';
import { MoverTile, MoverTileSkeleton, TILE_WIDTH } from '@app/components/market/Movers';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { TrendCardSkeleton } from '@app/components/market/TrendCard';
import { Button } from '@app/components/ui/Button';
import { LazyCollapsible, useCollapsedPref } from '@app/components/ui/Collapsible';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import type { CategoryId, Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { marketIndexStore } from '@app/lib/market/files';
import { useIndexFile, useIndexTimeframe, useNow } from '@app/lib/market/hooks';
import { oldestMs } from '@app/lib/market/indexes';
import { moverPriceText, type MoverItem } from '@app/lib/market/movers';
import { useAppState } from '@app/store/useAppState';
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { useStableIds } from '@app/utils/useStableIds';
import { useTeaserMovers } from './useTeaserMovers';
import styles from './MarketTeaser.module.css';

export const TEASER_COLLAPSED_KEY = 'market.teaserCollapsed';
export const TEASER_TIMEFRAME_KEY = 'market.teaserTimeframe';

/**
 * The one list behind the type, the check of the stored choice and the menu, so a window added
 * here reaches all three.
 */
const GAINERS_TIMEFRAMES = ['7d', '30d', '3m'] as const;
type GainersTimeframe = (typeof GAINERS_TIMEFRAMES)[number];

/**
 * Lives outside the component, so the teasers of all regions share one choice. The check refuses a
 * stored value that isn't in the list, such as '1y'.
 */
const chosenTimeframe = storedChoice(
  TEASER_TIMEFRAME_KEY,
  (value): value is GainersTimeframe => GAINERS_TIMEFRAMES.includes(value as GainersTimeframe),
  '7d',
);

interface Props {
  categoryId: CategoryId;
  region: Region;
  /** False while the sets are still loading: they take precedence over the market data. */
  live?: boolean;
}

/**
 * Two sources feed the teaser: the index file for the strip and `useTeaserMovers` for the tiles.
 * The movers alone decide when the placeholder gives way, and `live` holds back only their
 * recomputation, not the reading of kept ones.
 */
export const MarketTeaser = memo(function MarketTeaser({ categoryId, region, live = true }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const [collapsed, toggle] = useCollapsedPref(TEASER_COLLAPSED_KEY);
  const timeframe = useLiveValue(chosenTimeframe);
  // Null means that nothing is known yet, while an empty list means that the answer is in and no
  // card rose. The two lead to different results below.
  const movers = useTeaserMovers(categoryId, timeframe, live);

  const singles = useIndexFile(marketIndexStore, categoryId).payload?.series.singles;
  const now = useNow();
  // Called with null while there is no index, because a hook can't wait for the data. The strip's
  // window is kept apart from `timeframe`, which belongs to the gainers.
  const windowMenu = useIndexTimeframe(singles ? oldestMs(singles) : null, now);
  // Must stay below the hooks above, or their number would differ between the loading render and
  // the next one.
  if (!movers) return <TeaserSkeleton region={region} collapsed={collapsed} />;

  // One point makes no trend, so an index counts only from two points on; a missing series counts
  // as 0.
  const hasIndex = (singles?.length ?? 0) > 1;
  const hasTiles = movers.length > 0;
  // Without tiles, the heading and menu still stay for '30d' or '3m', as the user needs the menu
  // to get back to another window. With no gainers at '7d' they go, and without an index the whole
  // teaser goes too.
  const hasGainers = hasTiles || timeframe !== '7d';
  if (!hasIndex && !hasGainers) return null;
  return (
    <Frame
      region={region}
      chevron={
        <Pressable
          aria-expanded={!collapsed}
          accessibilityLabel={t(`components.market.${collapsed ? 'expand' : 'collapse'}A11y`)}
          onPress={toggle}
          className={styles.toggle}
        >
          <Chevron collapsed={collapsed} />
        </Pressable>
      }
    >
      <MarketIndexStrip
        categoryId={categoryId}
        product="singles"
        windowMenu={{ selected: windowMenu.timeframe, onSelect: windowMenu.select }}
        onPress={() => navigate('MarketIndex', { categoryId, product: 'singles' })}
        className={styles.index}
      />
      <LazyCollapsible expanded={!collapsed}>
        <div className={styles.gainersHead}>
          {hasGainers && (
            <>
              <CustomText as="h3" variant="section">
                {t('components.market.topGainers')}
              </CustomText>
              <PortfolioRangeMenu<GainersTimeframe>
                testID="teaser-timeframe"
                timeframes={GAINERS_TIMEFRAMES}
                selected={timeframe}
                onSelect={chosenTimeframe.set}
                outlined={false}
                fitMenuWidth
              />
            </>
          )}
          <Button
            compact
            aria-description={t('components.market.detailsHint')}
            className={styles.all}
            onPress={() => navigate('MarketMovers', { region, timeframe })}
          >
            {t(`components.market.${hasTiles ? 'setMovers.seeAll' : 'details'}`)}
          </Button>
        </div>
        {hasTiles && <Tiles movers={movers} />}
      </LazyCollapsible>
    </Frame>
  );
});

/**
 * Kept apart from the teaser so that the item lookup runs only when there are movers to show.
 */
function Tiles({ movers }: { movers: readonly MoverItem[] }) {
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Movers carry numeric ids, while the rows and the route use strings. The same list goes to the
  // card screen together with `index`, so its order has to match that of the tiles.
  const ids = useStableIds(movers.map(({ itemId }) => String(itemId)));
  const { rows } = useItems(ids);
  return (
    <div className={styles.tiles}>
      {movers.map((mover, index) => {
        // The row may not have loaded yet, in which case the tile gets the mover and its price but
        // an undefined item.
        const itemId = String(mover.itemId);
        return (
          <MoverTile
            key={itemId}
            item={rows.get(itemId)}
            mover={mover}
            priceText={moverPriceText(mover, currency)}
            onPress={() => navigate('Card', { itemId, index, ids })}
          />
        );
      })}
    </div>
  );
}

/**
 * Points down while collapsed and is turned by 180 degrees once open. The placeholder uses it too,
 * but without the button around it.
 */
const Chevron = ({ collapsed }: { collapsed: boolean }) => (
  <MaterialDesignIcons
    name="chevron-down"
    className={styles.chevron}
    style={{ rotate: collapsed ? '0deg' : '180deg' }}
  />
);

interface FrameProps {
  region: Region;
  chevron: ReactNode;
  children: ReactNode;
}

/**
 * Shared by the teaser and its placeholder, so the title and chevron keep their place when one
 * replaces the other.
 */
function Frame({ region, chevron, children }: FrameProps) {
  const { t } = useTranslation();
  return (
    <section className={styles.teaser}>
      <div className={styles.head}>
        <CustomText as="h2" variant="title" numberOfLines={1}>
          {t(`components.market.teaserTitle.${region}`)}
        </CustomText>
        {chevron}
      </div>
      {children}
    </section>
  );
}

/**
 * Enters the count of placeholder tiles below, so it has to agree with the gap that the stylesheet
 * sets between them.
 */
const TILE_GAP = 12;

/**
 * While collapsed it stops after the index strip, since tiles shown now would vanish as soon as
 * the real, closed teaser appears.
 */
function TeaserSkeleton({ region, collapsed }: { region: Region; collapsed: boolean }) {
  // Rounds up so that a tile cut off by the edge is drawn as well. If a tile were 120 wide, a
  // window of 390 would give (390 - 16) / 132 = 2.83, hence 3 tiles. A window of 16 or less would
  // give none, so at least 1 is kept.
  const tiles = Math.max(1, Math.ceil((windowSize.current.width - 16) / (TILE_WIDTH + TILE_GAP)));
  return (
    <Frame region={region} chevron={<Chevron collapsed={collapsed} />}>
      <TrendCardSkeleton hasMenu className={styles.index} />
      {!collapsed && (
        <SkeletonGroup>
          <div className={styles.gainersHead}>
            <SkeletonLine variant="section" width={96} />
          </div>
          <div className={styles.tiles}>
            {Array.from({ length: tiles }, (_, place) => (
              <MoverTileSkeleton key={place} />
            ))}
          </div>
        </SkeletonGroup>
      )}
    </Frame>
  );
}
