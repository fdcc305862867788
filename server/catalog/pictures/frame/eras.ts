/** The frames that sets of different times have: colours, and the shape of the drawing's window. */
import { mix, tone, WHITE, type Colour } from '../colour';
import { Dice } from '../../dice';
import type { Element } from '../elements';
import type { Context } from '../canvas';

/**
 * Border colours run diagonally over the card and panel colours from top to bottom. `text` has to
 * be readable on both panel colours.
 */
export interface Era {
  border: Colour;
  borderTo: Colour;
  panel: Colour;
  panelTo: Colour;
  text: Colour;
  /** The colour of lines and labels. */
  trim: Colour;
  /** Adds the window's outline to the context's path. */
  window(context: Context): void;
}

/**
 * In card widths, measured from the card's top left corner. The label on the window's lower edge
 * is placed by `bottom` too.
 */
export const WINDOW = { left: 0.058, top: 0.128, right: 0.942, bottom: 0.702 };

const rounded = (context: Context) =>
  context.roundRect(WINDOW.left, WINDOW.top, WINDOW.right - WINDOW.left, WINDOW.bottom - WINDOW.top, 0.022);

/**
 * Slices off the top left and bottom right corners; `closePath` draws the slanted side at the top
 * left.
 */
function cut(context: Context): void {
  const { left, top, right, bottom } = WINDOW;
  const corner = 0.04;
  context.moveTo(left + corner, top);
  context.lineTo(right, top);
  context.lineTo(right, bottom - corner);
  context.lineTo(right - corner, bottom);
  context.lineTo(left, bottom);
  context.lineTo(left, top + corner);
  context.closePath();
}

/**
 * Bites a quarter circle out of each corner. The arcs are centred on the corners and run
 * anticlockwise, which bends them into the window; clockwise they would go round the outside.
 */
function notched(context: Context): void {
  const { left, top, right, bottom } = WINDOW;
  const notch = 0.032;
  context.moveTo(left + notch, top);
  context.lineTo(right - notch, top);
  context.arc(right, top, notch, Math.PI, Math.PI / 2, true);
  context.lineTo(right, bottom - notch);
  context.arc(right, bottom, notch, -Math.PI / 2, Math.PI, true);
  context.lineTo(left + notch, bottom);
  context.arc(left, bottom, notch, 0, -Math.PI / 2, true);
  context.lineTo(left, top + notch);
  context.arc(left, top, notch, Math.PI / 2, 0, true);
  context.closePath();
}

/**
 * A quadratic curve gets halfway to its control point, so the top bows from 0.012 below the edge
 * to 0.001 above it, and the bottom just touches its edge in the middle.
 */
function swung(context: Context): void {
  const { left, top, right, bottom } = WINDOW;
  context.moveTo(left, top + 0.012);
  context.quadraticCurveTo(0.5, top - 0.014, right, top + 0.012);
  context.lineTo(right, bottom - 0.016);
  context.quadraticCurveTo(0.5, bottom + 0.016, left, bottom - 0.016);
  context.closePath();
}

const DARK_TEXT = tone(0.26, 0.03, 290);

export function eraOf(setId: number, { hue, strength, light }: Element): Era {
  const own = tone(light, strength, hue);
  // The caps keep panels quiet for strong elements: a strength of 0.2 gives 0.06 here instead of
  // 0.1, and 0.1 for `soft` instead of 0.16.
  const pale = tone(0.93, Math.min(0.06, strength * 0.5), hue);
  const soft = tone(0.82, Math.min(0.1, strength * 0.8), hue);
  const deep = tone(0.4, strength * 0.6, hue);
  const panels = { panel: pale, panelTo: soft, text: DARK_TEXT };
  // The order and length of this list decide which frame a set gets, so a changed list can give
  // existing sets other frames. Entries that spread `panels` first can override parts of it, as
  // the last one does with a white panel.
  const eras: readonly Era[] = [
    { ...panels, border: tone(0.88, 0.1, 88), borderTo: tone(0.76, 0.12, 75), trim: deep, window: rounded },
    { ...panels, border: tone(0.92, 0.01, 250), borderTo: tone(0.72, 0.02, 250), trim: deep, window: cut },
    { ...panels, border: mix(own, WHITE, 0.2), borderTo: deep, trim: deep, window: swung },
    {
      border: tone(0.36, 0.03, 265),
      borderTo: tone(0.24, 0.03, 285),
      panel: mix(deep, tone(0.34, 0.03, 270), 0.45),
      panelTo: tone(0.26, 0.03, 280),
      text: WHITE,
      trim: soft,
      window: cut,
    },
    { ...panels, border: tone(0.66, 0.09, 55), borderTo: tone(0.46, 0.08, 45), trim: deep, window: notched },
    { ...panels, panel: WHITE, border: WHITE, borderTo: pale, trim: mix(own, deep, 0.6), window: rounded },
  ];
  // Seeded by the set alone, so its cards share one frame while the element varies the colours.
  return new Dice(setId, 31).pick(eras);
}
