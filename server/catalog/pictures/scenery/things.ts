/** Draws the things in scenes: each around its foot at 0, 0, about one unit high, unless said otherwise. */
import { angular, at, box, dots, ellipse, fitted, limb, round, type Brush, type Outline } from '../brush';
import { mix, WHITE, type Colour } from '../colour';
import type { Dice } from '../../dice';

const NIGHT: Colour = [24, 20, 54];
/**
 * The share is how much of the second colour goes in: 0 leaves the colour alone and 1 replaces it.
 * Shadows lean towards a dark blue instead of black.
 */
const darker = (colour: Colour, share = 0.3) => mix(colour, NIGHT, share);
const lighter = (colour: Colour, share = 0.3) => mix(colour, WHITE, share);

/** Land from side to side and down to the card's end, its crest running up and down by `height`. */
export function ridge(dice: Dice, y: number, height: number, jagged: boolean): Outline {
  const slope = dice.between(-0.16, 0.16);
  const steps = jagged ? 9 : 6;
  const crest: number[] = [];
  // The crest runs from x = -0.35 to 1.35, past both sides of the card, so that a tilted scene
  // shows no bare edge.
  for (let step = 0; step <= steps; step++) {
    const x = -0.35 + (1.7 * step) / steps;
    // In jagged land odd steps become peaks and even ones stay near the base line. As y grows
    // downwards, the lift is subtracted: with y 0.5, height 0.2, no slope and a lift of 1, the
    // point lies at 0.3.
    const lift = jagged && step % 2 ? dice.between(0.6, 1.2) : dice.between(-0.4, 0.4);
    crest.push(x + dice.between(-0.04, 0.04), y + slope * (x - 0.5) - height * lift);
  }
  return { points: [-0.4, 1.8, -0.4, 1.8, ...crest, 1.4, 1.8, 1.4, 1.8], round: !jagged };
}

/** Draws a cloud around 0, 0, one unit wide. */
export function cloud(brush: Brush, dice: Dice, colour: Colour, alpha: number): void {
  // Three to five puffs. At least two are needed, since their spacing divides by puffs - 1.
  const puffs = 3 + dice.below(3);
  const shade = mix(colour, [120, 130, 190], 0.25);
  // The shade goes first and 0.05 lower, so that the coloured pass covers all but its underside.
  for (const [lift, tint] of [
    [0.05, shade],
    [0, colour],
  ] as const) {
    // Taken anew for each pass, with no roll of `dice` between the two, and the sizes of the puffs
    // come from here instead of the shared dice.
    const puff = dice.apart();
    for (let at = 0; at < puffs; at++) {
      const x = -0.34 + (0.68 * at) / (puffs - 1);
      // Puffs shrink towards the ends: the factor is 1.25 in the middle and about 0.77 at x =
      // ±0.34.
      const size = puff.between(0.12, 0.2) * (1.25 - Math.abs(x) * 1.4);
      brush.fill(ellipse(x, lift - size * 0.5, size * 1.25, size), { colour: tint, alpha });
    }
    brush.fill(ellipse(0, lift, 0.5, 0.07), { colour: tint, alpha });
  }
}

export function sun(brush: Brush, x: number, y: number, size: number, colour: Colour): void {
  // The glow has to come before the disc, or it would wash over its edge.
  brush.glow(x, y, size * 4, colour, 0.65);
  brush.fill(ellipse(x, y, size), { colour });
}

export function moon(brush: Brush, x: number, y: number, size: number, colour: Colour): void {
  brush.glow(x, y, size * 2.6, colour, 0.45);
  brush.fill(ellipse(x, y, size), { colour });
  // Groups of three, x, y and radius, in units of the moon's own radius, hence the brush placed at
  // its centre.
  const craters = [-0.3, -0.2, 0.24, 0.3, 0.25, 0.18, 0.1, -0.5, 0.12, -0.2, 0.5, 0.14];
  dots(at(brush, { x, y, size }), craters, { colour: darker(colour), alpha: 0.25 });
}

export function planet(brush: Brush, x: number, y: number, size: number, colour: Colour, trim: Colour): void {
  // Band and ring are drawn with the same turned brush and so tilt together.
  const globe = at(brush, { x, y, size, turn: -0.4 });
  globe.fill(ellipse(0, 0, 1), { colour: lighter(colour), to: darker(colour, 0.5) });
  globe.fill(round('-.95,-.2 0,-.02 .95,-.2 .97,.08 0,.26 -.97,.08'), {
    colour: trim,
    alpha: 0.55,
  });
  // Only the near half of the ring is drawn, over the globe. Its ends reach 1.6 radii out, beyond
  // the globe's sides.
  globe.line([-1.6, 0.1, -1.2, 0.44, 0, 0.5, 1.2, 0.44, 1.6, 0.1], 0.12, lighter(trim), 0.9);
}

