/** The analysis of one watchlist or of all: the worth of the watched cards, their cost, and their prices' changes. */
import { useMemo, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { CollapsingChipRow, ProductGradingChips, TabSelector } from '@app/components/analytics/controls';
import { useOpenLink } from '@app/components/analytics/useOpenLink';
import { CustomText } from '@app/components/ui/Text';
import { useSortedWatchlists } from '@app/components/watchlists/useSortedWatchlists';
import {
  WATCHLIST_ANALYTICS_TABS,
  WATCHLIST_DIMENSIONS,
  type WatchlistAnalyticsTab,
} from '@app/lib/analytics/preferences';
import { heldRegionsOf } from '@app/lib/analytics/scope';
import { useScopeFilters } from '@app/lib/analytics/useScopeFilters';
import { useTranslation } from '@app/lib/i18n';
import { useAllWatchlistAnalyticsRows, useWatchlistAnalyticsRows } from '@app/lib/userData/joinHooks';
import type { WatchlistAnalyticsRow } from '@app/lib/userData/joins';
import { ALL_WATCHLISTS_SCOPE_ID, watchlistScopeId } from '@app/lib/userData/watchlistAnalytics';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { fetchedComponent } from '@app/utils/fetchedComponent';
import { useStableIds } from '@app/utils/useStableIds';
import { FetchedTab } from '../FetchedTab';
import { useOpenCard, useOpenList } from '../openers';
import { AnalyticsPage, ForUser, RowsState, ScopeBlock } from '../Page';
import styles from './WatchlistAnalytics.module.css';
import { WatchlistOverviewTab } from './WatchlistOverviewTab';

/**
 * A dynamic import lets the bundler split the breakdown's code from this screen, so the overview
 * can be shown without it.
 */
const BREAKDOWN = fetchedComponent(() => import('../tabs/AllocationTab'));

/**
 * The chip row's value for all watchlists. It doesn't leave this screen: pickWatchlist turns it
 * into a cleared route param, and the rest of the code uses null for the same choice.
 */
const ALL = '__all__';
/**
 * One shared array, so that hooks and memos depending on the rows see the same value in each
 * render before anything has loaded. A new [] each time would make them run again.
 */
const NO_ROWS: readonly WatchlistAnalyticsRow[] = [];
/**
 * Shared for the same reason: the breakdown gets an unchanged prop in each render.
 */
const NO_NAMES: ReadonlyMap<string, string> = new Map();

/**
 * The analysis needs a user's id, which becomes part of the key for its filters.
 */
export default function WatchlistAnalytics() {
  return <ForUser>{(uid) => <Analysis uid={uid} />}</ForUser>;
}

/** The watchlists' names, in the order that was chosen for lists. */
function useNames(): ReadonlyMap<string, string> {
  const { t } = useTranslation();
  const watchlists = useSortedWatchlists();
  const unnamed = t('screens:portfolioAnalytics.allocation.bucket.unknown');
  // A Map keeps the order of insertion, so the sorted order carries over to the chips and to the
  // names under merged entries. A watchlist with an empty name gets the translated fallback.
  return useMemo(
    () => new Map(watchlists.map(({ watchlist: { id, name } }) => [id, name || unnamed])),
    [watchlists, unnamed],
  );
}

/** The watchlist that was asked for, as long as there is such a one; else all of them (null). */
function useOpenedWatchlist(names: ReadonlyMap<string, string>): string | null {
  const { params } = useRoute<RouteProp<RouteParams, 'WatchlistAnalytics'>>();
  // The route may carry an alias of the id, so it is resolved before it is looked up among the
  // names, which are keyed by the watchlists' own ids.
  const wanted = useAppState(
    ({ tempReducer }) => params?.watchlistId && resolveAlias(tempReducer.idAliases, params.watchlistId),
  );
  // Without an id, or with one that isn't among the names, the result is null. If the opened
  // watchlist is deleted, the screen therefore turns to all watchlists.
  return wanted && names.has(wanted) ? wanted : null;
}

/**
 * Data runs one way here: the route decides on a watchlist, one of two hooks supplies its rows,
 * useScopeFilters narrows them to the scoped rows, and the current tab draws those.
 */
function Analysis({ uid }: { uid: string }) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams, 'WatchlistAnalytics'>>();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const names = useNames();
  const watchlistId = useOpenedWatchlist(names);
  const isAll = watchlistId === null;
  // Hooks can't be called conditionally, so both run in each render and the line for state picks
  // the result that fits. The enabled option tells the second one when it isn't needed.
  const one = useWatchlistAnalyticsRows(watchlistId);
  const all = useAllWatchlistAnalyticsRows({ enabled: isAll });
  const state = isAll ? all : one;
  const { rows, loading, error } = state;
  // Rows that are present during loading or next to an error don't count as loaded. The null check
  // also lets TypeScript treat rows as an array where isLoaded is tested.
  const isLoaded = !loading && !error && rows !== null;
  // The key tells users and watchlists apart: user u1 gives "u1|wl:7" for watchlist 7 and
  // "u1|wl:*" for all.
  const filters = useScopeFilters(rows ?? NO_ROWS, isLoaded, `${uid}|wl:${watchlistId ?? '*'}`);
  const { activeProduct: product, activeGrading: grading, scoped, summary } = filters;
  // Taken from the unfiltered rows, so the choice of a product or grading doesn't change the
  // regions.
  const heldRegions = useStableIds(useMemo(() => heldRegionsOf(rows ?? NO_ROWS), [rows]));
  // A region is passed on only if it is the sole one; with none or several the link gets null.
  const openLink = useOpenLink(heldRegions.length === 1 ? heldRegions[0]! : null);

  // Lives above the tabs, so the chosen tab stays when another watchlist is picked. The overview
  // is keyed by the watchlist and starts afresh then, which also folds its lists again.
  const [tab, setTab] = useState<WatchlistAnalyticsTab>('overview');
  // Writes to the route instead of to local state, which leaves the route as the one place that
  // says which watchlist is open. "__all__" becomes undefined, which useOpenedWatchlist reads as
  // all of them.
  const pickWatchlist = (id: string) => navigation.setParams({ watchlistId: id === ALL ? undefined : id });
  const openList = useOpenList(filters, isAll ? { allWatchlists: true } : { watchlistId });
  const openCard = useOpenCard();

  const allName = t('screens:watchlistAnalytics.allWatchlists');
  // The tabs stay in place during loading, and go away after an error or when the loaded list
  // turns out to be empty.
  const isShown = loading || (isLoaded && rows.length > 0);
  return (
    <AnalyticsPage>
      {names.size > 1 ? (
        <ScopeBlock>
          <CollapsingChipRow
            testID="watchlist-chips"
            a11yLabel={t('components.watchlist.sectionTitle')}
            menuTitle={t('components.watchlist.sectionTitle')}
            options={[
              { value: ALL, label: allName },
              ...[...names].map(([value, label]) => ({ value, label })),
            ]}
            value={watchlistId ?? ALL}
            onChange={pickWatchlist}
          />
        </ScopeBlock>
      ) : (
        <CustomText as="h2" numberOfLines={2} className={styles.heading} data-testid="watchlist-name">
          {isAll ? allName : names.get(watchlistId)}
        </CustomText>
      )}
      {isShown && (
        <TabSelector
          options={WATCHLIST_ANALYTICS_TABS.map((value) => ({
            value,
            label: t(`screens:watchlistAnalytics.tabs.${value}`),
          }))}
          value={tab}
          onChange={setTab}
        />
      )}
      {isShown && (filters.showProducts || filters.showGrading) && (
        <ScopeBlock>
          <ProductGradingChips {...filters} />
        </ScopeBlock>
      )}
      <RowsState {...state} belowTabs empty={t(`screens:watchlistAnalytics.${isAll ? 'emptyAll' : 'empty'}`)}>
        {tab === 'overview' ? (
          <WatchlistOverviewTab
            key={watchlistId}
            {...{ grading, currency, openList, openCard, isAll, names, pickWatchlist }}
            rows={scoped}
          />
        ) : (
          <FetchedTab
            tab={BREAKDOWN}
            {...{ summary, product, grading, heldRegions, currency, openLink }}
            rows={scoped}
            listId={isAll ? ALL_WATCHLISTS_SCOPE_ID : watchlistScopeId(watchlistId)}
            region={null}
            listNames={NO_NAMES}
            dimensions={WATCHLIST_DIMENSIONS}
          />
        )}
      </RowsState>
    </AnalyticsPage>
  );
}
