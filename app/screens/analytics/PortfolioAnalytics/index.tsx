/** The analysis of the whole collection or of one of its lists. */
import { useMemo, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import {
  ChipRow,
  CollapsingChipRow,
  ProductGradingChips,
  StatTile,
  TabSelector,
} from '@app/components/analytics/controls';
import { useOpenLink } from '@app/components/analytics/useOpenLink';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { offeredTabs, type AnalyticsTab } from '@app/lib/analytics/preferences';
import { filterByRegion, heldRegionsOf } from '@app/lib/analytics/scope';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useLatch } from '@app/lib/analytics/useLatch';
import { useScopeFilters } from '@app/lib/analytics/useScopeFilters';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import type { Region } from '@app/lib/catalog/regions';
import { toggleCollectionValueHidden, useCollectionValueHidden } from '@app/lib/collectionValue';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useHasSales, useListIndex } from '@app/lib/userData/hooks';
import { useAnalyticsRows } from '@app/lib/userData/joinHooks';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { fetchedComponent, type FetchedComponent } from '@app/utils/fetchedComponent';
import { useStableIds } from '@app/utils/useStableIds';
import { AfterFigures, FetchedTab, usePreparedTabs } from '../FetchedTab';
import { useOpenCard, useOpenList } from '../openers';
import { AnalyticsPage, ForUser, RowsState, ScopeBlock, TileStack } from '../Page';
import { CostTiles } from '../sections/CostTiles';

/**
 * Built once for the module, so that each entry keeps its identity between renders.
 * `usePreparedTabs` has the table among the dependencies of its effect, which would run again at
 * each render if the table were made inside the component.
 */
const TABS: Readonly<Record<AnalyticsTab, FetchedComponent<AnalyticsTabProps>>> = {
  overview: fetchedComponent(() => import('../tabs/OverviewTab')),
  allocation: fetchedComponent(() => import('../tabs/AllocationTab')),
  completion: fetchedComponent(() => import('../tabs/CompletionTab')),
  selling: fetchedComponent(() => import('../tabs/SellingTab')),
  grading: fetchedComponent(() => import('../tabs/GradingTab')),
  sold: fetchedComponent(() => import('../tabs/SoldTab')),
};

/**
 * Stands for "no choice" where a text is needed: as the value of a chip and as a part of the scope
 * keys. The handlers of the chips turn it back into undefined or null.
 */
const ALL = '__all__';
/**
 * Shared empty arrays, because a new `[]` at each render would count as a changed dependency and
 * defeat the memos below.
 */
const NO_ROWS: readonly AnalyticsRow[] = [];
const NO_REGIONS: readonly Region[] = [];

export default function PortfolioAnalytics() {
  return <ForUser>{(uid) => <Analysis uid={uid} />}</ForUser>;
}

/**
 * Narrows the rows step by step: the list decides what is fetched, the region filters that, and
 * product and grading filter the rest into `scoped`. The list is held in the route's parameters,
 * while region and tab are local state.
 */