export function stars(brush: Brush, dice: Dice, count: number, low: number): void {
  // Leaves before touching the dice. A brush that isn't fine must get the same shared rolls as a
  // fine one, or the rest of the drawing would come out differently.
  if (!brush.fine) return;
  const sky = dice.apart();
  for (let star = 0; star < count; star++) {
    const size = sky.between(0.0015, 0.0045);
    brush.fill(ellipse(sky.between(-0.1, 1.1), sky.between(0, low), size), {
      colour: WHITE,
      alpha: sky.between(0.4, 1),
    });
  }
}

export type Tree = 'broad' | 'pine' | 'palm' | 'bare' | 'mushroom' | 'blossom';

export function tree(brush: Brush, dice: Dice, kind: Tree, leaf: Colour, wood: Colour): void {
  // Rolled for all kinds, though pine and mushroom don't use it. Thus each tree takes exactly one
  // roll, and exchanging one kind for another leaves everything drawn afterwards in place.
  const lean = dice.between(-0.08, 0.08);
  switch (kind) {
    case 'pine':
      brush.fill(box(-0.04, -0.2, 0.08, 0.22), { colour: wood });
      // From the bottom up, each tier narrower than the one below and overlapping its tip. The top
      // one starts at -0.6 and is 0.42 high, which brings the tree to about one unit.
      for (const tier of [0, 1, 2]) {
        brush.fill(fitted(angular('-1,0 0,-1 1,0'), 0, -0.12 - 0.24 * tier, 0.3 - 0.065 * tier, 0.42), {
          colour: lighter(leaf, 0.12),
          to: darker(leaf, 0.25),
        });
      }
      return;
    case 'palm':
      brush.fill(limb([0, 0.04, lean * 2, -0.4, lean * 5, -0.8], 0.09, 0.05), { colour: wood });
      // The fronds hang from the trunk's upper end at lean * 5, -0.8, so that point and the
      // trunk's last one must change together.
      for (const turn of [-1.6, -0.9, -0.2, 0.5, 1.2]) {
        const frond = at(brush, { x: lean * 5, y: -0.8, size: 1, turn });
        frond.fill(round('0,0 .06,-.2 .2,-.42! .2,-.2 .06,.02'), {
          colour: leaf,
          to: darker(leaf),
        });
      }
      return;
    case 'bare':
      brush.fill(limb([0, 0.04, lean, -0.3, lean * 3, -0.9], 0.12, 0.02), { colour: wood });
      brush.fill(limb([lean, -0.3, -0.2, -0.5, -0.24, -0.78], 0.06, 0.015), { colour: wood });
      brush.fill(limb([lean, -0.42, 0.18, -0.56, 0.3, -0.8], 0.05, 0.015), { colour: wood });
      return;
    case 'mushroom':
      brush.fill(round('-.08,.03 -.06,-.6 .06,-.6 .08,.03'), { colour: lighter(wood, 0.6) });
      brush.fill(round('-.38,-.5! -.28,-.84 0,-.96 .28,-.84 .38,-.5! 0,-.42'), {
        colour: lighter(leaf),
        to: darker(leaf),
      });
      dots(brush, [-0.16, -0.66, 0.055, 0.06, -0.78, 0.055, 0.18, -0.6, 0.05], { colour: WHITE, alpha: 0.8 });
      return;
    // Both `broad` and `blossom` come here. They share one shape and differ by the leaf colour
    // that the caller passes.
    default: {
      brush.fill(limb([0, 0.04, lean, -0.25, lean * 2, -0.55], 0.12, 0.07), { colour: wood });
      const crown = at(brush, { x: lean, y: 0, size: 1 });
      dots(crown, [-0.2, -0.5, 0.23, 0.2, -0.52, 0.21, 0, -0.72, 0.29], {
        colour: lighter(leaf, 0.18),
        to: darker(leaf, 0.3),
      });
      // The highlights that follow take no rolls, so leaving early does not disturb the dice.
      if (!brush.fine) return;
      dots(crown, [-0.26, -0.58, 0.07, 0.05, -0.84, 0.09, 0.2, -0.6, 0.06], {
        colour: lighter(leaf, 0.45),
        alpha: 0.5,
      });
    }
  }
}

