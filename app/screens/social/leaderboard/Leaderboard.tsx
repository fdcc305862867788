/** One leaderboard from its first place on. The user's own place is always in sight. */
import { useCallback, useState } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { SkeletonGroup } from '@app/components/ui/placeholders';
import { FlatList } from '@app/components/ui/scroll';
import { SegmentedTabs } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useUnblocked } from '@app/lib/social/followStore';
import { useRead } from '@app/lib/social/useDiscoverRead';
import type { RouteParams } from '@app/navigation/routes';
import {
  getLeaderboard,
  SCOPE_BOARDS,
  type Leaderboard as Standings,
  type LeaderboardBoard,
  type LeaderboardEntry,
  type LeaderboardScope,
  type UserCard,
} from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import { formatTimestampDay } from '@app/utils/calendarDates';
import { liveValue } from '@app/utils/liveValue';
import { formatLeaderboardMetric } from './format';
import { LeaderboardRow, LeaderboardRowSkeleton } from './LeaderboardRow';
import { ScopeControl } from './ScopeControl';
import styles from './leaderboard.module.css';

/** The wanted board, or the scope's first one where it has no such board. */
const boardIn = (scope: LeaderboardScope, wanted: string | undefined): LeaderboardBoard =>
  SCOPE_BOARDS[scope].find((board) => board === wanted) ?? SCOPE_BOARDS[scope][0]!;

/**
 * A constant, so that useUnblocked gets the same array on each render without standings.
 */
const NO_ENTRIES: readonly LeaderboardEntry[] = [];

/**
 * Tells useRead which users an answer contains. It lives outside the component, so its identity
 * never changes.
 */
const usersOf = ({ entries }: Standings): UserCard[] => entries.map(({ user }) => user);

export default function Leaderboard() {
  const { t, currentLanguage } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'Leaderboard'>>();
  // Scope and board share one state, so they change together and the board always belongs to the
  // scope. The route's parameters are read only on mount: a scope other than 'friends' becomes
  // 'global', and a board the scope doesn't have becomes its first one. Switching the scope later
  // goes through boardIn too, which keeps the current board where the new scope has it.
  const [{ scope, board }, setChoice] = useState(() => {
    const scope = params?.scope === 'friends' ? 'friends' : 'global';
    return { scope, board: boardIn(scope, params?.board) } as const;
  });
  // Keeps its identity until board or scope changes, so that useRead can tell a new question from
  // a mere render.
  const read = useCallback(() => getLeaderboard(board, scope), [board, scope]);
  // The answer is null while loading, 'error' after a failure, and the standings otherwise.
  const { answer, retry } = useRead(read, usersOf);
  // Loading and failure both become null here, since neither has rows. The list's empty slot looks
  // at the answer itself to choose between retry, the empty text and the skeleton.
  const standings = answer === 'error' ? null : answer;
  // Ranks come with the entries and aren't counted anew, so leaving out a blocked user in second
  // place shows 1, 3, 4.
  const entries = useUnblocked(standings?.entries ?? NO_ENTRIES);
  // Tests the entries as they were read, before blocked users are taken out. A board without
  // entries gets no date, but its line stays in the layout.
  const updated = standings?.entries.length ? formatTimestampDay(standings.asOf, currentLanguage) : null;

  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  // Shared by the list and the header shadow. The list's key contains scope and board, so another
  // board mounts a new list at its start and doesn't inherit the old scroll offset.
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <AppbarHeader flat start={<BackAction />}>
        <HeaderTitleBlock title={t('navigation.headers.leaderboard')} />
      </AppbarHeader>
      <div className={styles.controls}>
        <SegmentedTabs
          options={SCOPE_BOARDS[scope].map((value) => ({ value, label: t(`screens:leaderboard.${value}`) }))}
          value={board}
          onChange={(board) => setChoice({ scope, board })}
        />
        <ScopeControl
          scope={scope}
          onChange={(scope) => setChoice({ scope, board: boardIn(scope, board) })}
        />
        {/* Rendered even without a date, so that the rows below don't move when it arrives. */}
        <CustomText as="p" variant="caption" numberOfLines={1} className={styles.updated}>
          {updated && t('screens:leaderboard.updated', { date: updated })}
        </CustomText>
      </div>
      {standings?.me && <OwnPlace standings={standings} board={board} />}
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList
        key={`${scope}/${board}`}
        scrollY={scrollY}
        data={entries}
        keyExtractor={({ user }) => user.userId}
        rowHeight={56}
        renderItem={({ rank, user, metric }) => (
          <LeaderboardRow
            rank={rank}
            user={user}
            metric={formatLeaderboardMetric(board, metric, currency)}
            highlight={user.userId === uid}
            testID={`leaderboard-row-${user.userId}`}
          />
        )}
        empty={
          answer === 'error' ? (
            <ErrorRetryState onRetry={retry} />
          ) : answer ? (
            <CustomText as="p" className={styles.empty}>
              {t('screens:leaderboard.empty')}
            </CustomText>
          ) : (
            <SkeletonGroup testID="leaderboard-skeleton">
              <LeaderboardRowSkeleton rows={10} />
            </SkeletonGroup>
          )
        }
      />
    </>
  );
}

/**
 * Stands above the list, outside its scrolling, so the user sees their place even when it is far
 * below the rows that were read.
 */
function OwnPlace({ standings, board }: { standings: Standings; board: LeaderboardBoard }) {
  const { t } = useTranslation();
  const { uid, username, photoURL, currency } = useAppState(({ loginReducer }) => loginReducer);
  // The caller must check that me is present, since the assertion hides a missing one from the
  // type checker.
  const { rank, metric } = standings.me!;
  // A listed user is drawn with the same data as in their row. With rank 240 on a board that lists
  // 100, nothing is found, and name and picture are taken from the login state instead.
  const listed = standings.entries.find(({ user }) => user.userId === uid);
  return (
    <section className={styles.own} data-testid="leaderboard-me">
      <CustomText as="h2" variant="caption" className={styles.ownLabel}>
        {t('screens:leaderboard.you')}
      </CustomText>
      <LeaderboardRow
        rank={rank}
        user={listed?.user ?? { userId: uid ?? '', username, avatar: photoURL }}
        metric={formatLeaderboardMetric(board, metric, currency)}
        highlight
      />
    </section>
  );
}
