/** Things for the road, each around 0, 0, about one unit high. */
import { angular, at, box, dots, ellipse, limb, round } from '../brush';
import { mix, WHITE } from '../colour';
import { DARK, GOLD, PAPER, STEEL, WOOD, type DrawItem } from './item';

export const flask: DrawItem = (brush, colour, trim) => {
  brush.solid(round('-.1,-.5 .1,-.5 .1,-.14 .4,.26 .3,.5 -.3,.5 -.4,.26 -.1,-.14'), [214, 234, 244]);
  // Narrower than the glass on both sides, so that a rim of glass stays visible around the liquid.
  brush.fill(round('-.24,.08 .24,.08 .34,.3 .24,.46 -.24,.46 -.34,.3'), {
    colour: mix(colour, WHITE, 0.25),
    to: colour,
  });
  brush.solid(box(-0.13, -0.56, 0.26, 0.13), trim);
  // Each three numbers are one bubble: x, y and size. All three lie between 0.08 and 0.46, where
  // the liquid is.
  dots(brush, [-0.1, 0.26, 0.05, 0.1, 0.34, 0.035, 0.04, 0.18, 0.03], { colour: WHITE, alpha: 0.75 });
  brush.line([-0.26, 0.14, -0.33, 0.28, -0.26, 0.4], 0.035, WHITE, 0.8);
};

export const satchel: DrawItem = (brush, colour, trim) => {
  // The strap comes before the body, which starts at -0.36 and so hides the strap's ends at -0.3.
  brush.solid(limb([-0.2, -0.3, -0.16, -0.56, 0.16, -0.56, 0.2, -0.3], 0.07, 0.07), trim);
  brush.solid(round('-.4,-.36 .4,-.36 .46,.2 .4,.52 -.4,.52 -.46,.2'), colour);
  brush.solid(round('-.28,.1 .28,.1 .3,.44 -.3,.44'), mix(colour, DARK, 0.2));
  brush.solid(round('-.43,-.36 .43,-.36 .4,.02 0,.12 -.4,.02'), mix(colour, WHITE, 0.2));
  brush.solid(box(-0.06, -0.02, 0.12, 0.16), GOLD);
  // `x` is a left edge, so -0.32 and 0.26 with a width of 0.06 mirror each other.
  for (const x of [-0.32, 0.26]) brush.fill(box(x, -0.3, 0.06, 0.26), { colour: trim });
};

export const book: DrawItem = (brush, colour, trim) => {
  // Back cover, pages and front cover are stacked in this order, each later one hiding most of the
  // one before; the pages show only as a strip along the bottom.
  brush.solid(angular('-.4,-.42 .36,-.5 .44,.42 -.32,.5'), mix(colour, DARK, 0.3));
  brush.solid(angular('-.32,.38 .42,.3 .43,.4 -.32,.48'), PAPER);
  brush.solid(angular('-.42,-.44 .34,-.52 .41,.3 -.34,.38'), colour);
  brush.solid(ellipse(0, -0.08, 0.19), trim);
  brush.fill(angular('0,-.22 .1,-.08 0,.06 -.1,-.08'), { colour: WHITE, alpha: 0.85 });
  brush.fill(angular('.18,-.5 .28,-.51 .32,-.12 .25,-.2 .2,-.1'), { colour: GOLD });
};

export const chart: DrawItem = (brush, colour, trim) => {
  brush.solid(round('-.5,-.3 -.2,-.4 .16,-.26 .5,-.36 .5,.3 .18,.4 -.18,.26 -.5,.36'), PAPER);
  brush.fill(round('-.36,-.14 -.1,-.2 -.02,.02 -.2,.16 -.38,.1'), {
    colour: mix(colour, PAPER, 0.3),
  });
  brush.fill(round('.1,-.1 .36,-.16 .4,.12 .16,.22'), { colour: mix(trim, PAPER, 0.3) });
  // The route ends at 0.28, 0, where the two red strokes below cross.
  brush.line([-0.3, 0.2, -0.06, 0.06, 0.06, 0.14, 0.28, 0], 0.025, DARK, 0.7);
  brush.line([0.24, -0.05, 0.32, 0.04], 0.035, [200, 50, 60]);
  brush.line([0.32, -0.05, 0.24, 0.04], 0.035, [200, 50, 60]);
};