export function crystal(brush: Brush, colour: Colour): void {
  brush.fill(angular('-.18,.02 -.22,-.6 0,-1 .2,-.66 .16,.02'), {
    colour: lighter(colour, 0.35),
    to: darker(colour, 0.25),
  });
  // The lit facet reuses the left edge and the tip of the outline above. If one is moved, the
  // other has to follow.
  brush.fill(angular('-.18,.02 -.22,-.6 0,-1 -.04,-.56 -.04,.02'), {
    colour: WHITE,
    alpha: 0.3,
  });
}

export function boulder(brush: Brush, dice: Dice, colour: Colour): void {
  // The two offsets serve both shapes below, which keeps the light upper face on the corners of
  // the stone.
  const [a, b] = [dice.between(-0.1, 0.1), dice.between(-0.1, 0.1)];
  brush.fill(angular([-0.6, 0.06, -0.52, -0.4 + a, -0.16, -0.76, 0.24 + b, -0.7, 0.56, -0.3, 0.62, 0.06]), {
    colour: lighter(colour, 0.16),
    to: darker(colour, 0.35),
  });
  brush.fill(angular([-0.52, -0.4 + a, -0.16, -0.76, 0.24 + b, -0.7, -0.06, -0.4]), {
    colour: WHITE,
    alpha: 0.22,
  });
}

export function tower(brush: Brush, dice: Dice, colour: Colour, lamp: Colour): void {
  // Half the tower's width: the wall reaches from -wide to wide.
  const wide = dice.between(0.12, 0.24);
  brush.fill(box(-wide, -1, wide * 2, 1.05), { colour: lighter(colour, 0.1), to: darker(colour, 0.2) });
  if (dice.chance(0.4))
    brush.fill(angular([-wide * 1.15, -0.98, 0, -1.3, wide * 1.15, -0.98]), { colour: darker(colour) });
  // Seven rows of three windows, 0.6 of them lit on average at alpha 0.85, cover about 0.18 of
  // this area, close to the 0.19 used here. This keeps the wall's overall brightness similar for
  // both kinds of brush.
  if (!brush.fine) {
    // The windows' light, spread over the wall.
    brush.fill(box(-wide * 0.6, -0.92, wide * 1.3, 0.84), { colour: lamp, alpha: 0.19 });
    return;
  }
  // Windows are rolled apart from the shared dice, because the branch above rolls nothing for
  // them.
  const windows = dice.apart();
  for (let y = -0.92; y < -0.1; y += 0.12) {
    for (const x of [-0.6, -0.1, 0.4]) {
      if (windows.chance(0.6)) brush.fill(box(x * wide, y, wide * 0.3, 0.06), { colour: lamp, alpha: 0.85 });
    }
  }
}

export function pillar(brush: Brush, dice: Dice, colour: Colour): void {
  const broken = dice.chance(0.4);
  // A broken pillar takes one roll more than a whole one. Its top slants, the right corner 0.1
  // higher than the left, and it gets no slab on top.
  const top = broken ? dice.between(-0.8, -0.5) : -1;
  brush.fill(angular([-0.1, 0.04, -0.1, top, 0.1, top - (broken ? 0.1 : 0), 0.1, 0.04]), {
    colour: lighter(colour, 0.25),
    to: darker(colour, 0.15),
  });
  if (!broken) brush.fill(box(-0.15, -1.06, 0.3, 0.1), { colour: lighter(colour, 0.35) });
  for (const x of [-0.045, 0.02]) brush.line([x, top + 0.06, x, 0], 0.018, darker(colour, 0.4), 0.5);
}

export function kelp(brush: Brush, dice: Dice, colour: Colour): void {
  const sway = dice.between(-0.2, 0.2);
  brush.fill(limb([0, 0.05, sway, -0.3, -sway, -0.65, sway * 0.6, -1], 0.1, 0.02), { colour });
  const leaf = round('0,.026 -.06,-.1 0,-.23! .06,-.1');
  // The leaves follow the stem's bend from one side to the other: with a sway of 0.2 they sit at x
  // = 0.12, 0 and -0.12. The middle one turns the opposite way.
  for (const [blade, height] of [-0.3, -0.5, -0.68].entries()) {
    const place = { x: sway * 0.6 * (1 - blade), y: height, size: 1, turn: blade === 1 ? 0.9 : -0.85 };
    at(brush, place).fill(leaf, { colour });
  }
}

export function coral(brush: Brush, dice: Dice, colour: Colour): void {
  for (const turn of [-0.7, -0.25, 0.2, 0.65]) {
    const long = dice.between(0.6, 0.95);
    const arm = at(brush, { x: 0, y: 0, size: 1, turn });
    arm.fill(limb([0, 0.05, 0.03, -long / 2, 0, -long], 0.17, 0.12), { colour, to: lighter(colour, 0.4) });
    // Rounds off the arm's tip in the colour in which its gradient ends.
    arm.fill(ellipse(0, -long, 0.085), { colour: lighter(colour, 0.4) });
  }
}

