/** Where the menu of grades opens, in CSS pixels of the window. */

const WIDEST = 280;
const MARGIN = 8;
const ROW_HEIGHT = 48;
/** Half a row at its end tells that there are more. */
const TALLEST_LIST = 6.5 * ROW_HEIGHT;
/** Above and below the list, together. */
export const MENU_PADDING = 8;

interface Frame {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface GradeMenuPlacement {
  point: { x: number; y: number };
  /** The point that the menu grows from as it opens, as fractions of its size. */
  origin: { x: number; y: number };
  width: number;
  /** The height of the scrolling part. */
  listHeight: number;
}

const between = (low: number, value: number, high: number) => Math.max(low, Math.min(value, high));

/** Aligns the menu with its button's end, beneath or above it, wherever more grades can be seen. */
export function placeGradeMenu(
  anchor: Frame,
  options: number,
  window: { width: number; height: number },
  insets: { top: number; bottom: number },
  keyboardHeight: number,
  mirrored: boolean,
): GradeMenuPlacement {
  // The menu stays two pixels narrower than its room, since frames may lie between two pixels.
  const width = Math.min(WIDEST, window.width - 2 * MARGIN - 2);
  const end = mirrored ? anchor.x : anchor.x + anchor.w;
  const x = Math.max(MARGIN, Math.min(mirrored ? end : end - width, window.width - MARGIN - 1 - width));

  const bottom = window.height - Math.max(insets.bottom, keyboardHeight) - MARGIN;
  const below = bottom - 1 - (anchor.y + anchor.h);
  const above = anchor.y - (insets.top + MARGIN);
  const wanted = Math.min(options * ROW_HEIGHT, TALLEST_LIST);
  const fits = (room: number) => wanted + MENU_PADDING <= room;
  const isBelow = fits(below) || (!fits(above) && below >= above);
  const room = isBelow ? below : above;
  const listHeight = between(0, room - MENU_PADDING, wanted);
  return {
    point: { x, y: isBelow ? anchor.y + anchor.h : anchor.y - listHeight - MENU_PADDING },
    origin: { x: between(0, (end - x) / width, 1), y: isBelow ? 0 : 1 },
    width,
    listHeight,
  };
}
