/**
 * Places in which a drawing can be set. Each paints what lies behind its subject and returns what is to be
 * painted in front of it. They reach beyond the card's sides, so that a scene can be tilted.
 */
import { angular, at, box, ellipse, fitted, limb, round, type Brush } from '../brush';
import { mix, tone, WHITE, type Colour } from '../colour';
import type { Dice } from '../dice';
import { hazed, type Light } from './light';
import {
  beams,
  boulder,
  cloud,
  coral,
  crystal,
  island,
  kelp,
  moon,
  motes,
  pillar,
  planet,
  ridge,
  stars,
  sun,
  tower,
  tree,
  tufts,
  type Tree,
} from './things';

export type Place = (brush: Brush, dice: Dice, light: Light) => () => void;

const NIGHT: Colour = [22, 18, 50];

function sky(brush: Brush, dice: Dice, light: Light): void {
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

function clouds(brush: Brush, dice: Dice, light: Light, count: number): void {
  for (let at_ = 0; at_ < count; at_++) {
    const place = { x: dice.between(-0.1, 1.1), y: dice.between(0.14, 0.55), size: dice.between(0.25, 0.7) };
    const colour = light.dark
      ? mix(light.high, light.low, dice.between(0.5, 1.2))
      : mix(WHITE, light.low, dice.between(0, 0.5));
    cloud(at(brush, place), dice, colour, 0.9);
  }
}

/** Things side by side on the ground, the nearer the larger. */
function row(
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
function corner(brush: Brush, dice: Dice, colour: Colour): void {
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

const meadow: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2 + dice.below(3));
  brush.fill(ridge(dice, 0.5, 0.1, false), { colour: hazed(light, light.plant, 0.6) });
  brush.fill(ridge(dice, 0.56, 0.08, false), { colour: hazed(light, light.ground, 0.35) });
  const kind = dice.pick<Tree>(['broad', 'pine', 'blossom']);
  const leaf = kind === 'blossom' ? light.bloom : light.plant;
  row(dice, 5, 0.57, 0.24, (place, distance) =>
    tree(at(brush, place), dice, kind, hazed(light, leaf, distance * 0.45), mix(light.rock, NIGHT, 0.4)),
  );
  const ground = ridge(dice, 0.66, 0.04, false);
  brush.fill(ground, { colour: mix(light.ground, WHITE, 0.16), to: mix(light.ground, NIGHT, 0.4) });
  tufts(brush, dice, 0.68, light.ground, light.bloom);
  return () => {
    corner(brush, dice, light.plant);
    motes(brush, dice, light.dark ? tone(0.92, 0.14, 100) : light.bloom, 0.006, 14);
  };
};

const forest: Place = (brush, dice, light) => {
  brush.fill(box(-0.5, -0.4, 2, 2.2), {
    colour: mix(light.plant, light.low, 0.5),
    to: mix(light.plant, NIGHT, 0.25),
    along: [0, 0.1, 0, 1],
  });
  brush.glow(dice.between(0.1, 0.9), dice.between(0.1, 0.5), 0.55, light.sun, 0.8);
  for (let depth = 0; depth < 3; depth++) {
    const colour = mix(mix(light.rock, NIGHT, 0.35), light.low, 0.6 - depth * 0.3);
    for (let trunk = 0; trunk < 3; trunk++) {
      const [x, lean, thick] = [dice.between(-0.1, 1.1), dice.between(-0.1, 0.1), 0.04 + 0.035 * depth];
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

const mountains: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2);
  const snow = dice.chance(0.5);
  for (const [distance, count] of [
    [0.55, 3],
    [0.2, 3],
  ] as const) {
    for (let peak = 0; peak < count; peak++) {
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
      brush.fill(angular([tip, top, x + wide, foot, tip + 0.02, foot, tip + 0.04, top + 0.14]), {
        colour: mix(rock, NIGHT, 0.3),
        alpha: 0.7,
      });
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

const shore: Place = (brush, dice, light) => {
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
  for (let wave = 0; wave < 9; wave++) {
    const [x, y] = [dice.between(-0.1, 1), line + 0.02 + wave * 0.025];
    brush.fill(ellipse(x, y, 0.05 + wave * 0.016, 0.004 + wave * 0.0008), {
      colour: mix(WHITE, light.sun, 0.5),
      alpha: 0.55,
    });
  }
  const side = dice.side();
  const sand = mix(tone(0.86, 0.06, 80), light.high, light.dark ? 0.5 : 0.08);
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

const deep: Place = (brush, dice, light) => {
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

const canyon: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  const stone = mix(tone(0.62, 0.13, dice.between(30, 70)), light.high, light.dark ? 0.4 : 0.05);
  for (let rock = 0; rock < 5; rock++) {
    const distance = 0.6 - rock * 0.13;
    const [x, top, wide] = [dice.between(-0.05, 1.05), dice.between(0.2, 0.5), dice.between(0.09, 0.2)];
    const colour = hazed(light, stone, distance);
    const mesa = angular('-1.25,1 -1,.07 -.6,0 .8,.03 1,.13 1.3,1');
    brush.fill(fitted(mesa, x, top, wide, 0.75 - top), {
      colour: mix(colour, WHITE, 0.15),
      to: mix(colour, NIGHT, 0.1),
    });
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

const volcano: Place = (brush, dice, light) => {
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
    brush.fill(ellipse(x + dice.between(-0.1, 0.1) * puff, top - 0.03 - puff * 0.05, size * 1.3, size), {
      colour: mix(smoke, heat, 0.3 - puff * 0.05),
      alpha: 0.85,
    });
  }
  brush.glow(x, top, 0.4, tone(0.86, 0.16, 75), 0.9);
  const rock = tone(0.3, 0.05, hue);
  brush.fill(angular([x - wide, 0.8, x - 0.07, top, x + 0.07, top, x + wide, 0.8]), {
    colour: mix(rock, heat, 0.4),
    to: rock,
  });
  const lava = tone(0.8, 0.18, 60);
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

const city: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  const lamp = tone(0.92, 0.12, dice.pick([90, 90, 190, 340]));
  for (const distance of [0.6, 0.3, 0]) {
    const wall = hazed(light, mix(light.rock, NIGHT, light.dark ? 0.5 : 0.1), distance);
    for (let house = 0; house < 5; house++) {
      const place = { x: dice.between(-0.05, 1.05), y: 0.7, size: dice.between(0.18, 0.5) - distance * 0.05 };
      tower(at(brush, place), dice, mix(wall, light.bloom, dice.between(0, 0.25)), lamp);
    }
  }
  const road = mix(light.rock, NIGHT, 0.4);
  brush.fill(ridge(dice, 0.67, 0.01, false), { colour: mix(road, lamp, 0.25), to: road });
  return () => {
    for (let lantern = 0; lantern < 4; lantern++) {
      brush.glow(dice.between(0, 1), dice.between(0.12, 0.6), dice.between(0.05, 0.12), lamp, 0.6);
    }
  };
};

const cave: Place = (brush, dice, light) => {
  const hue = dice.between(0, 360);
  const [rock, shine] = [tone(0.3, 0.06, hue), tone(0.76, 0.13, hue + dice.between(20, 80))];
  brush.fill(box(-0.5, -0.4, 2, 2.2), { colour: rock, to: mix(rock, NIGHT, 0.5) });
  const [x, y] = [dice.between(0.2, 0.8), dice.between(0.3, 0.5)];
  brush.fill(ellipse(x, y, dice.between(0.25, 0.42), dice.between(0.2, 0.32), dice.between(0, 3)), {
    colour: light.low,
    to: shine,
  });
  brush.glow(x, y, 0.6, shine, 0.7);
  for (let spike = 0; spike < 6; spike++) {
    const [from, long, wide] = [dice.between(-0.1, 1.1), dice.between(0.12, 0.42), dice.between(0.04, 0.11)];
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

const space: Place = (brush, dice, light) => {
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
  stars(brush, dice, 130, 1.3);
  planet(
    brush,
    dice.between(0.05, 0.95),
    dice.between(0.18, 0.4),
    dice.between(0.07, 0.17),
    light.bloom,
    cloudy,
  );
  planet(brush, dice.between(0, 1), dice.between(0.2, 0.7), dice.between(0.03, 0.06), cloudy, light.bloom);
  for (let isle = 0; isle < 3; isle++) {
    const place = { x: dice.between(0, 1), y: dice.between(0.45, 0.72), size: dice.between(0.14, 0.34) };
    island(at(brush, place), dice, light.plant, light.rock);
  }
  return () => motes(brush, dice, mix(cloudy, WHITE, 0.6), 0.005, 26);
};

const ruins: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  clouds(brush, dice, light, 2);
  brush.fill(ridge(dice, 0.54, 0.1, false), { colour: hazed(light, light.plant, 0.5) });
  const stone = mix(light.rock, WHITE, 0.25);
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

const heights: Place = (brush, dice, light) => {
  sky(brush, dice, light);
  if (dice.chance(0.35)) {
    const [x, y] = [dice.between(0.1, 0.9), 0.75];
    for (let band = 0; band < 6; band++) {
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
  for (let bank = 0; bank < 7; bank++) {
    const place = { x: dice.between(-0.1, 1.1), y: 0.56 + bank * 0.035, size: dice.between(0.5, 0.9) };
    cloud(at(brush, place), dice, mix(WHITE, light.low, 0.65 - bank * 0.09), 1);
  }
  brush.fill(box(-0.5, 0.8, 2, 1), { colour: mix(WHITE, light.low, 0.1), to: light.high });
  return () => motes(brush, dice, WHITE, 0.006, 14);
};

const burst: Place = (brush, dice, light) => {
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
  beams(brush, dice, x, y, mix(outer, light.bloom, 0.5), 0.8, 5 + dice.below(5));
  beams(brush, dice, x, y, inner, 0.45, 11);
  brush.glow(x, y, dice.between(0.35, 0.6), inner, 1);
  for (let ring = 0; ring < 9; ring++) {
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

const snowfield: Place = (brush, dice, light) => {
  brush.fill(box(-0.5, -0.4, 2, 2.2), { colour: light.high, to: light.low, along: [0, 0, 0, 0.7] });
  if (light.dark) {
    stars(brush, dice, 60, 0.6);
    for (let veil = 0; veil < 4; veil++) {
      const [x, y, tall] = [dice.between(-0.3, 0.5), dice.between(0.12, 0.34), dice.between(0.1, 0.22)];
      const ribbon = round('0,0 .3,.7 .6,-.7 .9,0 .9,.4 .6,.3 .3,1.3 0,1');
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

const storm: Place = (brush, dice, light) => {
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
    for (let width = 0.02; y < 0.7; width *= 0.8) {
      left.push(x - width, y);
      right.unshift(x + width, y + width);
      x += dice.between(0.04, 0.13) * (left.length % 4 ? -1 : 1);
      y += dice.between(0.06, 0.12);
    }
    brush.fill(angular([...left, x, y, ...right]), { colour: mix(flash, WHITE, 0.4) });
  }
  const hill = mix(light.ground, NIGHT, 0.4);
  brush.fill(ridge(dice, 0.58, 0.1, true), { colour: mix(hill, gloom, 0.4) });
  brush.fill(ridge(dice, 0.66, 0.05, false), { colour: mix(hill, flash, 0.25), to: mix(hill, NIGHT, 0.4) });
  return () => {
    if (!brush.fine) return;
    const rain = dice.apart();
    for (let drop = 0; drop < 50; drop++) {
      const [x, y] = [rain.between(-0.1, 1.1), rain.between(0, 1.2)];
      brush.line([x, y, x - 0.012, y + 0.05], 0.003, WHITE, 0.35);
    }
  };
};

export const PLACES = {
  meadow,
  forest,
  mountains,
  shore,
  deep,
  canyon,
  volcano,
  city,
  cave,
  space,
  ruins,
  heights,
  burst,
  snowfield,
  storm,
};
