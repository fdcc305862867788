/** Profiles, follows, blocks, reports and leaderboards. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { supabase } from '@app/lib/supabase';
import {
  anyOf,
  anything,
  fallback,
  flag,
  nullable,
  number,
  numberOrNull,
  object,
  oneOf,
  optional,
  text,
  textOrNull,
  validOf,
} from '@app/utils/validation';
import { call, isOn, orUnavailable, type Unavailable } from './call';
import { fail, toSocialError } from './errors';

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

/**
 * Shared by the schemas of users. `optional` turns an unreadable value into an absent one, so
 * `username: 7` costs the name and not the user, and `nullable` lets a null through as null.
 */
const USER_DETAILS = {
  username: optional(nullable(text)),
  usernameHidden: optional(flag),
  avatar: optional(nullable(text)),
  favoritePokemon: optional(nullable(number)),
  viewerFollows: optional(flag),
  followsViewer: optional(flag),
  isPrivate: optional(nullable(flag)),
};
/**
 * The id is the one detail that a card can't do without: a list read with `validOf` drops a user
 * who lacks it.
 */
export const userCard = object<UserCard>({ userId: text, ...USER_DETAILS });
/** A user as events name them, perhaps without an id. */
export const partOfUserCard = object<Partial<UserCard>>({ userId: optional(text), ...USER_DETAILS });

/** Why somebody is suggested, and how many speak for them. */
export interface SuggestedUser extends UserCard {
  readonly reason?: string;
  readonly reasonCount?: number;
}

const suggestedUser = object<SuggestedUser>({
  userId: text,
  ...USER_DETAILS,
  reason: optional(text),
  reasonCount: optional(number),
});

export interface ShowcaseItem {
  readonly itemId: number;
  readonly variant: VariantCode | null;
}

/**
 * Unreadable items are dropped, but something that isn't a list fails. Where the showcase is part
 * of a larger answer, it is therefore wrapped in a fallback to an empty list.
 */
export const showcase = validOf(object<ShowcaseItem>({ itemId: number, variant: textOrNull }));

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
  /** Null where the backend doesn't tell. */
  readonly followerCount: number | null;
  readonly followingCount: number | null;
}

/**
 * A refusal stays an object here, unlike in the answers that `orUnavailable` wraps, so callers
 * check `status` and don't compare with a bare string.
 */
type ProfileResult = { status: 'ok'; profile: SocialProfile } | { status: 'unavailable' };

const stats = object<ProfileStats>({
  valueUsd: numberOrNull,
  cards: number,
  unique: number,
  setsCompleted: number,
  asOf: text,
});
/**
 * Stats are read as a unit: one missing count makes `stats` null, whereas a missing `valueUsd` is
 * null by itself and keeps the counts. Neither fails the profile.
 */
const profile = object<SocialProfile>({
  userId: text,
  ...USER_DETAILS,
  isSelf: isOn,
  stats: fallback(stats, null),
  hideValues: isOn,
  showcase: fallback(showcase, []),
  followerCount: numberOrNull,
  followingCount: numberOrNull,
});
/**
 * `{ status: 'ok' }` without a readable profile fits neither form, so it fails as malformed
 * instead of passing for a profile that is unavailable.
 */
const profileResult = anyOf<ProfileResult>(
  object({ status: oneOf('unavailable') }),
  object({ status: oneOf('ok'), profile }),
);

export const getProfile = (username: string, key: string | null = null): Promise<ProfileResult> =>
  call('get_profile', profileResult, { p_username: username, p_key: key });

export const getProfileById = (userId: string, key: string | null = null): Promise<ProfileResult> =>
  call('get_profile_by_id', profileResult, { p_user_id: userId, p_key: key });

/**
 * Makes one function per procedure. `anything` accepts whatever comes back, so a resolved promise
 * means only that the call raised no error: an answer with the status `unavailable` resolves too.
 */