export const lantern: DrawItem = (brush, colour, trim) => {
  brush.line([-0.18, -0.36, 0, -0.66, 0.18, -0.36], 0.045, STEEL);
  // After the handle, so that light falls on it, but before the glass and flame, which would
  // otherwise be washed out.
  brush.glow(0, 0.05, 0.85, [255, 220, 130], 0.85);
  brush.solid(round('-.24,-.24 .24,-.24 .32,.08 .24,.38 -.24,.38 -.32,.08'), [255, 234, 170]);
  brush.fill(round('0,-.14! .13,.12 .08,.28 -.08,.28 -.13,.12'), {
    colour: [255, 150, 60],
    to: [255, 220, 110],
  });
  brush.solid(round('-.3,-.22 -.16,-.42 .16,-.42 .3,-.22'), colour);
  brush.solid(box(-0.3, 0.34, 0.6, 0.14), trim);
  // Left edges again: with a width of 0.04 the posts reach from 0.23 to 0.27 on either side.
  for (const x of [-0.27, 0.23]) brush.solid(box(x, -0.2, 0.04, 0.54), colour);
};

export const compass: DrawItem = (brush, colour, trim) => {
  brush.solid(ellipse(0, -0.5, 0.1), GOLD);
  brush.solid(ellipse(0, 0.04, 0.46), GOLD);
  brush.fill(ellipse(0, 0.04, 0.36), { colour: PAPER, to: mix(PAPER, colour, 0.3) });
  // Both halves of the needle share the edge from 0.06, 0.08 to -0.06, 0, and their tips lie
  // opposite each other through the dial's middle at 0, 0.04. Move the dial and all these points
  // must follow.
  brush.solid(angular('.2,-.2 .06,.08 -.06,0'), colour);
  brush.solid(angular('-.2,.28 .06,.08 -.06,0'), trim);
  // Four marks, each 0.29 from the dial's middle: 0.04 - 0.29 gives -0.25 for the top one.
  dots(brush, [0, -0.25, 0.03, 0.29, 0.04, 0.03, 0, 0.33, 0.03, -0.29, 0.04, 0.03], { colour: DARK });
};

export const key: DrawItem = (brush, colour, trim) => {
  brush.solid(box(-0.055, -0.14, 0.11, 0.66), GOLD);
  brush.solid(angular('.05,.3 .26,.3 .26,.4 .16,.4 .16,.48 .05,.48'), GOLD);
  // The rings swing around 0, -0.3, each with its middle 0.2 away from it, so the unturned one
  // sits at 0, -0.5. The stone drawn last covers the place where they meet.
  for (const turn of [-1.1, 0, 1.1]) {
    at(brush, { x: 0, y: -0.3, size: 1, turn }).solid(ellipse(0, -0.2, 0.16), mix(GOLD, colour, 0.25));
  }
  brush.solid(angular('0,-.5 .14,-.33 0,-.16 -.14,-.33'), trim);
};

export const hourglass: DrawItem = (brush, colour, trim) => {
  brush.solid(
    round('-.26,-.42 .26,-.42 .24,-.16 .04,0 .24,.16 .26,.42 -.26,.42 -.24,.16 -.04,0 -.24,-.16'),
    [214, 234, 244],
  );
  // The upper sand starts at -0.24, well below the glass's top at -0.42, so that some seems to
  // have run into the heap below.
  brush.fill(round('-.19,-.24 .19,-.24 .02,0 -.02,0'), { colour: trim });
  brush.fill(round('0,.08 .2,.3 .2,.41 -.2,.41 -.2,.3'), { colour: trim });
  // The caps reach from -0.52 to -0.4 and from 0.4 to 0.52, and so cover the glass's ends at -0.42
  // and 0.42.
  for (const y of [-0.52, 0.4])
    brush.solid(round([-0.36, y, 0.36, y, 0.36, y + 0.12, -0.36, y + 0.12]), colour);
  for (const x of [-0.3, 0.25]) brush.solid(box(x, -0.41, 0.05, 0.82), WOOD);
};

