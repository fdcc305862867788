/** Land under an open sky. */
import { angular, at, box, ellipse, fitted, limb, round } from '../brush';
import { mix, tone, WHITE } from '../colour';
import { clouds, corner, NIGHT, row, sky, type Place } from './composing';
import { hazed } from './light';
import { beams, boulder, cloud, island, motes, pillar, ridge, stars, tree, tufts, type Tree } from './things';

/**
 * Three ridges come nearer at 0.5, 0.56 and 0.66, and the haze falls from 0.6 to 0.35 to none. The
 * row of trees is painted between the last two, so the order of these calls is what gives the
 * depth.
 */
export const meadow: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2 + dice.below(3));
  brush.fill(ridge(dice, 0.5, 0.1, false), { colour: hazed(light, light.plant, 0.6) });
  brush.fill(ridge(dice, 0.56, 0.08, false), { colour: hazed(light, light.ground, 0.35) });
  // The kind is picked once, outside the row, so the whole row is of one sort; blossom trees take
  // the bloom colour for their leaves.
  const kind = dice.pick<Tree>(['broad', 'pine', 'blossom']);
  const leaf = kind === 'blossom' ? light.bloom : light.plant;
  row(dice, 5, 0.57, 0.24, (place, distance) =>
    tree(at(brush, place), dice, kind, hazed(light, leaf, distance * 0.45), mix(light.rock, NIGHT, 0.4)),
  );
  // Painted after the trees, this ridge covers whatever part of them reaches below its crest, so
  // they seem to grow from behind it.
  const ground = ridge(dice, 0.66, 0.04, false);
  brush.fill(ground, { colour: mix(light.ground, WHITE, 0.16), to: mix(light.ground, NIGHT, 0.4) });
  tufts(brush, dice, 0.68, light.ground, light.bloom);
  return () => {
    corner(brush, dice, light.plant);
    motes(brush, dice, light.dark ? tone(0.92, 0.14, 100) : light.bloom, 0.006, 14);
  };
};

/**
 * No sky is drawn here: a box in mixed leaf and light colours, larger than the unit picture on all
 * sides, is the backdrop, and a glow stands in for the sun between the trunks.
 */
export const forest: Place = (brush, dice, light) => {
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: mix(light.plant, light.low, 0.5),
    to: mix(light.plant, NIGHT, 0.25),
    along: [0, 0.1, 0, 1],
  });
  brush.glow(dice.between(0.1, 0.9), dice.between(0.1, 0.5), 0.55, light.sun, 0.8);
  // Depth runs from far to near. Trunks thicken from 0.04 to 0.075 to 0.11 while their share of
  // the pale low light falls from 0.6 to 0.3 to 0, so the last layer is the darkest and lies on
  // top.
  for (let depth = 0; depth < 3; depth++) {
    const colour = mix(mix(light.rock, NIGHT, 0.35), light.low, 0.6 - depth * 0.3);
    for (let trunk = 0; trunk < 3; trunk++) {
      const [x, lean, thick] = [dice.between(-0.1, 1.1), dice.between(-0.1, 0.1), 0.04 + 0.035 * depth];
      // A trunk starts at 0.9, 1.6 times as thick as at its top, and leaves the picture at -0.2.
      // The ground ridge painted later hides its foot, so that ridge has to stay after this loop.
      brush.fill(limb([x, 0.9, x + lean * 0.5, 0.4, x + lean, -0.2], thick * 1.6, thick), { colour });
    }
    for (let crown = 0; crown < 3; crown++) {
      const leaves = mix(light.plant, light.low, 0.55 - depth * 0.27);
      brush.fill(
        ellipse(
          dice.between(-0.1, 1.1),
          dice.between(0, 0.2),
          dice.between(0.14, 0.3),
          dice.between(0.07, 0.14),
        ),
        { colour: leaves, to: mix(leaves, NIGHT, 0.3) },
      );
    }
  }
  if (dice.chance(0.7)) beams(brush, dice, dice.between(0, 1), -0.2, light.sun, 0.16, 14);
  brush.fill(ridge(dice, 0.64, 0.05, false), { colour: light.ground, to: mix(light.ground, NIGHT, 0.55) });
  row(dice, 4, 0.66, 0.14, (place) => tree(at(brush, place), dice, 'mushroom', light.bloom, light.rock));
  tufts(brush, dice, 0.68, light.ground, light.bloom);
  return () => {
    corner(brush, dice, light.plant);
    motes(brush, dice, light.sun, 0.005, 18);
  };
};

