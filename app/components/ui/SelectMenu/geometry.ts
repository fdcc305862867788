export const SELECT_OPTION_HEIGHT = 48;

/** A line of one pixel, with 4 above and below it. */
const DIVIDER_HEIGHT = 9;

/** How much of the window the list may fill, and how few rows it never goes below for that. */
const WINDOW_SHARE = 0.45;
const FEWEST_ROWS = 2.5;

/** Rows kept above the selected one when the menu opens there. */
const ROWS_ABOVE = 2;

/** How many rows show at once. It ends in a half, so that the cut row tells that there are more. */
export const fittedRows = (maxRows: number, windowHeight: number): number =>
  Math.min(
    maxRows,
    Math.max(FEWEST_ROWS, Math.floor((windowHeight * WINDOW_SHARE) / SELECT_OPTION_HEIGHT - 0.5) + 0.5),
  );

type Rows = readonly { dividerBefore?: boolean }[];

const heightOf = (options: Rows, rows: number) =>
  rows * SELECT_OPTION_HEIGHT + options.filter(({ dividerBefore }) => dividerBefore).length * DIVIDER_HEIGHT;

export const listHeight = (options: Rows, maxRows: number, windowHeight: number): number =>
  heightOf(options, fittedRows(maxRows, windowHeight));

/** How far the list is scrolled to open at the selected row. */
export function startOffset(options: Rows, selected: number, visibleHeight: number): number {
  const first = selected - ROWS_ABOVE;
  if (first <= 0) return 0;
  const wanted = heightOf(options.slice(0, first + 1), first);
  return Math.max(0, Math.min(wanted, heightOf(options, options.length) - visibleHeight));
}

/** Beneath the anchor if there is room, else above it, and always inside the window. */
export function placeMenu(
  anchor: Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>,
  menu: { width: number; height: number },
  room: { width: number; height: number; mirrored: boolean },
): { top: number; left: number } {
  const margin = 8;
  const inside = (wanted: number, size: number, whole: number) =>
    Math.max(margin, Math.min(wanted, whole - size - margin));
  const below = anchor.bottom + 4;
  const above = anchor.top - 4 - menu.height;
  const top = below + menu.height + margin > room.height && above >= margin ? above : below;
  const left = room.mirrored ? anchor.right - menu.width : anchor.left;
  return { top: inside(top, menu.height, room.height), left: inside(left, menu.width, room.width) };
}
