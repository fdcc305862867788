/** Places of fire, light and night. */
import { angular, at, box, ellipse, limb } from '../brush';
import { mix, tone, WHITE } from '../colour';
import { NIGHT, row, sky, type Place } from './composing';
import { hazed } from './light';
import { beams, boulder, cloud, crystal, island, motes, planet, ridge, stars, tower } from './things';

/**
 * Smoke, glow, cone, lava and foreground are painted in that order, all placed from one x, top and
 * wide. Those three must be rolled before the smoke, which goes down first yet has to rise from
 * the crater.
 */
export const volcano: Place = (brush, dice, light) => {
  const hue = dice.between(10, 50);
  const [smoke, heat] = [
    tone(dice.between(0.24, 0.42), 0.08, hue + 320),
    tone(dice.between(0.64, 0.78), 0.17, hue + 15),
  ];
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: smoke,
    to: heat,
    along: [0, 0.05, dice.between(-0.3, 0.3), 0.7],
  });
  const [x, top, wide] = [dice.between(0.12, 0.88), dice.between(0.22, 0.42), dice.between(0.3, 0.5)];
  for (let puff = 0; puff < 5; puff++) {
    const size = 0.07 + puff * 0.025;
    // The sideways drift is multiplied by the puff's number, so the first sits straight above the
    // crater and the fifth may stray by 0.4. Meanwhile they climb from 0.03 to 0.23 above it,
    // grow, and lose the colour of the heat.
    brush.fill(ellipse(x + dice.between(-0.1, 0.1) * puff, top - 0.03 - puff * 0.05, size * 1.3, size), {
      colour: mix(smoke, heat, 0.3 - puff * 0.05),
      alpha: 0.85,
    });
  }
  brush.glow(x, top, 0.4, tone(0.86, 0.16, 75), 0.9);
  const rock = tone(0.3, 0.05, hue);
  // The crater is 0.14 wide. The cone hides the lower part of the smoke and of the glow, which is
  // why both come before it.
  brush.fill(angular([x - wide, 0.8, x - 0.07, top, x + 0.07, top, x + wide, 0.8]), {
    colour: mix(rock, heat, 0.4),
    to: rock,
  });
  const lava = tone(0.8, 0.18, 60);
  // Streams begin within 0.04 of the middle, inside the crater's rim, and end at half the cone's
  // width at 0.72, where the flank is wider still, so they finish on the rock. The factor 0.3
  // sends the middle one slightly to the right.
  for (const side of [-1, 0.3, 1]) {
    const bend = dice.between(-0.05, 0.05);
    brush.fill(
      limb(
        [x + side * 0.04, top, x + side * 0.1 + bend, top + 0.14, x + side * wide * 0.5, 0.72],
        0.03,
        0.045,
      ),
      { colour: lava, to: tone(0.64, 0.2, 38) },
    );
  }
  brush.fill(ridge(dice, 0.66, 0.07, true), { colour: mix(rock, heat, 0.25), to: mix(rock, NIGHT, 0.5) });
  row(dice, 4, 0.7, 0.1, (place) => boulder(at(brush, place), dice, mix(rock, light.rock, 0.4)));
  return () => motes(brush, dice, tone(0.86, 0.17, 70), 0.006, 36);
};

export const city: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  // The hue 90 is listed twice to make it twice as likely as either of the others.
  const lamp = tone(0.92, 0.12, dice.pick([90, 90, 190, 340]));
  // Houses go down row by row from far to near, and nearer ones cover those behind. All stand on
  // 0.7, where the road painted afterwards overlaps their feet.
  for (const distance of [0.6, 0.3, 0]) {
    const wall = hazed(light, mix(light.rock, NIGHT, light.dark ? 0.5 : 0.1), distance);
    for (let house = 0; house < 5; house++) {
      const place = { x: dice.between(-0.05, 1.05), y: 0.7, size: dice.between(0.18, 0.5) - distance * 0.05 };
      tower(at(brush, place), dice, mix(wall, light.bloom, dice.between(0, 0.25)), lamp);
    }
  }
  const road = mix(light.rock, NIGHT, 0.4);
  brush.fill(ridge(dice, 0.67, 0.01, false), { colour: mix(road, lamp, 0.25), to: road });
  // The lanterns are rolled from the same dice when this function is called, not when the scene
  // is, so rolls the caller makes in between change where they hang.
  return () => {
    for (let lantern = 0; lantern < 4; lantern++) {
      brush.glow(dice.between(0, 1), dice.between(0.12, 0.6), dice.between(0.05, 0.12), lamp, 0.6);
    }
  };
};

