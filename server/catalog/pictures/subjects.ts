/** What cards without a creature show. */
import { at, type Brush } from './brush';
import type { Dice } from './dice';
import { drawToken, elementColour, type Element } from './elements';
import { WHITE } from './colour';

/**
 * The dice choose only the shape; place, size and colour are fixed.
 */
export function drawTrainer(brush: Brush, dice: Dice): void {
  drawToken(
    at(brush, { x: 0.5, y: 0.43, size: 0.42 }),
    dice.pick(['gear', 'scale', 'star'] as const),
    [220, 180, 90],
  );
}

export function drawEnergy(brush: Brush, element: Element, dice: Dice): void {
  // The glow comes first, so that it lies behind the token, which shares its middle and is turned
  // by at most 0.1 either way.
  brush.glow(0.5, 0.43, 0.45, WHITE, 0.8);
  drawToken(
    at(brush, { x: 0.5, y: 0.43, size: 0.42, turn: dice.between(-0.1, 0.1) }),
    element.token,
    elementColour(element),
  );
}