/** A piece of land in the air, around its middle, one unit wide. */
export function island(brush: Brush, dice: Dice, grass: Colour, rock: Colour): void {
  // Shifts the lowest point of the rock sideways. The rock is painted first, so that the grass
  // covers its flat upper edge.
  const tip = dice.between(-0.15, 0.15);
  brush.fill(angular([-0.48, -0.02, 0.48, -0.02, 0.3, 0.2, tip + 0.06, 0.5, tip - 0.04, 0.44, -0.28, 0.22]), {
    colour: rock,
    to: darker(rock, 0.4),
  });
  brush.fill(round('-.54,.04 -.4,-.14 0,-.2 .4,-.14 .54,.04 .2,.1 -.2,.08'), {
    colour: lighter(grass, 0.15),
    to: grass,
  });
}

/** Beams that fan out from a point. */
export function beams(
  brush: Brush,
  dice: Dice,
  x: number,
  y: number,
  colour: Colour,
  alpha: number,
  count: number,
): void {
  const first = dice.between(0, Math.PI * 2);
  for (let beam = 0; beam < count; beam++) {
    // Beams are spread evenly and then shifted by up to a quarter of their spacing. With 12 beams
    // that is 30 degrees apart, give or take 7.5, and each is 7.5 to 18 degrees wide, so
    // neighbours may overlap.
    const angle = first + ((beam + dice.between(-0.25, 0.25)) * 2 * Math.PI) / count;
    const half = (Math.PI / count) * dice.between(0.25, 0.6);
    const reach = 1.8;
    brush.fill(
      angular([
        x,
        y,
        x + Math.cos(angle - half) * reach,
        y + Math.sin(angle - half) * reach,
        x + Math.cos(angle + half) * reach,
        y + Math.sin(angle + half) * reach,
      ]),
      { colour, alpha },
    );
  }
}

/** Patches of light and shade, as under moving leaves or clouds. They make each drawing's greys its own. */
export function dapples(brush: Brush, dice: Dice, light: Colour, shade: Colour): void {
  // Seven patches of shade alternate with seven of light. Both sorts take four rolls from the
  // shared dice, whatever the brush, so the patches lie in the same places in a picture and in its
  // hash.
  for (let patch = 0; patch < 14; patch++) {
    const [x, y, size] = [dice.between(0, 1), dice.between(0.1, 0.78), dice.between(0.08, 0.19)];
    if (patch % 2) brush.glow(x, y, size, light, dice.between(0.2, 0.45));
    else brush.glow(x, y, size, shade, dice.between(0.2, 0.45));
  }
}

export function tufts(brush: Brush, dice: Dice, y: number, colour: Colour, bloom: Colour): void {
  if (!brush.fine) return;
  const meadow = dice.apart();
  for (let tuft = 0; tuft < 16; tuft++) {
    // Squaring the roll crowds the tufts near y and thins them out below: a roll of 0.25 puts the
    // foot 0.15 lower, and one of 0.5 puts it 0.6 lower.
    const [x, foot, size] = [
      meadow.between(-0.05, 1.05),
      y + meadow.between(0, 0.5) ** 2 * 2.4,
      meadow.between(0.02, 0.045),
    ];
    for (const bend of [-0.5, 0, 0.5])
      brush.line(
        [x, foot, x + bend * size * 0.5, foot - size * 0.6, x + bend * size, foot - size],
        0.005,
        lighter(colour, 0.25),
        0.8,
      );
    // The flower sits on the tip of the middle blade, the one with no bend.
    if (meadow.chance(0.4)) brush.fill(ellipse(x, foot - size, 0.0085), { colour: bloom });
  }
}

/** Small bright things in the air: snow, embers, petals, bubbles or fireflies, by their colour and size. */
export function motes(brush: Brush, dice: Dice, colour: Colour, size: number, count: number): void {
  if (!brush.fine) return;
  // All rolls for the motes come from here, so their count has no effect on the things drawn after
  // them.
  const air = dice.apart();
  for (let mote = 0; mote < count; mote++) {
    const [x, y, across] = [air.roll(), air.between(0, 1.3), size * air.between(0.4, 1.2)];
    if (air.chance(0.3)) brush.glow(x, y, across * 3, colour, 0.5);
    brush.fill(ellipse(x, y, across, across * air.between(0.6, 1), air.between(0, 3)), {
      colour,
      alpha: air.between(0.5, 0.95),
    });
  }
}
