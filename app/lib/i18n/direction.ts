import { setPageDirection } from '@platform/pageLanguage';

const RIGHT_TO_LEFT = ['he', 'ar'];

let current: 'ltr' | 'rtl' | undefined;
let wanted: typeof current;

export const directionOf = (language: string): 'ltr' | 'rtl' =>
  RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr';

/**
 * Lays the page out for readers of the language. Screens that stand can't turn round: after the first call of a run the
 * next start does it. True when the user should know that.
 */
export function applyLanguageDirection(language: string): boolean {
  const direction = directionOf(language);
  if (direction === wanted) return false;
  wanted = direction;
  if (!current) setPageDirection((current = direction));
  return direction !== current;
}
