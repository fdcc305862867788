/** The analysis of a set: its worth, the user's copies, and the cost of the missing ones. */
import { useEffect, useState } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { ProductGradingChips, TabSelector } from '@app/components/analytics/controls';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SetIdentity } from '@app/components/market/SetIdentity';
import { offeredSetTabs, type SetAnalyticsTab } from '@app/lib/analytics/preferences';
import { useScopeFilters } from '@app/lib/analytics/useScopeFilters';
import { useSet } from '@app/lib/catalog/hooks';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { CATEGORY_REGION, isSafeId, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useAnalyticsRows, useSetCards } from '@app/lib/userData/joinHooks';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import type { RouteParams } from '@app/navigation/routes';
import { useAppState } from '@app/store/useAppState';
import { fetchedComponent, type FetchedComponent } from '@app/utils/fetchedComponent';
import { useStableIds } from '@app/utils/useStableIds';
import { FetchedTab, usePreparedTabs } from '../FetchedTab';
import { useOpenCard, useOpenList } from '../openers';
import { AnalyticsPage, ForUser, RowsState, ScopeBlock } from '../Page';
import { EmptyScopeCard } from './EmptyScopeCard';
import type { SetAnalyticsTabProps } from './types';
import styles from './SetAnalytics.module.css';

/**
 * Each tab's code is imported on demand. The wrappers are created once at module level, because a
 * component created during render would be a new type each time and lose its state. The `Record`
 * type makes a tab without an entry a type error.
 */
const TABS: Readonly<Record<SetAnalyticsTab, FetchedComponent<SetAnalyticsTabProps>>> = {
  overview: fetchedComponent(() => import('./SetOverviewTab')),
  market: fetchedComponent(() => import('./SetMarketTab')),
  completion: fetchedComponent(() => import('./SetCompletionTab')),
  selling: fetchedComponent(() => import('../tabs/SellingTab')),
  grading: fetchedComponent(() => import('../tabs/GradingTab')),
};

/** The tabs that analyse the user's copies. The others analyse the whole set. */
const OF_COPIES: ReadonlySet<SetAnalyticsTab> = new Set(['overview', 'selling', 'grading'] as const);

/**
 * Shared empty values: a literal written inside the component would be a new reference on each
 * render and would defeat memos that depend on it.
 */
const NO_ROWS: readonly AnalyticsRow[] = [];
const NO_NAMES: ReadonlyMap<string, string> = new Map();

export default function SetAnalytics() {
  const { params } = useRoute<RouteProp<RouteParams, 'SetAnalytics'>>();
  // The route's parameter is checked before use. Anything that fails becomes null, for which the
  // component renders nothing and the hook below leaves the screen.
  const setId = isSafeId(params?.setId) ? params.setId : null;
  useLeaveWithoutSet(setId === null);
  return setId !== null && <ForUser>{(uid) => <Analysis uid={uid} setId={setId} />}</ForUser>;
}

/** A link may name no set at all. */
function useLeaveWithoutSet(isMissing: boolean) {
  const navigation = useNavigation();
  // Navigating is a side effect, so it waits until after the render. `goBack` is called only if
  // there is a screen to return to.
  useEffect(() => {
    if (isMissing && navigation.canGoBack()) navigation.goBack();
  }, [isMissing, navigation]);
}

/**
 * Rows of the user's copies go through the scope filters, and the tab gets the result as `scoped`
 * and `summary`. The set itself and its cards are loaded separately, so they may arrive before or
 * after the rows.
 */
function Analysis({ uid, setId }: { uid: string; setId: number }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { set, loading: setLoading } = useSet(setId);
  const state = useAnalyticsRows(null, { setId });
  const { rows, loading, error } = state;
  const setCards = useSetCards(setId);
  // Also tells the filters whether the rows are real, so that the `NO_ROWS` placeholder can be
  // told from a set without copies.
  const isLoaded = !loading && !error && rows !== null;
  const filters = useScopeFilters(rows ?? NO_ROWS, isLoaded, `${uid}|set:${setId}`);
  const { activeProduct: product, activeGrading: grading, scoped, summary } = filters;
  const openList = useOpenList(filters, { setId });
  const openCard = useOpenCard();

  const [chosenTab, showTab] = useState<SetAnalyticsTab>('overview');
  const tabs = offeredSetTabs(filters.gradingTabOffered);
  // The tabs on offer depend on the filters, so the chosen one can disappear. The overview then
  // takes its place, while `chosenTab` is kept and applies again if the tab comes back.
  const tab = tabs.includes(chosenTab) ? chosenTab : 'overview';
  usePreparedTabs(TABS, tabs, isLoaded);

  const region = set && CATEGORY_REGION[set.categoryId];
  // Holds one region at most, and none until the set is known. The literal is new on every render,
  // hence `useStableIds`.
  const heldRegions = useStableIds<Region>(region ? [region] : []);
  // The set counts as not found only when both loads have finished. If the rows failed, `isLoaded`
  // is false and the page below passes the error to `RowsState` instead.
  if (!set && !setLoading && isLoaded)
    return <MarketStateView kind="empty" message={t('screens:setAnalytics.state.notFound')} />;

  const isShown = loading || isLoaded;
  // The chips filter the user's copies, so they would change nothing on a tab about the whole set.
  const hasChips = OF_COPIES.has(tab) && (filters.showProducts || filters.showGrading);
  // Tests the unfiltered `rows`, so a filter that matches nothing doesn't count as owning nothing.
  // The other tabs are shown even without copies.
  const isEmpty = !rows?.length && (tab === 'overview' || tab === 'selling');
  // Content needs the set as well as the rows, so `RowsState` keeps loading while only the rows
  // are there. The `key` on the tab remounts it on each switch, so no state passes from one tab to
  // another.
  return (
    <AnalyticsPage>
      <div className={styles.identity} data-testid="set-name">
        <SetIdentity set={set} loading={setLoading} regionName={region ? t(regionLabelKey(region)) : ''} />
      </div>
      {isShown && (
        <TabSelector
          options={tabs.map((value) => ({ value, label: t(`screens:setAnalytics.tabs.${value}`) }))}
          value={tab}
          onChange={showTab}
        />
      )}
      {isShown && hasChips && (
        <ScopeBlock>
          <ProductGradingChips {...filters} />
        </ScopeBlock>
      )}
      <RowsState {...state} loading={loading || (!set && isLoaded)} belowTabs>
        {isEmpty ? (
          <EmptyScopeCard showTab={showTab} />
        ) : (
          set && (
            <FetchedTab<SetAnalyticsTabProps>
              key={tab}
              tab={TABS[tab]}
              {...{ setId, set, setCards, showTab, currency, heldRegions, product, grading, summary }}
              {...{ openList, openCard }}
              rows={scoped}
              isSettled={state.isSettled}
              listId={null}
              region={null}
              listNames={NO_NAMES}
              hideValues={false}
              openLink={(link) => link.to === 'set' && navigate('Set', { setId: link.setId })}
              openSetIndex={() => navigate('SetIndex', { setId, categoryId: set.categoryId })}
            />
          )
        )}
      </RowsState>
    </AnalyticsPage>
  );
}