export const basket: DrawItem = (brush, colour, trim) => {
  brush.solid(limb([-0.36, 0.04, -0.3, -0.56, 0.3, -0.56, 0.36, 0.04], 0.06, 0.06), WOOD);
  // Berries come before the basket's front, which starts at 0 and hides the lower part of those
  // that reach below it. Among themselves, later berries overlap earlier ones.
  for (const [x, y, berry] of [
    [-0.22, -0.06, colour],
    [0.02, -0.12, trim],
    [0.24, -0.05, colour],
    [-0.1, -0.2, trim],
    [0.14, -0.22, colour],
  ] as const) {
    brush.solid(ellipse(x, y, 0.14), berry);
    brush.fill(ellipse(x - 0.04, y - 0.05, 0.035), { colour: WHITE, alpha: 0.8 });
    brush.line([x, y - 0.12, x + 0.04, y - 0.2], 0.03, [86, 140, 70]);
  }
  brush.solid(round('-.44,0 .44,0 .36,.48 -.36,.48'), mix(WOOD, WHITE, 0.25));
  for (const y of [0.12, 0.24, 0.36])
    brush.line([-0.38, y, 0, y + 0.04, 0.38, y], 0.025, mix(WOOD, DARK, 0.3), 0.7);
};

export const kettle: DrawItem = (brush, colour, trim) => {
  // Spout and handle start inside the body's outline and are drawn before it, so that the body
  // hides the joints.
  brush.solid(limb([0.24, 0.26, 0.46, 0.16, 0.5, -0.14], 0.17, 0.08), colour);
  brush.solid(limb([-0.26, -0.14, -0.52, -0.1, -0.5, 0.26, -0.24, 0.3], 0.07, 0.07), trim);
  brush.solid(round('-.3,-.24 .3,-.24 .42,.16 .28,.46 -.28,.46 -.42,.16'), colour);
  brush.solid(round('-.2,-.26 0,-.4 .2,-.26'), trim);
  brush.solid(ellipse(0, -0.4, 0.06), GOLD);
  brush.fill(ellipse(0, 0.14, 0.16), { colour: mix(trim, WHITE, 0.5), alpha: 0.85 });
};

export const radio: DrawItem = (brush, colour, trim) => {
  brush.line([0.24, -0.28, 0.4, -0.66], 0.035, STEEL);
  brush.solid(round('-.48,-.28 .48,-.28 .5,.4 -.5,.4'), colour);
  brush.solid(ellipse(-0.2, 0.07, 0.2), mix(colour, DARK, 0.45));
  // The larger ring must come first or it would cover the smaller. `size` also sets the share of
  // white: 0.42 for the outer ring, 0.24 for the inner.
  for (const size of [0.14, 0.08])
    brush.fill(ellipse(-0.2, 0.07, size), { colour: mix(colour, WHITE, size * 3) });
  brush.solid(box(0.08, -0.14, 0.3, 0.14), [200, 244, 226]);
  for (const x of [0.14, 0.32]) brush.solid(ellipse(x, 0.2, 0.06), trim);
};

export const charm: DrawItem = (brush, colour, trim) => {
  // The two cords meet at 0, -0.14, behind the medal, whose top is at 0.16 - 0.36 = -0.2.
  brush.line([-0.34, -0.6, -0.2, -0.2, 0, -0.14], 0.04, trim);
  brush.line([0.34, -0.6, 0.2, -0.2, 0, -0.14], 0.04, trim);
  brush.glow(0, 0.16, 0.6, colour, 0.7);
  brush.solid(ellipse(0, 0.16, 0.32, 0.36), GOLD);
  brush.solid(angular('0,-.1 .2,.06 .14,.34 0,.44 -.14,.34 -.2,.06'), colour);
  brush.fill(angular('0,-.1 .08,.1 0,.44 -.08,.1'), { colour: WHITE, alpha: 0.5 });
};
