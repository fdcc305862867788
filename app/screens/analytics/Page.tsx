/** The frame of all analyses' screens. */
import { useLayoutEffect, useState, type ReactNode } from 'react';
import { analyticsStyles } from '@app/components/analytics/sections';
import { HERO_TILE_HEIGHT } from '@app/components/analytics/controls';
import { useLeaveWhenSignedOut } from '@app/components/lists/useLeaveWhenSignedOut';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { COMPACT_CARD_HEIGHT } from '@app/components/market/PortfolioChart';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { SkeletonBar, SkeletonGroup, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { ScrollView } from '@app/components/ui/scroll';
import { useTranslation } from '@app/lib/i18n';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';
import styles from './analytics.module.css';
import { LoadFailed } from './sections/LoadFailed';
import { resetAllocationShapes } from './tabs/AllocationTab/shapes';
import { resetSetsShapes } from './tabs/setsShapes';

let lastUid: string | null = null;

/** Placeholders take the shape of what was there before, but never of another user's. */
function useForgottenShapes(uid: string | null) {
  useLayoutEffect(() => {
    if (uid === lastUid) return;
    lastUid = uid;
    resetAllocationShapes();
    resetSetsShapes();
  }, [uid]);
}

/** Renders its children once the user's whole collection is on the phone, and closes the screen when they sign out. */
export function ForUser({ children }: { children: (uid: string) => ReactNode }) {
  const { t } = useTranslation();
  const isReady = useUserDataReady();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  useForgottenShapes(uid);
  if (useLeaveWhenSignedOut() || uid === null) return null;
  return isReady ? (
    children(uid)
  ) : (
    <MarketStateView kind="empty" message={t('screens:portfolioAnalytics.state.syncing')} />
  );
}

export function AnalyticsPage({ children }: { children: ReactNode }) {
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView scrollY={scrollY} contentClassName={styles.page}>
        {children}
      </ScrollView>
    </>
  );
}

/** The chips that say what is looked at. Without any it takes no room. */
export const ScopeBlock = ({ children }: { children: ReactNode }) => (
  <div className={styles.scope}>{children}</div>
);

interface TileStackProps {
  hero: ReactNode;
  children: ReactNode;
  foot?: ReactNode;
}

/** The headline figures: a large one, and below it others that share the width. */
export const TileStack = ({ hero, children, foot }: TileStackProps) => (
  <div className={styles.tileStack}>
    {hero}
    <div className={styles.tiles}>{children}</div>
    {foot}
  </div>
);

interface StateProps {
  /** Null while there is no catalogue. */
  rows: readonly unknown[] | null;
  loading: boolean;
  error: boolean;
  reload: () => void;
  /** For the placeholder: what is about to be shown has the chart of values at its head. */
  withChart?: boolean;
  /** For the placeholder: the tabs stand above this. */
  belowTabs?: boolean;
  /** Replaces the analysis where there is nothing to analyse. */
  empty?: ReactNode;
  children: ReactNode;
}

/** The analysis, or why there is none yet. */
export function RowsState({ rows, loading, error, reload, empty, children, ...shape }: StateProps) {
  const { t } = useTranslation();
  if (loading) return <AnalyticsSkeleton {...shape} />;
  if (error) return <LoadFailed onRetry={reload} />;
  if (!rows)
    return <MarketStateView kind="empty" message={t('screens:portfolioAnalytics.state.catalogUpdating')} />;
  if (!rows.length && empty)
    return typeof empty === 'string' ? <MarketStateView kind="empty" message={empty} /> : empty;
  return children;
}

const Block = ({ height }: { height: number }) => (
  <SkeletonBar width="100%" height={height} radius={SKELETON_RADIUS.card} />
);

function AnalyticsSkeleton({ withChart, belowTabs }: Pick<StateProps, 'withChart' | 'belowTabs'>) {
  return (
    <SkeletonGroup className={analyticsStyles.tab} testID="analytics-skeleton">
      <Block height={HERO_TILE_HEIGHT} />
      <Block height={64} />
      {!belowTabs && <Block height={37} />}
      <TabBlocks withChart={withChart} />
    </SkeletonGroup>
  );
}

const TabBlocks = ({ withChart }: { withChart?: boolean }) => (
  <>
    {withChart && <Block height={COMPACT_CARD_HEIGHT} />}
    <Block height={160} />
    <Block height={160} />
  </>
);

interface TabSkeletonProps extends Pick<StateProps, 'withChart'> {
  testID?: string;
}

export const TabSkeleton = ({ withChart, testID }: TabSkeletonProps) => (
  <SkeletonGroup className={analyticsStyles.tab} testID={testID}>
    <TabBlocks withChart={withChart} />
  </SkeletonGroup>
);
