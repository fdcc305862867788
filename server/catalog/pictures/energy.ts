/*
 * Paints an energy card's picture from an element and a stream of dice values. Layers go down from
 * back to front: a wide pale glow, three tilted rings, a shaded disc, the element's token on that
 * disc, and seven small copies scattered about. All positions are relative to the brush `heart`,
 * so moving or resizing it carries the whole group along. The order of the dice calls shapes the
 * picture too, so an added or moved call can change what follows it.
 */
import { at, ellipse, limb, type Brush } from './brush';
import { mix, WHITE } from './colour';
import type { Dice } from '../dice';
import { drawToken, elementColour, type Element } from './elements';

/** An energy's own shape, glowing, with rings of light and splinters around it. */
export function drawEnergy(brush: Brush, element: Element, dice: Dice): void {
  const colour = elementColour(element);
  const pale = mix(colour, WHITE, 0.6);
  const heart = at(brush, {
    x: dice.between(0.42, 0.58),
    y: dice.between(0.38, 0.47),
    size: dice.between(0.36, 0.5),
  });
  heart.glow(0, 0, 1.15, pale, 0.95);
  for (let ring = 0; ring < 3; ring++) {
    const turn = dice.between(0, Math.PI);
    const wide = dice.between(0.75, 1);
    // Nine points run along half a turn, and 0.42 flattens them into a tilted ring's visible half.
    const half = Array.from({ length: 9 }, (_, step) => {
      const angle = (step / 8) * Math.PI * dice.between(0.96, 1.04);
      return [Math.cos(angle) * wide, Math.sin(angle) * wide * 0.42];
    }).flat();
    at(heart, { x: 0, y: 0, size: 1, turn }).fill(limb(half, 0.07, 0.015), { colour: pale, alpha: 0.9 });
  }
  heart.fill(ellipse(0, 0, 0.56), {
    colour: mix(colour, WHITE, 0.75),
    to: mix(colour, WHITE, 0.2),
    alpha: 0.85,
  });
  drawToken(at(heart, { x: 0, y: 0, size: 0.84, turn: dice.between(-0.12, 0.12) }), element.token, colour);
  for (let splinter = 0; splinter < 7; splinter++) {
    const [angle, far] = [dice.between(0, 2 * Math.PI), dice.between(0.7, 1.1)];
    const place = {
      x: Math.cos(angle) * far,
      y: Math.sin(angle) * far * 0.8,
      size: dice.between(0.1, 0.26),
      turn: dice.between(-0.6, 0.6),
    };
    drawToken(at(heart, place), element.token, mix(colour, WHITE, dice.between(0, 0.5)));
  }
}
