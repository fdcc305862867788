/**
 * Where things stand over the camera's picture, in CSS pixels. Heights are told from the window's lower edge up, so that
 * what floats keeps clear of the card that was scanned last and of the controls beneath it.
 */

const SPOTLIGHT_SIDE_MARGIN = 10;
const SPOTLIGHT_MAX_WIDTH = 500;

export const SPOTLIGHT_CARD_HEIGHT = 102.5;
export const SCAN_CONTROLS_HEIGHT = 40;
export const SCAN_CONTROLS_GAP = 8;

/** Room for the tab bar, and how far the scan's controls reach into it. */
const TAB_BAR_CLEARANCE = 90;
const RESCAN_OVERHANG = 22;
const SCAN_CONTROLS_BOTTOM = TAB_BAR_CLEARANCE - RESCAN_OVERHANG;

/** Nothing is lifted further than this to keep clear of the card. */
const SCAN_STACK_RISE = 26;
const ZOOM_CHIPS_BASE_BOTTOM = 260;

/** The width of the last card, of the strip of a binder page and of the controls below them. */
export const spotlightWidth = (windowWidth: number): number =>
  Math.min(windowWidth - 2 * SPOTLIGHT_SIDE_MARGIN, SPOTLIGHT_MAX_WIDTH);

export const stackCardTop = (bottomInset: number): number =>
  bottomInset + SCAN_CONTROLS_BOTTOM + SCAN_CONTROLS_HEIGHT + SCAN_CONTROLS_GAP + SPOTLIGHT_CARD_HEIGHT;

/** How much higher something stands whose lower edge would otherwise be at `bottom`. */
export const stackLift = (bottomInset: number, bottom: number, clearance = 8): number =>
  Math.min(Math.max(stackCardTop(bottomInset) + clearance - bottom, 0), SCAN_STACK_RISE);

export const zoomChipsBottom = (bottomInset: number): number =>
  ZOOM_CHIPS_BASE_BOTTOM + stackLift(bottomInset, ZOOM_CHIPS_BASE_BOTTOM);