export const mountains: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2);
  // Rolled once for the whole scene, because the caps on the peaks, the colour of the ground and
  // the colour and number of the motes must agree.
  const snow = dice.chance(0.5);
  for (const [distance, count] of [
    [0.55, 3],
    [0.2, 3],
  ] as const) {
    for (let peak = 0; peak < count; peak++) {
      // The distance shifts the summit as well as the haze: the far range is raised by 0.0225 and
      // the near one lowered by 0.03, so far peaks tend to show above near ones.
      const [x, top, wide] = [
        dice.between(-0.05, 1.05),
        dice.between(0.22, 0.46) + (0.4 - distance) * 0.15,
        dice.between(0.24, 0.42),
      ];
      const rock = hazed(light, light.rock, distance);
      const [tip, foot] = [x + dice.between(-0.06, 0.06), 0.74];
      brush.fill(angular([x - wide, foot, tip, top, x + wide, foot]), {
        colour: mix(rock, WHITE, 0.12),
        to: rock,
      });
      // The shaded flank is laid over the right side of the peak from the same tip and foot. Its
      // inner edge bends at 0.14 below the tip, which reads as a crooked crest.
      brush.fill(angular([tip, top, x + wide, foot, tip + 0.02, foot, tip + 0.04, top + 0.14]), {
        colour: mix(rock, NIGHT, 0.3),
        alpha: 0.7,
      });
      // The cap is scaled by the peak's width but by 1 in height, so its lowest point hangs 0.12
      // below the tip however tall the mountain is.
      if (snow)
        brush.fill(fitted(angular('0,0 .25,.1 .08,.075 -.05,.12 -.24,.095'), tip, top, wide, 1), {
          colour: mix(WHITE, light.low, 0.2),
        });
    }
  }
  row(dice, 6, 0.62, 0.16, (place, distance) =>
    tree(at(brush, place), dice, 'pine', hazed(light, light.plant, distance * 0.4), light.rock),
  );
  const ground = snow ? mix(WHITE, light.low, 0.35) : light.ground;
  brush.fill(ridge(dice, 0.66, 0.05, false), { colour: ground, to: mix(ground, NIGHT, 0.35) });
  row(dice, 3, 0.69, 0.09, (place) => boulder(at(brush, place), dice, light.rock));
  return () => motes(brush, dice, snow ? WHITE : light.bloom, 0.006, snow ? 40 : 10);
};

export const canyon: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  const stone = mix(tone(0.62, 0.13, dice.between(30, 70)), light.high, light.dark ? 0.4 : 0.05);
  for (let rock = 0; rock < 5; rock++) {
    // Rocks run from far to near, with haze of 0.6, 0.47, 0.34, 0.21 and 0.08. All of them stand
    // on 0.75, and the ridge at 0.66 is painted over their feet afterwards.
    const distance = 0.6 - rock * 0.13;
    const [x, top, wide] = [dice.between(-0.05, 1.05), dice.between(0.2, 0.5), dice.between(0.09, 0.2)];
    const colour = hazed(light, stone, distance);
    const mesa = angular('-1.25,1 -1,.07 -.6,0 .8,.03 1,.13 1.3,1');
    brush.fill(fitted(mesa, x, top, wide, 0.75 - top), {
      colour: mix(colour, WHITE, 0.15),
      to: mix(colour, NIGHT, 0.1),
    });
    // Three darker strata at a quarter, half and three quarters of the height. Half their length
    // grows from 1.055 to 1.165 times wide to follow the spreading flanks, and the full length is
    // twice that, so they stay centred on x.
    for (const share of [0.25, 0.5, 0.75]) {
      const y = top + (0.75 - top) * share;
      brush.fill(box(x - wide * (1 + share * 0.22), y, wide * (2 + share * 0.44), 0.016), {
        colour: mix(colour, NIGHT, 0.3),
        alpha: 0.6,
      });
    }
  }
  brush.fill(ridge(dice, 0.66, 0.06, false), { colour: mix(stone, WHITE, 0.3), to: mix(stone, NIGHT, 0.3) });
  row(dice, 4, 0.69, 0.09, (place) => boulder(at(brush, place), dice, stone));
  return () => motes(brush, dice, mix(stone, WHITE, 0.5), 0.006, 22);
};

