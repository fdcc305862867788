/*
 * Draws a person in layers from back to front, so later shapes cover earlier ones: hair behind the
 * head, legs, coat, arms, face, front hair and hat. Everything on the head goes through a second
 * brush that is placed and turned as a whole, while the body uses the caller's brush. Nothing
 * drawn from `who` depends on `pose`, so equal `who` dice give the same person in any pose. An
 * added or moved draw from `who` changes every feature chosen after it.
 */
import { angular, at, box, ellipse, limb, round, type Brush } from '../brush';
import { mix, tone, WHITE, type Colour } from '../colour';
import type { Dice } from '../../dice';

const DARK: Colour = [44, 34, 58];

/** A person from head to knee around 0, 0, about one unit high. Who it is follows from `who`, the pose from `pose`. */
export function drawPerson(brush: Brush, who: Dice, pose: Dice): void {
  const skin = tone(who.pick([0.9, 0.84, 0.74, 0.62, 0.5]), 0.06, who.between(50, 70));
  const hair = tone(who.between(0.25, 0.85), who.between(0.02, 0.15), who.between(0, 360));
  const coat = tone(who.between(0.4, 0.85), 0.11, who.between(0, 360));
  const trim = tone(who.between(0.6, 0.9), 0.12, who.between(0, 360));
  const style = who.below(5);

  const head = at(brush, { x: 0, y: -0.26, size: 0.46, turn: pose.between(-0.14, 0.14) });
  // Styles 0 to 2 put hair behind the coat and face, so it must come before both. Style 3 adds its
  // spikes at the end, and style 4 has only the front hair.
  if (style === 0) head.solid(round('-.5,-.3 .5,-.3 .56,.3 .44,.9 -.44,.9 -.56,.3'), hair);
  if (style === 1)
    for (const side of [-1, 1])
      head.solid(limb([side * 0.4, -0.1, side * 0.76, 0.1, side * 0.62, 0.66], 0.28, 0.08), hair);
  if (style === 2) head.solid(limb([0.2, -0.5, 0.66, -0.4, 0.7, 0.4], 0.3, 0.06), hair);

  for (const side of [-1, 1]) brush.solid(box(side * 0.08 - 0.06, 0.3, 0.12, 0.26), mix(coat, DARK, 0.5));
  brush.solid(round('-.14,-.06 .14,-.06 .22,.16 .26,.46 -.26,.46 -.22,.16'), coat);
  brush.fill(angular('-.05,-.02 .05,-.02 .05,.42 -.05,.42'), {
    colour: mix(trim, WHITE, 0.35),
  });
  if (who.chance(0.5)) brush.solid(box(-0.23, 0.2, 0.46, 0.055), trim);
  for (const side of [-1, 1]) {
    // Each arm picks its own pose. `side` mirrors it, and a negative y raises the hand above the
    // shoulder.
    const [x, y] = pose.pick([
      [0.3, 0.32],
      [0.42, -0.08],
      [0.2, 0.2],
      [0.4, 0.12],
    ]) as [number, number];
    brush.solid(limb([side * 0.15, 0.02, side * 0.28, 0.16, side * x, y], 0.12, 0.1), mix(coat, WHITE, 0.1));
    brush.solid(ellipse(side * x, y, 0.055), skin);
  }
  if (who.chance(0.4)) brush.solid(round('-.16,-.1 .16,-.1 .17,0 -.17,0'), trim);

  head.solid(round('-.34,-.46 .34,-.46 .48,0 .32,.4 0,.54 -.32,.4 -.48,0'), skin);
  // Thrown once before the loop, so that both eyes agree.
  const glasses = who.chance(0.25);
  for (const side of [-1, 1]) {
    const x = side * 0.19;
    head.fill(ellipse(x, 0.1, 0.075, 0.11), { colour: DARK });
    if (head.fine) head.fill(ellipse(x + 0.02, 0.06, 0.026, 0.034), { colour: WHITE });
    head.line([x - 0.1, -0.09, x, -0.12, x + 0.1, -0.09], 0.035, mix(hair, DARK, 0.4));
    if (!glasses) continue;
    // Eleven points in steps of a fifth of π: the last falls on the first and closes the ring.
    const rim = Array.from({ length: 11 }, (_, at) => [
      x + Math.cos((at * Math.PI) / 5) * 0.15,
      0.1 + Math.sin((at * Math.PI) / 5) * 0.15,
    ]);
    head.line(rim.flat(), 0.03, trim);
  }
  head.line([-0.09, 0.31, 0, 0.37, 0.09, 0.31], 0.03, mix(skin, [140, 40, 50], 0.7));

  head.solid(
    round(
      '-.5,.04! -.54,-.36 -.26,-.62 .26,-.62 .54,-.36 .5,.04! .36,-.18 .14,-.12 .06,-.26 -.12,-.1 -.34,-.2',
    ),
    hair,
  );
  // Tips lean outwards: the spike at 0.38 ends at 0.57.
  if (style === 3)
    for (const x of [-0.36, -0.12, 0.14, 0.38])
      head.solid(angular([x - 0.13, -0.42, x * 1.5, -0.84, x + 0.13, -0.42]), hair);
  // Values 2 to 4 leave the head bare.
  const hat = who.below(5);
  if (hat === 0) {
    head.solid(round('-.48,-.3 -.4,-.72 .4,-.72 .48,-.3'), trim);
    head.solid(round('-.1,-.36 .6,-.38 .74,-.22 .5,-.24 -.1,-.24'), mix(trim, DARK, 0.3));
  } else if (hat === 1) {
    head.solid(ellipse(0, -0.38, 0.74, 0.14), trim);
    head.solid(round('-.4,-.38 -.3,-.82 .3,-.82 .4,-.38'), trim);
    head.fill(box(-0.36, -0.5, 0.72, 0.1), { colour: mix(coat, DARK, 0.2) });
  }
}
