/*
 * Reads the trade summary for the signed-in user and filters its friends by the live follow store,
 * so someone unfollowed disappears without a new request.
 */
import { useMemo } from 'react';
import { useFollowingSet } from '@app/lib/social/followStore';
import { useDiscoverRead, type DiscoverRefresh } from '@app/lib/social/useDiscoverRead';
import { getTradeSummary, type TradeFriend, type UserCard } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';

type Summary = Awaited<ReturnType<typeof getTradeSummary>>;

const read = (): Promise<Summary> => getTradeSummary();
const usersOf = ({ friends }: Summary): UserCard[] => friends.map(({ user }) => user);

/**
 * One shared array, so that `friends` keeps its identity while there is no summary.
 */
const NOBODY: readonly TradeFriend[] = [];

/** Whom the user could trade with: of those in the last answer, the ones that they still follow. */
export function useTradeFriends(refresh?: DiscoverRefresh) {
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const { answer, retry } = useDiscoverRead(read, uid ?? null, usersOf, refresh);
  const following = useFollowingSet();
  // After a failure `summary` is null just as before the first answer; only `hasFailed` tells the
  // two apart.
  const summary = answer === 'error' ? null : answer;
  const friends = useMemo(
    () => summary?.friends.filter(({ user }) => following.has(user.userId!)) ?? NOBODY,
    [summary, following],
  );
  return { friends, summary, hasFailed: answer === 'error', retry };
}
