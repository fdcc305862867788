import { setPageDirection } from '@platform/pageLanguage';

const RIGHT_TO_LEFT = ['he', 'ar'];

let current: 'ltr' | 'rtl' | undefined;
let wanted: typeof current;

export const directionOf = (language: string): 'ltr' | 'rtl' =>
  RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr';

/**
 * Lays the page out from left to right or from right to left. Screens that are open can't be mirrored: after the first
 * call of a run, a change waits for the next start. Returns true when the user should be told that.
 */
export function applyLanguageDirection(language: string): boolean {
  const direction = directionOf(language);
  if (direction === wanted) return false;
  wanted = direction;
  if (!current) setPageDirection((current = direction));
  return direction !== current;
}
