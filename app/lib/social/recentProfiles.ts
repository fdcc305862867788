/** The profiles that the user looked at last, the newest first. */
import type { UserCard } from '@app/services/social';
import { liveValue, useLiveValue } from '@app/utils/liveValue';
import { readUserCache, usersOf, writeUserCache } from './userCache';

export const RECENT_PROFILES_KEY_PREFIX = 'social.recent.';
export const RECENT_PROFILES_MAX = 20;

const recent = liveValue<readonly UserCard[]>([]);
/**
 * Whose list is in memory. While it is null, commit drops every change, so loadRecentProfiles has
 * to come first.
 */
let uid: string | null = null;

export const useRecentProfiles = (): readonly UserCard[] => useLiveValue(recent);
export const getRecentProfiles = (): readonly UserCard[] => recent.value;
export const recentProfilesUid = (): string | null => uid;

const withPrivacy = (card: UserCard): UserCard => ({
  ...card,
  isPrivate: typeof card.isPrivate === 'boolean' ? card.isPrivate : null,
});

function commit(cards: readonly UserCard[]): void {
  if (!uid) return;
  // An empty list removes the stored entry instead of leaving an empty one behind.
  writeUserCache(RECENT_PROFILES_KEY_PREFIX, uid, cards.length ? { cards } : null);
  recent.set(cards);
}

export function loadRecentProfiles(userId: string): void {
  // A repeated load for the same user keeps the list in memory and doesn't read the cache again.
  if (uid === userId) return;
  uid = userId;
  const kept = usersOf<UserCard>(readUserCache(RECENT_PROFILES_KEY_PREFIX, userId)?.cards);
  recent.set(kept.slice(0, RECENT_PROFILES_MAX).map(withPrivacy));
}

const without = (userId: string) => recent.value.filter((card) => card.userId !== userId);

/**
 * The card's older entry is taken out before the cut, so opening a known profile again in a full
 * list of 20 moves it to the front and drops nobody.
 */
export const pushRecentProfile = (card: UserCard): void =>
  commit([withPrivacy(card), ...without(card.userId)].slice(0, RECENT_PROFILES_MAX));

export function removeRecentProfile(userId: string): void {
  if (recent.value.some((card) => card.userId === userId)) commit(without(userId));
}

export const clearRecentProfiles = (): void => commit([]);

/** Clears the list in memory. The stored one stays for the user's next sign-in. */
export function resetRecentProfiles(): void {
  // Without this, the next load for the same user would return early and leave the list empty.
  uid = null;
  if (recent.value.length) recent.set([]);
}
