/** The decisions of the search screen that depend on its texts alone. */

type SearchView = 'browse' | 'downloading' | 'results' | 'noResults';

/** The last results stay on the screen until the next answer is there, and the start page until the first. */
export function searchView(
  query: string,
  committedQuery: string,
  found: number,
  isCategoryReady: boolean,
): SearchView {
  if (query === '') return 'browse';
  if (!isCategoryReady) return 'downloading';
  if (found > 0) return 'results';
  return committedQuery === '' ? 'browse' : 'noResults';
}

/** The earlier terms that hold what is typed, but not the one that says just that. */
export function filterHistory(terms: readonly string[], query: string): readonly string[] {
  const typed = query.trim().toLowerCase();
  if (!typed) return terms;
  return terms.filter((term) => term.toLowerCase().includes(typed) && term.toLowerCase() !== typed);
}

/** Whether the shown results belong to the text that is in the field. */
export const isCaughtUp = (query: string, committedQuery: string): boolean =>
  committedQuery.trim() !== '' && committedQuery.trim() === query.trim();

export const HISTORY_HEADER_HEIGHT = 28;
export const HISTORY_ROW_HEIGHT = 36;
/** A row that is cut in half says that there are more. */
const MOST_ROWS = 5.5;
const ROOM_BELOW = 8;

interface Room {
  windowHeight: number;
  keyboardHeight: number;
  /** The panel's distance from the top of the window. */
  top: number;
}

export function panelMaxHeight({ windowHeight, keyboardHeight, top }: Room): number {
  const room = windowHeight - keyboardHeight - top - ROOM_BELOW;
  const highest = HISTORY_HEADER_HEIGHT + MOST_ROWS * HISTORY_ROW_HEIGHT;
  return Math.max(Math.min(highest, room), HISTORY_HEADER_HEIGHT + HISTORY_ROW_HEIGHT);
}
