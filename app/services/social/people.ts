/** Profiles, follows, blocks, reports and leaderboards. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { supabase } from '@app/lib/supabase';
import { call, isFields, isNumber, isText, isUnavailable, listOf, page, type Unavailable } from './call';
import { fail, malformed, toSocialError } from './errors';

/** One user as lists of people show them. */
export interface UserCard {
  readonly userId: string;
  readonly username?: string | null;
  /** Withheld by moderators. */
  readonly usernameHidden?: boolean;
  /** Where the picture is stored. */
  readonly avatar?: string | null;
  /** The national number of a species. */
  readonly favoritePokemon?: number | null;
  readonly viewerFollows?: boolean;
  readonly followsViewer?: boolean;
  readonly isPrivate?: boolean | null;
}

/** Why somebody is suggested, and how many speak for them. */
export interface SuggestedUser extends UserCard {
  readonly reason?: string;
  readonly reasonCount?: number;
}

export interface ShowcaseItem {
  readonly itemId: number;
  readonly variant: VariantCode | null;
}

export interface ProfileStats {
  /** US dollars; null where its owner hides values. */
  readonly valueUsd: number | null;
  readonly cards: number;
  readonly unique: number;
  readonly setsCompleted: number;
  readonly asOf: string;
}

export interface SocialProfile extends UserCard {
  readonly isSelf: boolean;
  readonly stats: ProfileStats | null;
  readonly hideValues: boolean;
  readonly showcase: readonly ShowcaseItem[];
  readonly followerCount: number;
  readonly followingCount: number;
}

type ProfileResult = { status: 'ok'; profile: SocialProfile } | { status: 'unavailable' };

export const isUser = (element: unknown): boolean => isFields(element) && isText(element.userId);

export function profileResult(procedure: string, answer: unknown): ProfileResult {
  if (isUnavailable(answer)) return { status: 'unavailable' };
  if (!isFields(answer) || answer.status !== 'ok' || !isFields(answer.profile)) throw malformed(procedure);
  return answer as unknown as ProfileResult;
}

export const getProfile = async (username: string, key: string | null = null): Promise<ProfileResult> =>
  profileResult('get_profile', await call('get_profile', { p_username: username, p_key: key }));

export const getProfileById = async (userId: string, key: string | null = null): Promise<ProfileResult> =>
  profileResult('get_profile_by_id', await call('get_profile_by_id', { p_user_id: userId, p_key: key }));

const act =
  (procedure: string) =>
  async (userId: string): Promise<void> => {
    await call(procedure, { p_user_id: userId });
  };

export const followUser = act('follow_user');
export const unfollowUser = act('unfollow_user');
export const removeFollower = act('remove_follower');
export const blockUser = act('block_user');
export const unblockUser = act('unblock_user');

export async function reportTarget(
  userId: string,
  listId: number | null,
  reason: string,
  note: string | null = null,
  watchlist?: { watchlistId: number; key?: string | null },
): Promise<void> {
  await call('report_target', {
    p_user_id: userId,
    p_list_id: listId,
    p_reason: reason,
    p_note: note,
    ...(watchlist && { p_watchlist_id: watchlist.watchlistId, p_key: watchlist.key ?? null }),
  });
}

export const getSuggestions = async (limit?: number): Promise<SuggestedUser[]> =>
  listOf('get_suggestions', await call('get_suggestions', page(limit)), 'users', isUser);

export const searchUsers = async (query: string): Promise<UserCard[]> =>
  listOf('search_users', await call('search_users', { p_query: query }), 'users', isUser);

export const getBlockedUsers = async (): Promise<UserCard[]> =>
  listOf('get_blocked_users', await call('get_blocked_users'), 'users', isUser);

export type FollowListKind = 'followers' | 'following';

export async function getFollowList(
  userId: string,
  kind: FollowListKind,
  { key = null, cursor = null, limit }: { key?: string | null; cursor?: unknown; limit?: number } = {},
): Promise<{ users: UserCard[]; next: unknown } | Unavailable> {
  const answer = await call('get_follow_list', {
    p_user_id: userId,
    p_kind: kind,
    p_key: key,
    p_cursor: cursor,
    ...page(limit),
  });
  if (isUnavailable(answer)) return 'unavailable';
  const users = listOf<UserCard>('get_follow_list', answer, 'users', isUser);
  return { users, next: (answer as { next?: unknown }).next ?? null };
}

const FOLLOWS_A_PAGE = 1000;

/** Everybody whom the user follows. Only an empty page ends it, since the backend may answer fewer than were asked for. */
export async function fetchOwnFollowingIds(userId: string): Promise<string[]> {
  const client = await supabase();
  const ids: string[] = [];
  for (;;) {
    const query = client.from('follows').select('followee_id').eq('follower_id', userId);
    const last = ids.at(-1);
    const { data, error, status } = await (last === undefined ? query : query.gt('followee_id', last))
      .order('followee_id')
      .limit(FOLLOWS_A_PAGE)
      .then(null, (thrown) => {
        throw toSocialError(thrown);
      });
    if (error) fail(error, status);
    if (!Array.isArray(data) || data.length === 0) return ids;
    ids.push(...data.map(({ followee_id }) => followee_id as string));
  }
}

export type LeaderboardScope = 'global' | 'friends';
export type LeaderboardBoard = 'value' | 'unique' | 'adds_month' | 'sets';

/** The first board of a scope is the one that it opens with. */
export const SCOPE_BOARDS: Readonly<Record<LeaderboardScope, readonly LeaderboardBoard[]>> = {
  global: ['unique', 'adds_month', 'sets'],
  friends: ['value', 'unique', 'adds_month', 'sets'],
};

export interface LeaderboardEntry {
  readonly rank: number;
  readonly user: UserCard;
  /** US dollars on the board of values, and a count on the others. */
  readonly metric: number;
}

export interface Leaderboard {
  readonly asOf: string | null;
  readonly entries: readonly LeaderboardEntry[];
  readonly me: Omit<LeaderboardEntry, 'user'> | null;
}

export async function getLeaderboard(
  board: LeaderboardBoard,
  scope: LeaderboardScope,
  limit?: number,
): Promise<Leaderboard> {
  const answer = await call('get_leaderboard', { p_board: board, p_scope: scope, ...page(limit) });
  const entries = listOf<LeaderboardEntry>(
    'get_leaderboard',
    answer,
    'entries',
    ({ rank, user, metric }) => isNumber(rank) && isUser(user) && isNumber(metric),
  );
  const { asOf, me } = answer as { asOf?: string | null; me?: unknown };
  return { asOf: asOf ?? null, entries, me: isFields(me) ? (me as unknown as LeaderboardEntry) : null };
}
