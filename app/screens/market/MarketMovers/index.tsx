/** The cards, sealed products and sets of a region that have risen and fallen most. */
import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { MarketIndexStrip } from '@app/components/market/MarketIndexStrip';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { MoverRow, MoverRowsSkeleton } from '@app/components/market/Movers';
import { RegionSwitcher } from '@app/components/market/RegionSwitcher';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useItems, useReadyRegions, useSets } from '@app/lib/catalog/hooks';
import { MOVER_TIMEFRAMES } from '@app/lib/catalog/market/movers';
import { isRegion, REGION_CATEGORY, type CategoryId, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { marketIndexStore, setIndexStore } from '@app/lib/market/files';
import { useIndexFile, useNow } from '@app/lib/market/hooks';
import { rankKnownSets } from '@app/lib/market/indexes';
import { MOVERS_FULL_LIMIT, moverChangeText, moverPriceText, type MoverItem } from '@app/lib/market/movers';
import { UNREFINED, useMarketOverview, useMovers, type MoversFilter } from '@app/lib/market/useMovers';
import { useMembershipInputs } from '@app/lib/userData/hooks';
import type { RouteParams } from '@app/navigation/routes';
import { useAppState } from '@app/store/useAppState';
import { ListPage } from '../Page';
import { DIRECTIONS, firstChoices, PRODUCTS } from './choices';
import { MarketBreadthBar } from './MarketBreadthBar';
import { selectNewReleases } from './newReleases';
import { NewReleasesStrip } from './NewReleasesStrip';
import { RarityStrip } from './RarityStrip';
import { RefineChips } from './RefineChips';
import { SetMoversRow, SetMoversRowSkeleton } from './SetMoversRow';
import styles from './MarketMovers.module.css';

const ROW_HEIGHT = 73;
/**
 * The most sets shown in the block, and also the number of its skeleton rows.
 */
const SET_MOVERS = 5;
/**
 * With fewer sets than this the block is left out, since one set makes no ranking.
 */
const LEAST_SET_MOVERS = 2;

/**
 * Holds what the user has chosen, the region and the filters, and settles which region can be
 * shown. Movers, below, loads the data for those choices and sends changes back through `choose`.
 */
export default function MarketMovers() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'MarketMovers'>>();
  useTitle(t('screens:marketMovers.title'));

  const asked = params?.region;
  const [region, setRegion] = useState<Region>(isRegion(asked) ? asked : 'en');
  const [seen, setSeen] = useState(asked);
  // Follows a new region from the route while rendering, so the old one isn't drawn first. An
  // unknown region is noted in `seen` but leaves the current one in place.
  if (asked !== seen) {
    setSeen(asked);
    if (isRegion(asked)) setRegion(asked);
  }
  const ready = useReadyRegions();
  // The chosen region if it is ready, otherwise the first ready one, otherwise the chosen one
  // after all. `region` isn't overwritten: with 'zh' chosen and just 'en' ready, 'en' is shown,
  // and 'zh' takes over once it is ready.
  const shown = ready.includes(region) ? region : (ready[0] ?? region);
  const [choices, setChoices] = useState(() => firstChoices(params?.timeframe));
  // Merges into the latest state instead of the choices of this render, so several calls in a row
  // each keep the others' changes. It also needs no dependencies and keeps one identity.
  const choose = useCallback(
    (chosen: Partial<MoversFilter>) => setChoices((now) => ({ ...now, ...chosen })),
    [],
  );

  // Resets the rarity when the region or the kind of product changes, since others have different rarities.
  const market = `${shown}/${choices.product === 'sealed'}`;
  // The key separates sealed from everything else, so going from 'cards' to 'both' keeps the
  // rarity, as both give 'en/false' in the region 'en'.
  const [seenMarket, setSeenMarket] = useState(market);
  if (market !== seenMarket) {
    setSeenMarket(market);
    choose({ rarity: null });
  }
  return (
    <Movers
      categoryId={REGION_CATEGORY[shown]}
      choices={choices}
      choose={choose}
      regions={ready.length > 1 && <RegionSwitcher regions={ready} value={shown} onChange={setRegion} />}
    />
  );
}

interface Props {
  categoryId: CategoryId;
  choices: MoversFilter;
  choose: (chosen: Partial<MoversFilter>) => void;
  regions: ReactNode;
}

/**
 * Loads the ranking and the market overview for one category and lays them out as a list with a
 * long header. The overview also tells whether price history exists, which decides if the filter
 * and badges for the kind of move are offered.
 */
