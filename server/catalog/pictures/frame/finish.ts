/** Foil and gold. They change a drawing's colours and hardly its greys, by which it is recognised. */
import { angular, fitted } from '../brush';
import { CARD_HEIGHT, type Context } from '../canvas';
import { trace } from '../canvasBrush';
import { css, tone, WHITE } from '../colour';
import { Dice } from '../../dice';
import type { RarityLook } from './rarity';

/**
 * Opacity of the rainbow for each finish. Gold has 0 here, so `layFoil` adds only glints to it.
 */
const STRENGTH = { plain: 0, holo: 0.22, foil: 0.36, gold: 0, rainbow: 0.75 };

/** Bands of rainbow and glints of light. */
export function layFoil(context: Context, finish: RarityLook['finish'], illustration: number): void {
  if (finish === 'plain') return;
  const dice = new Dice(illustration, 42);
  const [x, slant] = [dice.between(-0.2, 0.2), dice.between(0.5, 1.1)];
  const rainbow = context.createLinearGradient(x, 0, x + 1, slant);
  // Eleven stops, 72 degrees of hue apart, reach 720 degrees: the rainbow runs through twice.
  for (let stop = 0; stop <= 10; stop++) rainbow.addColorStop(stop / 10, css(tone(0.78, 0.16, stop * 72)));
  colourOver(context, rainbow, STRENGTH[finish]);
  drawGlints(context, dice, finish === 'holo' ? 14 : 26);
}

/** Turns everything to gold. */
export function gild(context: Context): void {
  const gold = context.createLinearGradient(0, 0, 1, CARD_HEIGHT);
  // Stronger and weaker gold alternate while the hue moves from 78 to 98, which gives a sheen
  // instead of a flat colour.
  for (let stop = 0; stop <= 4; stop++)
    gold.addColorStop(stop / 4, css(tone(0.8, stop % 2 ? 0.1 : 0.17, 78 + stop * 5)));
  colourOver(context, gold, 0.8);
}

/** Reprints come from other presses: their ink leans a little towards one colour. */
export function tint(context: Context, illustration: number, variation: number): void {
  // The first print keeps its colours. For other prints the hue depends on both numbers, so the
  // same print gets the same tint each time.
  if (variation === 0) return;
  const ink = tone(0.7, 0.12, new Dice(illustration, variation, 44).between(0, 360));
  colourOver(context, css(ink), 0.14);
}

/**
 * The `color` mode takes hue and saturation from the style and keeps the lightness of what is
 * already there, so the drawing has to be on the context first. Saving and restoring keeps the
 * mode and the opacity from affecting later drawing.
 */
function colourOver(context: Context, style: CanvasGradient | string, strength: number): void {
  context.save();
  context.globalCompositeOperation = 'color';
  context.globalAlpha = strength;
  context.fillStyle = style;
  context.fillRect(0, 0, 1, CARD_HEIGHT);
  context.restore();
}

/**
 * A star with four tips at distance 1 and four inner corners close to the centre.
 */
const GLINT = angular('0,-1 .16,-.16 1,0 .16,.16 0,1 -.16,.16 -1,0 -.16,-.16');

/**
 * Gathers the stars in one path and fills them together, so overlapping glints do not add up to a
 * brighter patch.
 */
function drawGlints(context: Context, dice: Dice, count: number): void {
  context.fillStyle = css(WHITE, 0.85);
  context.beginPath();
  for (let glint = 0; glint < count; glint++) {
    const [x, y, size] = [dice.between(0.04, 0.96), dice.between(0.12, 1.2), dice.between(0.006, 0.02)];
    trace(context, fitted(GLINT, x, y, size));
  }
  context.fill();
}
