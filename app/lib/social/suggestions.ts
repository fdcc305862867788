/** Collectors who were suggested, kept for a while, since the answer takes the backend some work. */
import type { SuggestedUser } from '@app/services/social';
import { followGraphChangedAt, onFollowGraphChange } from './followStore';
import { keep, readKept, usersOf } from './kept';

export const SUGGESTIONS_KEY_PREFIX = 'social.suggestions.';
export const SUGGESTIONS_TTL_MS = 14_400_000;

// Whom the user follows decides who is suggested.
onFollowGraphChange((userId) => keep(SUGGESTIONS_KEY_PREFIX, userId, null));

export function readCachedSuggestions(userId: string): { value: SuggestedUser[]; at: number } | null {
  const { at, users } = readKept(SUGGESTIONS_KEY_PREFIX, userId) ?? {};
  if (typeof at !== 'number' || !Array.isArray(users)) return null;
  const age = Date.now() - at;
  const isFresh = age >= 0 && age < SUGGESTIONS_TTL_MS && at > followGraphChangedAt();
  return isFresh ? { value: usersOf<SuggestedUser>(users), at } : null;
}

export const hasFreshSuggestions = (userId: string | null | undefined): boolean =>
  Boolean(userId) && readCachedSuggestions(userId!) !== null;

export const storeSuggestions = (userId: string, users: readonly SuggestedUser[]): void =>
  keep(SUGGESTIONS_KEY_PREFIX, userId, { at: Date.now(), users });

/** Some of the list, in a new order each time. */
export function shuffledPick<Element>(list: readonly Element[], n: number): Element[] {
  const shuffled = [...list];
  for (let i = shuffled.length - 1; i > 0; i--) {
    const j = Math.floor(Math.random() * (i + 1));
    [shuffled[i], shuffled[j]] = [shuffled[j]!, shuffled[i]!];
  }
  return shuffled.slice(0, n);
}