function Movers({ categoryId, choices, choose, regions }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { direction, product, timeframe, band, rarity } = choices;
  const isSealed = product === 'sealed';

  const overview = useMarketOverview(categoryId, timeframe, product, direction);
  // The last answer the overview gave. It is kept during a reload, when `isTold` is false, so that
  // the move filter and badges don't vanish and return with each change of timeframe.
  const [hasHistory, setHasHistory] = useState(false);
  const isTold = !overview.loading && !overview.error;
  if (isTold && overview.hasMoveHistory !== hasHistory) setHasHistory(overview.hasMoveHistory);
  if (isTold && !overview.hasMoveHistory && choices.moveType !== 'all') choose({ moveType: 'all' });
  // The kind of move in effect, which can differ from the chosen one while no history is known.
  // The query, the chips and the empty state below must use this value rather than
  // `choices.moveType`.
  const moveType = hasHistory ? choices.moveType : 'all';

  const movers = useMovers(categoryId, { ...choices, moveType, limit: MOVERS_FULL_LIMIT });
  // The ranking holds ids and figures; the catalogue rows are fetched separately and may arrive
  // later, so a row can be drawn with its item still undefined.
  const { rows } = useItems(movers.ids);
  const badgesOf = useBadges(hasHistory ? movers.moveTypes : null);
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const [refreshing, setRefreshing] = useState(false);
  // Reloads the ranking, the overview and the index file. The indicator follows the index file
  // alone, and `end` is passed for both outcomes so that a failed load ends it too.
  const refresh = () => {
    setRefreshing(true);
    movers.reload();
    overview.reload();
    const end = () => setRefreshing(false);
    marketIndexStore.ensure(categoryId).then(end, end);
  };

  // Memoised because it is handed straight to the memoised NewReleasesStrip, which would otherwise
  // render again each time. The product type is added to the route just for sealed products.
  const openSet = useCallback(
    (setId: number) => navigate('Set', { setId, ...(isSealed && { productType: 2 }) }),
    [navigate, isSealed],
  );
  // The index has no mixed series, so 'both' uses the singles one.
  const indexProduct = isSealed ? 'sealed' : 'singles';
  // One entry per toggle group. `field` names the choice that the group sets, and `texts` is the
  // prefix its options are appended to for their labels. `as const` keeps the literal types that
  // the lookups below rely on.
  const toggles = [
    {
      name: 'a11y.priceMove',
      options: DIRECTIONS,
      value: direction,
      field: 'direction',
      texts: 'components.market.filter',
    },
    {
      name: 'components.filterCardsModal.product',
      options: PRODUCTS,
      value: product,
      field: 'product',
      texts: 'components.market.filter',
    },
    {
      name: 'a11y.timeRange',
      options: MOVER_TIMEFRAMES,
      value: timeframe,
      field: 'timeframe',
      texts: 'components.priceHistory.timeframes',
    },
  ] as const;

  // The rarity strip is left out for sealed products. RefineChips gets the kind of move in effect
  // in place of the chosen one, so its label agrees with the list.
  const header = (
    <div className={styles.header}>
      {regions}
      <MarketIndexStrip
        categoryId={categoryId}
        product={indexProduct}
        onPress={() => navigate('MarketIndex', { categoryId, product: indexProduct })}
      />
      <MarketBreadthBar breadth={overview.breadth} loading={overview.loading} timeframe={timeframe} />
      <div className={styles.toggles}>
        {toggles.map(({ name, options, value, field, texts }) => (
          <ToggleButtonGroup<string>
            key={field}
            accessibilityLabel={t(name)}
            options={options.map((each) => ({ value: each, label: t(`${texts}.${each}`) }))}
            value={value}
            onChange={(chosen) => chosen && choose({ [field]: chosen })}
            small
            fullWidth
            equalWidth
          />
        ))}
      </div>
      <SetBlocks categoryId={categoryId} choices={choices} openSet={openSet} />
      {!isSealed && (
        <RarityStrip
          rarities={overview.rarities}
          loading={overview.loading}
          direction={direction}
          selected={rarity}
          onSelect={(bucketId) => choose({ rarity: bucketId })}
        />
      )}
      <div>
        <CustomText as="h2" variant="section" numberOfLines={2}>
          {t(`screens:marketMovers.listTitle.${product}`)}
        </CustomText>
        <RefineChips
          categoryId={categoryId}
          choices={{ ...choices, moveType }}
          choose={choose}
          hasMoveHistory={hasHistory}
        />
      </div>
    </div>
  );

  // Whether a filter could be the reason for an empty list. Direction, product, timeframe and sort
  // don't count.
  const isRefined = band !== 'any' || moveType !== 'all' || rarity !== null;
  // The order matters: an error comes before loading, and loading before either empty message, so
  // that "nothing found" isn't shown too early. With a kind of move selected, the overview must
  // have finished as well, because its answer can still switch that filter off.
  const empty = movers.error ? (
    <MarketStateView
      kind="error"
      message={t('screens:marketMovers.loadFailed')}
      onRetry={movers.reload}
      retryA11y={t('screens:marketMovers.retryA11y')}
    />
  ) : movers.loading || (overview.loading && moveType !== 'all') ? (
    <MoverRowsSkeleton />
  ) : isRefined ? (
    <MarketStateView
      kind="empty"
      message={t('screens:marketMovers.emptyFiltered')}
      action={{
        label: t('screens:marketMovers.clearFilters'),
        testID: 'clear-filters',
        // Merged over the current choices, so fields that UNREFINED doesn't contain keep their
        // values.
        onPress: () => choose(UNREFINED),
      }}
    />
  ) : (
    <MarketStateView kind="empty" message={t('screens:marketMovers.empty')} />
  );

  return (
    <ListPage
      rowHeight={ROW_HEIGHT}
      header={header}
      data={movers.items}
      keyExtractor={({ itemId }) => String(itemId)}
      renderItem={(mover: MoverItem, index) => {
        // Catalogue rows are keyed by the id as a string, while movers carry it as a number.
        const itemId = String(mover.itemId);
        return (
          <MoverRow
            item={rows.get(itemId)}
            mover={mover}
            priceText={moverPriceText(mover, currency)}
            changeText={moverChangeText(mover, currency)}
            badges={badgesOf(mover.itemId)}
            onPress={() => navigate('Card', { itemId, index, ids: movers.ids })}
          />
        );
      }}
      empty={empty}
      onRefresh={refresh}
      refreshing={refreshing}
    />
  );
}

