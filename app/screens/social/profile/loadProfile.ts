/** Loads a collector's profile from several answers of the backend. */
import { followStamp, reconcileCards } from '@app/lib/social/followStore';
import { pushRecentProfile } from '@app/lib/social/recentProfiles';
import {
  getProfile,
  getProfileById,
  getProfileLists,
  getProfileWatchlists,
  getWatchlistOverlap,
  isGone,
  recordSocialFault,
  type PublicListSummary,
  type SocialCardRef,
  type SocialProfile,
  type SocialWatchlist,
  type UserCard,
} from '@app/services/social';

export interface LoadedProfile {
  state: 'ok';
  profile: SocialProfile;
  lists: readonly PublicListSummary[];
  /** Cards on the viewer's watchlists that this collector has. */
  overlap: readonly SocialCardRef[];
  /** Watchlists, which only collectors who follow each other can see. */
  watchlists: readonly SocialWatchlist[];
  /**
   * Whether the watchlists were requested at all, so that an empty list can be told from one not
   * asked for. It is true even if the request failed. `useProfile` fetches them later only while
   * this is false.
   */
  watchlistsAsked: boolean;
}

export type ProfileLoad = LoadedProfile | { state: 'unavailable' } | { state: 'error' };

/**
 * Names each field instead of passing the profile on, so stats, showcase and the rest stay out of
 * the follow store and the recent profiles.
 */
export const toUserCard = ({
  userId,
  username,
  usernameHidden,
  avatar,
  favoritePokemon,
  viewerFollows,
  followsViewer,
  isPrivate,
}: SocialProfile): UserCard => ({
  userId,
  username,
  usernameHidden,
  avatar,
  favoritePokemon,
  viewerFollows,
  followsViewer,
  isPrivate,
});

/** A profile is shown without what couldn't be loaded beside it. */
function nothing(error: unknown): [] {
  recordSocialFault(error);
  return [];
}

async function overlapOf(userId: string, key: string | null): Promise<readonly SocialCardRef[]> {
  // A failure and "unavailable" both end as an empty list, so the overlap can't make the whole
  // load fail.
  const cards = await getWatchlistOverlap(userId, key).catch(nothing);
  return cards === 'unavailable' ? [] : cards;
}

export const watchlistsOf = (userId: string): Promise<readonly SocialWatchlist[]> =>
  getProfileWatchlists(userId).catch(nothing);

/** Never fails. Nothing is noted of a visit that nobody waits for any more. */
export async function loadProfile(
  username: string,
  userId: string,
  key: string | null,
  isWanted: () => boolean,
): Promise<ProfileLoad> {
  if (!username && !userId) return { state: 'unavailable' };
  try {
    // The `await` is needed: without it a rejection would pass this `catch` by and reach the
    // caller.
    return await load(username, userId, key, isWanted);
  } catch (error) {
    if (isGone(error)) return { state: 'unavailable' };
    recordSocialFault(error);
    return { state: 'error' };
  }
}

async function load(
  username: string,
  userId: string,
  key: string | null,
  isWanted: () => boolean,
): Promise<ProfileLoad> {
  // Taken before the request, so that `reconcileCards` gets the moment the question was asked, not
  // the moment the answer came.
  const since = followStamp();
  const answer = await (username ? getProfile(username, key) : getProfileById(userId, key));
  if (answer.status === 'unavailable') return { state: 'unavailable' };
  const { profile } = answer;
  const card = toUserCard(profile);
  const isOther = !profile.isSelf;
  if (isOther && isWanted()) reconcileCards([card], since);

  // Judged by the answer itself. A flag that is missing or null doesn't count as following.
  const isMutual = isOther && profile.viewerFollows === true && profile.followsViewer === true;
  // All three use the id from the answer, since the route may have given only a username. Only the
  // lists can reject here, and that fails the whole load.
  const [lists, overlap, watchlists] = await Promise.all([
    getProfileLists(profile.userId, key),
    isOther ? overlapOf(profile.userId, key) : [],
    isMutual ? watchlistsOf(profile.userId) : [],
  ]);
  if (lists === 'unavailable') return { state: 'unavailable' };
  // `isWanted` is asked again because the user may have left during the requests above. A private
  // profile is remembered only if the viewer follows it.
  if (isOther && (!profile.isPrivate || profile.viewerFollows) && isWanted()) pushRecentProfile(card);
  return { state: 'ok', profile, lists, overlap, watchlists, watchlistsAsked: isMutual };
}