export const ruins: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2);
  brush.fill(ridge(dice, 0.54, 0.1, false), { colour: hazed(light, light.plant, 0.5) });
  const stone = mix(light.rock, WHITE, 0.25);
  // The pillars stand behind the ground ridge that follows, and the far ones fade by up to half
  // their distance value.
  row(dice, 7, 0.64, 0.4, (place, distance) =>
    pillar(at(brush, place), dice, hazed(light, stone, distance * 0.5)),
  );
  brush.fill(ridge(dice, 0.66, 0.03, false), {
    colour: mix(stone, light.ground, 0.5),
    to: mix(light.ground, NIGHT, 0.5),
  });
  row(dice, 4, 0.69, 0.07, (place) => boulder(at(brush, place), dice, stone));
  tufts(brush, dice, 0.68, light.ground, light.bloom);
  return () => {
    corner(brush, dice, light.plant);
    motes(brush, dice, light.sun, 0.005, 16);
  };
};

export const snowfield: Place = (brush, dice, light) => {
  brush.fill(box(-0.5, -0.4, 2, 2.2), { colour: light.high, to: light.low, along: [0, 0, 0, 0.7] });
  // A dark light brings stars and coloured veils, a bright one plain clouds. The two branches roll
  // the dice a different number of times, so what follows differs between them as well.
  if (light.dark) {
    stars(brush, dice, 60, 0.6);
    for (let veil = 0; veil < 4; veil++) {
      const [x, y, tall] = [dice.between(-0.3, 0.5), dice.between(0.12, 0.34), dice.between(0.1, 0.22)];
      const ribbon = round('0,0 .3,.7 .6,-.7 .9,0 .9,.4 .6,.3 .3,1.3 0,1');
      // The random side turns the height negative, which flips the ribbon upside down. The hue
      // moves on by 30 for each veil, from 150 to 240.
      brush.fill(fitted(ribbon, x, y, 1, tall * dice.side()), {
        colour: tone(0.86, 0.15, 150 + veil * 30),
        to: light.high,
        alpha: 0.5,
      });
    }
  } else clouds(brush, dice, light, 3);
  const snow = mix(WHITE, light.high, light.dark ? 0.4 : 0.12);
  brush.fill(ridge(dice, 0.5, 0.12, true), {
    colour: mix(snow, light.low, 0.5),
    to: mix(snow, light.high, 0.4),
  });
  row(dice, 9, 0.6, 0.24, (place, distance) =>
    tree(
      at(brush, place),
      dice,
      'pine',
      hazed(light, mix(light.plant, snow, 0.3), distance * 0.5),
      light.rock,
    ),
  );
  brush.fill(ridge(dice, 0.65, 0.05, false), { colour: snow, to: mix(snow, light.high, 0.5) });
  return () => motes(brush, dice, WHITE, 0.007, 60);
};

export const heights: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  if (dice.chance(0.35)) {
    const [x, y] = [dice.between(0.1, 0.9), 0.75];
    for (let band = 0; band < 6; band++) {
      // Each band is drawn 0.035 further in than the last, the same as the line's thickness, so
      // neighbours meet. The small random part is rolled per band and makes them overlap or part
      // by up to 0.01.
      const reach = dice.between(0.01, 0.02) + 0.66 - band * 0.035;
      brush.line(
        [x - reach, y, x - reach, y - reach * 1.25, x + reach, y - reach * 1.25, x + reach, y],
        0.035,
        tone(0.8, 0.13, 30 + band * 55),
        0.45,
      );
    }
  }
  for (let isle = 0; isle < 3; isle++) {
    const place = { x: dice.between(0, 1), y: dice.between(0.25, 0.62), size: dice.between(0.2, 0.5) };
    // The tree below is placed with this brush and not with the picture's own, so its position and
    // size are measured in the island's space: 0.5 is half the island's scale, and the tree moves
    // with the land.
    const land = at(brush, place);
    island(land, dice, light.plant, light.rock);
    tree(
      at(land, { x: dice.between(-0.2, 0.2), y: -0.1, size: 0.5 }),
      dice,
      'broad',
      light.bloom,
      light.rock,
    );
  }
  // Seven banks sink from 0.56 to 0.77 while the share of low light drops from 0.65 to 0.11. The
  // last is nearly the colour of the box below, which starts at 0.8, so the clouds run into it
  // without a hard edge.
  for (let bank = 0; bank < 7; bank++) {
    const place = { x: dice.between(-0.1, 1.1), y: 0.56 + bank * 0.035, size: dice.between(0.5, 0.9) };
    cloud(at(brush, place), dice, mix(WHITE, light.low, 0.65 - bank * 0.09), 1);
  }
  brush.fill(box(-0.5, 0.8, 2, 1), { colour: mix(WHITE, light.low, 0.1), to: light.high });
  return () => motes(brush, dice, WHITE, 0.006, 14);
};