const act =
  (procedure: 'follow_user' | 'unfollow_user' | 'remove_follower' | 'block_user' | 'unblock_user') =>
  async (userId: string): Promise<void> => {
    await call(procedure, anything, { p_user_id: userId });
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
  // `p_key` has three states: undefined without a watchlist, null for a watchlist without a key,
  // and otherwise the key. Undefined values drop out of the JSON, so a report that names no
  // watchlist sends neither `p_watchlist_id` nor `p_key`.
  await call('report_target', anything, {
    p_user_id: userId,
    p_list_id: listId,
    p_reason: reason,
    p_note: note,
    p_watchlist_id: watchlist?.watchlistId,
    p_key: watchlist && (watchlist.key ?? null),
  });
}

export const getSuggestions = async (limit?: number): Promise<SuggestedUser[]> =>
  (await call('get_suggestions', object({ users: validOf(suggestedUser) }), { p_limit: limit })).users;

/**
 * An answer without a `users` list is malformed, while an empty list is an ordinary result.
 */
const userList = object({ users: validOf(userCard) });

export const searchUsers = async (query: string): Promise<UserCard[]> =>
  (await call('search_users', userList, { p_query: query })).users;

export const getBlockedUsers = async (): Promise<UserCard[]> =>
  (await call('get_blocked_users', userList)).users;

export type FollowListKind = 'followers' | 'following';

interface FollowList {
  users: UserCard[];
  /** The cursor of the next page, which only the backend reads; empty after the last one. */
  next: unknown;
}

const followList = orUnavailable(object<FollowList>({ users: validOf(userCard), next: anything }));

/**
 * To go on, hand the `next` of the page before back unchanged as `cursor`. A null cursor asks for
 * the first page.
 */
export const getFollowList = (
  userId: string,
  kind: FollowListKind,
  { key = null, cursor = null, limit }: { key?: string | null; cursor?: unknown; limit?: number } = {},
): Promise<FollowList | Unavailable> =>
  call('get_follow_list', followList, {
    p_user_id: userId,
    p_kind: kind,
    p_key: key,
    p_cursor: cursor,
    p_limit: limit,
  });

const FOLLOWS_A_PAGE = 1000;
const followPage = fallback(validOf(object({ followee_id: text })), []);

/** Everybody whom the user follows. Only an empty page ends it, since the backend may answer fewer than were asked for. */
export async function fetchOwnFollowingIds(userId: string): Promise<string[]> {
  const client = await supabase();
  const ids: string[] = [];
  for (;;) {
    const query = client.from('follows').select('followee_id').eq('follower_id', userId);
    // The last id read is the cursor. This depends on the order by `followee_id`: in another
    // order, `gt` would skip rows. Being strict, it also never brings the same row twice. With
    // 1200 follows and a backend that gives at most 500 at a time, the rounds bring 500, 500, 200
    // and 0 rows.
    const last = ids.at(-1);
    const { data, error, status } = await (last === undefined ? query : query.gt('followee_id', last))
      .order('followee_id')
      .limit(FOLLOWS_A_PAGE)
      .then(null, (thrown) => {
        throw toSocialError(thrown);
      });
    if (error) fail(error, status);
    const follows = followPage(data);
    if (follows.length === 0) return ids;
    ids.push(...follows.map(({ followee_id }) => followee_id));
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

/**
 * Entries that lack a user, rank or metric are dropped, which can leave gaps, so the place is to
 * be taken from `rank` and not from the position in the array. `me` needs both of its numbers and
 * is null otherwise, without failing the board.
 */
const leaderboard = object<Leaderboard>({
  asOf: textOrNull,
  entries: validOf(object<LeaderboardEntry>({ rank: number, user: userCard, metric: number })),
  me: fallback(object({ rank: number, metric: number }), null),
});

export const getLeaderboard = (
  board: LeaderboardBoard,
  scope: LeaderboardScope,
  limit?: number,
): Promise<Leaderboard> =>
  call('get_leaderboard', leaderboard, { p_board: board, p_scope: scope, p_limit: limit });
