/** The sea, from above and from within. */
import { at, box, ellipse, fitted, round } from '../brush';
import { mix, tone, WHITE } from '../colour';
import { clouds, NIGHT, row, sky, type Place } from './composing';
import { hazed } from './light';
import { beams, boulder, coral, kelp, motes, ridge, tree } from './things';

/**
 * The view is built from back to front: sky, clouds, sea, isles and waves, then the beach with its
 * palm and boulders. The motes wait in the returned function, so they land over whatever the
 * caller paints before calling it.
 */
export const shore: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 3);
  const sea = tone(light.dark ? 0.34 : 0.62, 0.11, dice.between(195, 245));
  const line = dice.between(0.42, 0.54);
  brush.fill(box(-0.5, line, 2, 1.4), {
    colour: mix(sea, light.low, 0.4),
    to: mix(sea, NIGHT, 0.4),
    along: [0, line, 0, 0.9],
  });
  for (let isle = 0; isle < 2; isle++) {
    const [x, wide, high] = [dice.between(-0.05, 1.05), dice.between(0.1, 0.26), dice.between(0.05, 0.16)];
    brush.fill(fitted(round('-1,.1 -.3,-1 .4,-.7 1,.1'), x, line, wide, high), {
      colour: hazed(light, light.rock, 0.35),
    });
  }
  // Waves widen and thicken towards the viewer: the first lies 0.02 below the horizon at a width
  // of 0.05, the ninth 0.22 below it at 0.178, which makes the sea look flat and receding.
  for (let wave = 0; wave < 9; wave++) {
    const [x, y] = [dice.between(-0.1, 1), line + 0.02 + wave * 0.025];
    brush.fill(ellipse(x, y, 0.05 + wave * 0.016, 0.004 + wave * 0.0008), {
      colour: mix(WHITE, light.sun, 0.5),
      alpha: 0.55,
    });
  }
  const side = dice.side();
  const sand = mix(tone(0.86, 0.06, 80), light.high, light.dark ? 0.5 : 0.08);
  // The outline is fitted with side as its width, so a negative side mirrors the beach. The palm
  // follows the same sign and stands at x 0.08 for 1 and at 0.92 for -1.
  const beach = round('-.9,.6! -.3,.62 .2,.7 .8,.74 .9,1.8! -.9,1.8!');
  brush.fill(fitted(beach, 0.5, 0, side, 1), { colour: sand, to: mix(sand, NIGHT, 0.3) });
  if (dice.chance(0.7))
    tree(
      at(brush, { x: 0.5 - 0.42 * side, y: 0.68, size: dice.between(0.4, 0.6), mirrored: side < 0 }),
      dice,
      'palm',
      light.plant,
      mix(light.rock, NIGHT, 0.3),
    );
  row(dice, 3, 0.7, 0.07, (place) => boulder(at(brush, place), dice, light.rock));
  return () => motes(brush, dice, WHITE, 0.005, 12);
};

export const deep: Place = (brush, dice, light) => {
  const hue = dice.between(185, 265);
  const [shallow, abyss] = [
    tone(dice.between(0.66, 0.84), 0.1, hue),
    tone(dice.between(0.22, 0.4), 0.09, hue + 20),
  ];
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: shallow,
    to: abyss,
    along: [dice.between(-0.4, 0.4), 0, 0, 0.9],
  });
  beams(brush, dice, dice.between(-0.1, 1.1), -0.3, WHITE, 0.13, 16);
  // The farther ridge goes first, at 0.51, and takes more of the water's colour; the nearer one,
  // at 0.585, then overlaps it.
  for (const distance of [0.6, 0.3]) {
    const rock = mix(mix(light.rock, abyss, 0.4), shallow, distance * 0.6);
    brush.fill(ridge(dice, 0.66 - distance * 0.25, 0.12, true), { colour: rock, to: abyss });
  }
  row(dice, 6, 0.7, 0.42, (place, distance) =>
    kelp(at(brush, place), dice, mix(light.plant, abyss, 0.2 + distance * 0.4)),
  );
  const sand = mix(tone(0.8, 0.06, 85), abyss, 0.35);
  brush.fill(ridge(dice, 0.7, 0.03, false), { colour: sand, to: abyss });
  const reef = dice.between(0, 360);
  row(dice, 5, 0.71, 0.13, (place) =>
    coral(at(brush, place), dice, tone(0.66, 0.16, reef + dice.between(-50, 50))),
  );
  // Bubbles are left out when the brush is not fine. Their places come from dice.apart() and not
  // from dice itself. The bright spot sits up and to the left, and at 0.3 of the size it stays
  // inside its bubble.
  return () => {
    if (!brush.fine) return;
    const rising = dice.apart();
    for (let bubble = 0; bubble < 18; bubble++) {
      const [x, y, size] = [rising.roll(), rising.between(0.1, 0.9), rising.between(0.005, 0.017)];
      brush.fill(ellipse(x, y, size), { colour: WHITE, alpha: 0.28 });
      brush.fill(ellipse(x - size * 0.35, y - size * 0.35, size * 0.3), { colour: WHITE, alpha: 0.9 });
    }
  };
};