/** The badges of an item: whether the user owns or watches it, and how its price moved. */
function useBadges(moveTypes: ReadonlyMap<number, string> | null): (itemId: number) => string[] {
  const { t } = useTranslation();
  const { owned, watchlistItems } = useMembershipInputs(true);
  // Flattens the item ids of the watchlists into one set. An item on two lists counts once, and
  // each row needs a single lookup instead of a search through the lists.
  const watched = useMemo(
    () => new Set([...(watchlistItems?.values() ?? [])].flatMap((items) => [...items.keys()])),
    [watchlistItems],
  );
  // The user's own data is keyed by string ids and the move types by numeric ones, hence both
  // forms here. Data that hasn't loaded yet simply yields no badge. The order is fixed: owned,
  // watched, kind of move.
  return (itemId) => {
    const id = String(itemId);
    const type = moveTypes?.get(itemId);
    return [
      ...(owned?.has(id) ? [t('components.market.badge.owned')] : []),
      ...(watched.has(id) ? [t('components.market.badge.watching')] : []),
      ...(type ? [t(`components.market.moveType.${type}`)] : []),
    ];
  };
}

interface SetBlocksProps {
  categoryId: CategoryId;
  choices: MoversFilter;
  openSet: (setId: number) => void;
}

/** The sets that moved most, and the latest ones. */
function SetBlocks({ categoryId, choices, openSet }: SetBlocksProps) {
  const { navigate } = useNavigation();
  const { direction, product, timeframe } = choices;
  const now = useNow();
  // This one file feeds both blocks: the ranking of sets and the figures of the new releases.
  const { payload, loading } = useIndexFile(setIndexStore, categoryId);
  const { sets, byId, loading: setsLoading } = useSets(categoryId);
  // Ranked first and cut afterwards, so the five are the top of the whole ranking.
  const entries = useMemo(
    () => rankKnownSets(payload, product, timeframe, direction, byId).slice(0, SET_MOVERS),
    [payload, product, timeframe, direction, byId],
  );
  const releases = useMemo(
    () => selectNewReleases(sets, payload, product, now),
    [sets, payload, product, now],
  );
  // The ranking waits for the index file, while the releases strip also waits for the list of sets
  // it is built from. Both open a set through the same `openSet`, and "see all" passes on the
  // current filters so that the full list starts from the same view.
  return (
    <>
      {loading ? (
        <SetMoversRowSkeleton rows={SET_MOVERS} />
      ) : (
        entries.length >= LEAST_SET_MOVERS && (
          <SetMoversRow
            entries={entries}
            sets={byId}
            changeKey={timeframe}
            onSeeAll={() => navigate('SetMoversList', { categoryId, timeframe, direction, product })}
            onPressSet={openSet}
          />
        )
      )}
      <NewReleasesStrip
        releases={releases}
        loading={loading || setsLoading}
        withValue={product !== 'sealed'}
        onPress={openSet}
      />
    </>
  );
}