export const cave: Place = (brush, dice, light) => {
  const hue = dice.between(0, 360);
  const [rock, shine] = [tone(0.3, 0.06, hue), tone(0.76, 0.13, hue + dice.between(20, 80))];
  brush.fill(box(-0.5, -0.4, 2, 2.2), { colour: rock, to: mix(rock, NIGHT, 0.5) });
  const [x, y] = [dice.between(0.2, 0.8), dice.between(0.3, 0.5)];
  // The opening is tilted by up to 3 radians, nearly half a turn, which covers almost all the
  // directions an ellipse can have. The glow then uses the same centre, so the light seems to come
  // through it.
  brush.fill(ellipse(x, y, dice.between(0.25, 0.42), dice.between(0.2, 0.32), dice.between(0, 3)), {
    colour: light.low,
    to: shine,
  });
  brush.glow(x, y, 0.6, shine, 0.7);
  for (let spike = 0; spike < 6; spike++) {
    const [from, long, wide] = [dice.between(-0.1, 1.1), dice.between(0.12, 0.42), dice.between(0.04, 0.11)];
    // The base lies at -0.1, above the picture's top edge, so the spikes seem to hang from a
    // ceiling out of view. Their tips reach between 0.22 and 0.52.
    brush.fill(
      angular([from - wide, -0.1, from + wide, -0.1, from + dice.between(-0.03, 0.03), 0.1 + long]),
      {
        colour: mix(rock, NIGHT, 0.4),
        to: mix(rock, shine, 0.35),
      },
    );
  }
  brush.fill(ridge(dice, 0.66, 0.07, true), { colour: mix(rock, shine, 0.35), to: mix(rock, NIGHT, 0.5) });
  for (let gem = 0; gem < 8; gem++) {
    const place = {
      x: dice.between(0, 1),
      y: dice.between(0.66, 0.74),
      size: dice.between(0.08, 0.3),
      turn: dice.between(-0.5, 0.5),
    };
    crystal(at(brush, place), mix(shine, light.bloom, dice.roll()));
  }
  return () => motes(brush, dice, shine, 0.005, 24);
};

export const space: Place = (brush, dice, light) => {
  const hue = dice.between(230, 360);
  const [deepSky, cloudy] = [
    tone(dice.between(0.16, 0.3), 0.09, hue),
    tone(dice.between(0.45, 0.66), 0.15, hue + dice.between(30, 110)),
  ];
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: deepSky,
    to: mix(deepSky, cloudy, 0.4),
    along: [0, 0, dice.between(-1, 1), 1],
  });
  for (let veil = 0; veil < 8; veil++) {
    brush.glow(
      dice.between(-0.1, 1.1),
      dice.between(0, 0.9),
      dice.between(0.15, 0.42),
      mix(cloudy, light.bloom, dice.roll()),
      dice.between(0.3, 0.7),
    );
  }
  // Stars come after the glowing veils so that they shine through them, and before the planets,
  // which have to cover the stars behind them.
  stars(brush, dice, 130, 1.3);
  planet(
    brush,
    dice.between(0.05, 0.95),
    dice.between(0.18, 0.4),
    dice.between(0.07, 0.17),
    light.bloom,
    cloudy,
  );
  // The small planet swaps the two colours of the large one, so they differ yet belong together.
  planet(brush, dice.between(0, 1), dice.between(0.2, 0.7), dice.between(0.03, 0.06), cloudy, light.bloom);
  for (let isle = 0; isle < 3; isle++) {
    const place = { x: dice.between(0, 1), y: dice.between(0.45, 0.72), size: dice.between(0.14, 0.34) };
    island(at(brush, place), dice, light.plant, light.rock);
  }
  return () => motes(brush, dice, mix(cloudy, WHITE, 0.6), 0.005, 26);
};