function Analysis({ uid }: { uid: string }) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams, 'PortfolioAnalytics'>>();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const lists = useListIndex();
  const listId = useOpenedList();
  // Only the whole collection can have its value hidden; a single list shows its value even while
  // the setting is on. The hook stands first in the condition so that it runs at each render, as
  // React requires.
  const isHidden = useCollectionValueHidden() && listId === null;

  const { rows, loading, error, isSettled, reload } = useAnalyticsRows(listId);
  const isLoaded = !loading && !error && rows !== null;
  // For a user `u1` without a list this is `u1|__all__`. With the region added below, each
  // combination of user, list and region has a key of its own for the chosen filters.
  const scopeKey = `${uid}|${listId ?? ALL}`;
  const held = useStableIds(useMemo(() => heldRegionsOf(rows ?? NO_ROWS), [rows]));
  // Until the rows are loaded `held` is computed from `NO_ROWS` and says nothing about the
  // collection, so null is passed in its place.
  const heldRegions = useLatch(`${scopeKey}|regions`, isLoaded ? held : null, NO_REGIONS);
  const [chosenRegion, setRegion] = useState<Region | null>(null);
  // Sets state while rendering, which makes React start this component over before it draws any
  // children. It cannot loop, since a null region no longer meets the condition. Without
  // `isLoaded` each fetch would drop the choice, because no region is held while there are no
  // rows.
  if (isLoaded && chosenRegion && !held.includes(chosenRegion)) setRegion(null);
  const region = chosenRegion && heldRegions.includes(chosenRegion) ? chosenRegion : null;
  const regionRows = useMemo(() => filterByRegion(rows ?? NO_ROWS, region), [rows, region]);
  // Gets the rows of the region rather than all rows, so the product and grading filters work on
  // what is left after the region was chosen.
  const filters = useScopeFilters(regionRows, isLoaded, `${scopeKey}|${region ?? ALL}`);
  const { activeProduct: product, activeGrading: grading, scoped, summary } = filters;

  const unnamed = t('screens:portfolioAnalytics.allocation.bucket.unknown');
  // `||` rather than `??`, so that a list with an empty name gets the substitute text too.
  const listNames = useMemo(
    () => new Map(lists.ids.map((id) => [id, lists.byId.get(id)!.name || unnamed])),
    [lists, unnamed],
  );

  const [chosenTab, setTab] = useState<AnalyticsTab>('overview');
  const tabs = offeredTabs(COST_BASIS_SOLD_ENABLED, filters.gradingTabOffered);
  // The choice itself is kept when its tab is not on offer. If `grading` was chosen and a filter
  // takes that tab away, the overview is shown, and grading comes back once it is offered again.
  const tab = tabs.includes(chosenTab) ? chosenTab : 'overview';
  usePreparedTabs(TABS, tabs, isLoaded);

  // Without a chosen region, the only one held will do. With two or more held and none chosen
  // there is no single answer, so null is passed.
  const openLink = useOpenLink(region ?? (heldRegions.length === 1 ? heldRegions[0]! : null));
  // The tiles, the tab and the empty state share this one object. The hooks inside it run at each
  // render, whichever of the three is drawn.
  const props: AnalyticsTabProps = {
    rows: scoped,
    ...{ isSettled, summary, listId, region, product, grading, heldRegions, listNames, currency, openLink },
    hideValues: isHidden,
    openList: useOpenList(filters, { listId: listId ?? undefined, region: region ?? undefined }),
    openCard: useOpenCard(),
  };

  // Only shapes the placeholders: a block for the chart is drawn just where the overview shows all
  // gradings.
  const withChart = tab === 'overview' && grading === 'all';
  // A row with one chip offers no choice, so lists and regions count from two. The block is left
  // out altogether when no row would be in it.
  const hasScope =
    lists.ids.length > 1 || heldRegions.length > 1 || filters.showProducts || filters.showGrading;
  // The chips stand outside `RowsState`, so the user can still change the scope while rows are
  // loading or after a failure. The key on `FetchedTab` lets `AfterFigures` tell another tab,
  // which is drawn at once, from new figures in the same tab, which may come later.
  return (
    <AnalyticsPage>
      {hasScope && (
        <ScopeBlock>
          {lists.ids.length > 1 && (
            <CollapsingChipRow
              testID="list-chips"
              a11yLabel={t('components.collectionHeader.lists')}
              menuTitle={t('components.collectionHeader.lists')}
              options={[
                { value: ALL, label: t('screens:portfolioAnalytics.allLists') },
                ...lists.ids.map((id) => ({
                  value: id,
                  label: listNames.get(id)!,
                  image: lists.byId.get(id)!.image ?? '',
                })),
              ]}
              value={listId ?? ALL}
              onChange={(id) => navigation.setParams({ listId: id === ALL ? undefined : id })}
            />
          )}
          {heldRegions.length > 1 && (
            <ChipRow
              testID="region-chips"
              a11yLabel={t('screens:portfolioAnalytics.allocation.dimension.region')}
              options={[
                { value: ALL, label: t('screens:portfolioAnalytics.allRegions') },
                ...heldRegions.map((value) => ({ value, label: t(regionLabelKey(value)) })),
              ]}
              value={region ?? ALL}
              onChange={(value) => setRegion(heldRegions.find((held) => held === value) ?? null)}
            />
          )}
          <ProductGradingChips {...filters} />
        </ScopeBlock>
      )}
      <RowsState {...{ rows, loading, error, reload }} withChart={withChart} empty={<Empty {...props} />}>
        <Tiles {...props} />
        <TabSelector
          options={tabs.map((value) => ({ value, label: t(`screens:portfolioAnalytics.tabs.${value}`) }))}
          value={tab}
          onChange={setTab}
        />
        <AfterFigures withChart={withChart}>
          <FetchedTab key={tab} tab={TABS[tab]} {...props} />
        </AfterFigures>
      </RowsState>
    </AnalyticsPage>
  );
}

