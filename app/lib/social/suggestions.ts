/** Collectors who were suggested, kept for a while, since the answer takes the backend some work. */
import type { SuggestedUser } from '@app/services/social';
import { followGraphChangedAt, onFollowGraphChange } from './followStore';
import { readUserCache, usersOf, writeUserCache } from './userCache';

export const SUGGESTIONS_KEY_PREFIX = 'social.suggestions.';
export const SUGGESTIONS_TTL_MS = 14_400_000;

// The cache is stale once the user's follows have changed, since they decide who is suggested.
onFollowGraphChange((userId) => writeUserCache(SUGGESTIONS_KEY_PREFIX, userId, null));

export function readCachedSuggestions(userId: string): { value: SuggestedUser[]; at: number } | null {
  const { at, users } = readUserCache(SUGGESTIONS_KEY_PREFIX, userId) ?? {};
  if (typeof at !== 'number' || !Array.isArray(users)) return null;
  const age = Date.now() - at;
  const isFresh = age >= 0 && age < SUGGESTIONS_TTL_MS && at > followGraphChangedAt();
  return isFresh ? { value: usersOf<SuggestedUser>(users), at } : null;
}

export const hasFreshSuggestions = (userId: string | null | undefined): boolean =>
  Boolean(userId) && readCachedSuggestions(userId!) !== null;

export const storeSuggestions = (userId: string, users: readonly SuggestedUser[]): void =>
  writeUserCache(SUGGESTIONS_KEY_PREFIX, userId, { at: Date.now(), users });

/** Some of the list, in a new order each time. */
export function shuffledPick<Element>(list: readonly Element[], n: number): Element[] {
  const shuffled = [...list];
  for (let i = shuffled.length - 1; i > 0; i--) {
    const j = Math.floor(Math.random() * (i + 1));
    [shuffled[i], shuffled[j]] = [shuffled[j]!, shuffled[i]!];
  }
  return shuffled.slice(0, n);
}
