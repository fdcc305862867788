/** Helpers that all scenes share. */
import { at, box, round, type Brush } from '../brush';
import { mix, WHITE, type Colour } from '../colour';
import type { Dice } from '../../dice';
import type { Light } from './light';
import { cloud, moon, stars, sun } from './things';

/**
 * A place in which a drawing can be set. It paints what lies behind the drawing's subject and returns what is
 * to be painted in front of it. It reaches beyond the card's sides, so that a scene can be tilted.
 */
export type Place = (brush: Brush, dice: Dice, light: Light) => () => void;

export const NIGHT: Colour = [22, 18, 50];

export function sky(brush: Brush, dice: Dice, light: Light): void {
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: light.high,
    to: light.low,
    along: [0, 0, dice.between(-0.3, 0.3), 0.7],
  });
  if (light.dark) stars(brush, dice, 50, 0.6);
  const [x, y, size] = [dice.between(0.08, 0.92), dice.between(0.16, 0.5), dice.between(0.05, 0.14)];
  if (light.dark) moon(brush, x, y, size, light.sun);
  else sun(brush, x, y, size, light.sun);
}

export function clouds(brush: Brush, dice: Dice, light: Light, count: number): void {
  for (let drawn = 0; drawn < count; drawn++) {
    const place = { x: dice.between(-0.1, 1.1), y: dice.between(0.14, 0.55), size: dice.between(0.25, 0.7) };
    const colour = light.dark
      ? mix(light.high, light.low, dice.between(0.5, 1.2))
      : mix(WHITE, light.low, dice.between(0, 0.5));
    cloud(at(brush, place), dice, colour, 0.9);
  }
}

/** Things side by side on the ground, the nearer the larger. */
export function row(
  dice: Dice,
  count: number,
  y: number,
  size: number,
  draw: (place: { x: number; y: number; size: number }, distance: number) => void,
): void {
  for (let at = 0; at < count; at++) {
    const distance = 1 - at / count;
    draw(
      {
        x: dice.between(-0.08, 1.08),
        y: y + (1 - distance) * 0.1,
        size: size * dice.between(0.7, 1.3) * (1.25 - distance * 0.5),
      },
      distance,
    );
  }
}

/** Dark leaves, stones or branches that look into the picture from its corners. */
export function corner(brush: Brush, dice: Dice, colour: Colour): void {
  if (!dice.chance(0.6)) return;
  const left = dice.chance(0.5);
  const low = dice.chance(0.5);
  const leaves = at(brush, {
    x: left ? -0.02 : 1.02,
    y: low ? 0.76 : 0.1,
    size: dice.between(0.3, 0.5),
    mirrored: !left,
  });
  for (let leaf = 0; leaf < 5; leaf++) {
    const turn = (low ? 0.1 : 1.5) + leaf * 0.36 + dice.between(-0.12, 0.12);
    const shade = mix(colour, NIGHT, 0.3 + 0.1 * (leaf % 3));
    const blade = at(leaves, { x: 0, y: 0, size: dice.between(0.7, 1.1), turn });
    blade.fill(round('-.03,.05 -.17,-.4 0,-.9! .17,-.4 .03,.05'), {
      colour: shade,
      to: mix(shade, WHITE, 0.2),
    });
    blade.line([0, 0, 0.01, -0.4, 0, -0.8], 0.02, mix(shade, WHITE, 0.25), 0.7);
  }
}