export const storm: Place = (brush, dice, light) => {
  const hue = dice.between(220, 310);
  const [gloom, flash] = [
    tone(dice.between(0.28, 0.46), 0.06, hue),
    tone(0.94, 0.1, dice.pick([95, 95, 200, 320])),
  ];
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: mix(gloom, NIGHT, 0.3),
    to: mix(gloom, flash, 0.35),
    along: [0, 0, 0, 0.7],
  });
  for (let bank = 0; bank < 6; bank++) {
    const place = {
      x: dice.between(-0.05, 1.05),
      y: dice.between(0.14, 0.32),
      size: dice.between(0.45, 0.8),
    };
    cloud(at(brush, place), dice, mix(gloom, WHITE, dice.between(0.05, 0.35)), 0.95);
  }
  for (let bolt = 0; bolt < 1 + dice.below(3); bolt++) {
    let [x, y] = [dice.between(0.05, 0.95), 0.2];
    brush.glow(x, 0.45, 0.34, flash, 0.6);
    const left: number[] = [];
    const right: number[] = [];
    // One pass builds both edges of the bolt and leaves x and y at its point. The width shrinks by
    // a fifth at each step; three steps go left for one to the right. From 0.2 in steps of 0.06 to
    // 0.12 it takes five to nine steps to pass 0.7, and the hills painted later cover the end.
    for (let width = 0.02; y < 0.7; width *= 0.8) {
      left.push(x - width, y);
      right.unshift(x + width, y + width);
      x += dice.between(0.04, 0.13) * (left.length % 4 ? -1 : 1);
      y += dice.between(0.06, 0.12);
    }
    // The left edge was collected downwards and the right one upwards, so with the point between
    // them the corners run once round the bolt. Pushing to both lists would make the outline cross
    // itself.
    brush.fill(angular([...left, x, y, ...right]), { colour: mix(flash, WHITE, 0.4) });
  }
  const hill = mix(light.ground, NIGHT, 0.4);
  brush.fill(ridge(dice, 0.58, 0.1, true), { colour: mix(hill, gloom, 0.4) });
  brush.fill(ridge(dice, 0.66, 0.05, false), { colour: mix(hill, flash, 0.25), to: mix(hill, NIGHT, 0.4) });
  return () => {
    // Rain is skipped on a brush that is not fine; its drops come from dice.apart(), not from dice
    // itself.
    if (!brush.fine) return;
    const rain = dice.apart();
    for (let drop = 0; drop < 50; drop++) {
      const [x, y] = [rain.between(-0.1, 1.1), rain.between(0, 1.2)];
      brush.line([x, y, x - 0.012, y + 0.05], 0.003, WHITE, 0.35);
    }
  };
};

export const burst: Place = (brush, dice, light) => {
  const hue = dice.between(0, 360);
  const [inner, outer] = [
    tone(dice.between(0.8, 0.94), 0.1, hue),
    tone(dice.between(0.32, 0.62), 0.16, hue + dice.between(-60, 60)),
  ];
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: outer,
    to: mix(outer, NIGHT, 0.45),
    along: [0, 0, dice.between(-1, 1), 1],
  });
  const [x, y] = [dice.between(0.15, 0.85), dice.between(0.22, 0.64)];
  // Two sets of beams share one centre: a few strong ones in the outer colours first, then eleven
  // fainter ones in the pale inner colour. The glow comes last and covers the point where they
  // meet.
  beams(brush, dice, x, y, mix(outer, light.bloom, 0.5), 0.8, 5 + dice.below(5));
  beams(brush, dice, x, y, inner, 0.45, 11);
  brush.glow(x, y, dice.between(0.35, 0.6), inner, 1);
  for (let ring = 0; ring < 9; ring++) {
    // The angle is in radians, and 6.3 is just over a full turn. It serves both for the crystal's
    // place around the centre and for its turn, so its tilt changes with the direction in which it
    // lies.
    const [angle, far] = [dice.between(0, 6.3), dice.between(0.25, 0.6)];
    const place = {
      x: x + Math.cos(angle) * far,
      y: y + Math.sin(angle) * far,
      size: dice.between(0.05, 0.16),
      turn: angle,
    };
    crystal(at(brush, place), mix(outer, light.bloom, dice.roll()));
  }
  return () => motes(brush, dice, inner, 0.008, 30);
};