/** The list that was asked for, as long as there is such a list; else all of them (null). */
function useOpenedList(): string | null {
  const { params } = useRoute<RouteProp<RouteParams, 'PortfolioAnalytics'>>();
  // The id from the route is resolved through the aliases in the store, inside the selector, so a
  // change to the aliases is followed while the screen is open.
  const wanted = useAppState(
    ({ tempReducer }) => params?.listId && resolveAlias(tempReducer.idAliases, params.listId),
  );
  const { byId } = useListIndex();
  // A list that vanishes while it is open fails this check, and the screen falls back to the whole
  // collection.
  return wanted && byId.has(wanted) ? wanted : null;
}

function Tiles(props: AnalyticsTabProps) {
  const { t } = useTranslation();
  const { summary, grading, listId, currency, hideValues } = props;
  const { valueUsd, cards, sealed, unique, avgUsd } = summary;
  // Switches the labels of the average and of the count to slabs; the figures come from `summary`
  // either way.
  const isGraded = grading === 'graded';
  // With 0 cards and 3 sealed products the tiles for cards would have nothing to tell, so one tile
  // with the 3 replaces them. With 0 of both, the tiles for cards are drawn. The button that hides
  // the value is offered for the whole collection only, in line with `isHidden`.
  return (
    <TileStack
      hero={
        <StatTile
          hero
          label={t('components.collectionHeader.totalValue')}
          value={formatConvertedPrice(valueUsd, currency)}
          hidden={hideValues}
          onToggleHidden={listId === null ? toggleCollectionValueHidden : undefined}
        />
      }
      foot={COST_BASIS_SOLD_ENABLED && <CostTiles {...props} />}
    >
      {cards === 0 && sealed > 0 ? (
        <StatTile
          label={t('screens:portfolioAnalytics.allocation.bucket.sealed')}
          value={formatLocaleNumber(sealed)}
        />
      ) : (
        <>
          <StatTile
            label={t(`screens:portfolioAnalytics.${isGraded ? 'avgSlabValue' : 'avgCardValue'}`)}
            value={avgUsd === null ? null : formatConvertedPrice(avgUsd, currency)}
          />
          <StatTile
            label={t(
              isGraded ? 'screens:portfolioAnalytics.slabs' : 'components.collectionHeader.totalCards',
            )}
            value={formatLocaleNumber(cards)}
          />
          <StatTile label={t('components.collectionHeader.uniqueCards')} value={formatLocaleNumber(unique)} />
        </>
      )}
    </TileStack>
  );
}

/** An empty collection still has its past sales to analyse. */
function Empty(props: AnalyticsTabProps) {
  const { t } = useTranslation();
  // The hook comes before the flag so that it is not skipped when the flag is off. With sales, the
  // sold tab appears as the sole option, which is why its `onChange` has nothing to do.
  const hasSales = useHasSales(props.listId) && COST_BASIS_SOLD_ENABLED;
  const text = (key: string) => t(`screens:portfolioAnalytics.${key}`);
  return (
    <>
      <MarketStateView
        kind="empty"
        message={
          props.listId === null ? `${text('state.empty')}\n${text('state.emptyHint')}` : text('list.empty')
        }
      />
      {hasSales && (
        <>
          <TabSelector
            options={[{ value: 'sold', label: text('tabs.sold') }]}
            value="sold"
            onChange={() => {}}
          />
          <FetchedTab tab={TABS.sold} {...props} />
        </>
      )}
    </>
  );
}
