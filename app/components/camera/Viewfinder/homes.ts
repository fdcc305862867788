/** Where the viewfinder rests, and what stands around it. Lengths are in the window's pixels. */
import type { Insets } from '@platform/device';
import type { ToolName } from '../CameraHostContext';

export interface Rect {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface Home {
  readonly rect: Rect;
  readonly radius: number;
}

const CARD_SHAPE = 63 / 88;
/** A card's corners are rounded by 3 of its 63 millimetres. */
const CARD_CORNER = 3 / 63;

/** Room for the tool switcher above the frame, and for the last scanned card with its controls below it. */
const ABOVE = 64;
const BELOW_SCANNER = 250;
/** Room for the column of buttons, and as much on the other side. */
const BESIDE = 64;
/** The margin above and below a frame that takes the whole height. */
const EDGE = 32;

const home = (width: number, middleX: number, middleY: number): Home => {
  const height = width / CARD_SHAPE;
  return {
    rect: { x: middleX - width / 2, y: middleY - height / 2, width, height },
    radius: width * CARD_CORNER,
  };
};

export function homeFor(tool: ToolName, width: number, height: number, insets: Insets): Home {
  const top = insets.top + ABOVE;
  // The centering tool's ring stands in the window's middle, and its readout comes only with a result.
  const bottom = tool === 'centering' ? height - top : height - insets.bottom - BELOW_SCANNER;
  // In landscape the stack below would leave nothing: the frame takes the height and lies behind it.
  const room = bottom - top > height * 0.4 ? bottom - top : height - 2 * EDGE;
  const middle = bottom - top > height * 0.4 ? (top + bottom) / 2 : height / 2;
  return home(Math.min(width - 2 * BESIDE, room * CARD_SHAPE, 420), width / 2, middle);
}

export const centeringViewfinderRect = (width: number, height: number, insets: Insets): Rect =>
  homeFor('centering', width, height, insets).rect;

/** The top of a block of text that is to stand under the frame, or above it where there is no room below. */
export function hintBlockTop(
  frame: Rect,
  blockHeight: number,
  windowHeight: number,
  insets: Pick<Insets, 'top' | 'bottom'>,
  gap: number,
): number {
  const below = frame.y + frame.height + gap;
  const lowest = windowHeight - insets.bottom - blockHeight - gap;
  if (below <= lowest) return below;
  const above = frame.y - gap - blockHeight;
  return above >= insets.top ? above : Math.max(insets.top, lowest);
}
