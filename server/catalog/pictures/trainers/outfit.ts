/** Things to wear, play and share, each around 0, 0, about one unit high. */
import { angular, at, box, dots, ellipse, limb, round } from '../brush';
import { mix, WHITE } from '../colour';
import { DARK, GOLD, PAPER, STEEL, WOOD, type DrawItem } from './item';

export const umbrella: DrawItem = (brush, colour, trim) => {
  // The stick comes first, so that the canopy hides its upper end.
  brush.solid(limb([0, -0.4, 0, 0.1, 0, 0.42, 0.08, 0.52, 0.17, 0.44], 0.05, 0.05), WOOD);
  brush.solid(
    round('-.52,.04! -.44,-.34 0,-.6 .44,-.34 .52,.04! .34,-.04 .17,.04! 0,-.04 -.17,.04! -.34,-.04'),
    colour,
  );
  // The panel's lower corners and its middle point follow the canopy's middle scallop, so change
  // both outlines together.
  brush.fill(round('-.17,.03! -.16,-.3 0,-.54! .16,-.3 .17,.03! 0,-.04'), { colour: trim, alpha: 0.85 });
};

export const drum: DrawItem = (brush, colour, trim) => {
  // One upright stick is drawn twice, turned around 0, -0.2. The drum follows and hides the lower
  // ends.
  for (const turn of [-0.7, 0.7]) {
    const stick = at(brush, { x: 0, y: -0.2, size: 1, turn });
    stick.solid(box(-0.025, -0.48, 0.05, 0.5), WOOD);
    stick.solid(ellipse(0, -0.5, 0.06), PAPER);
  }
  brush.solid(round('-.42,-.16! .42,-.16! .4,.36 .2,.46 -.2,.46 -.4,.36'), colour);
  // Each `x` is the foot of a V whose arms end 0.08 to either side. The skin comes last and covers
  // the drum's upper edge.
  for (const x of [-0.3, -0.1, 0.1, 0.3])
    brush.line([x - 0.08, -0.08, x, 0.38, x + 0.08, -0.08], 0.025, trim);
  brush.solid(ellipse(0, -0.16, 0.43, 0.13), PAPER);
};

export const ticket: DrawItem = (brush, colour, trim) => {
  // All parts are drawn through `slip`, so that they tilt as one; a part drawn with `brush` would
  // stay level.
  const slip = at(brush, { x: 0, y: 0, size: 1, turn: -0.2 });
  slip.solid(
    angular('-.54,-.28 .54,-.28 .54,-.08 .46,0 .54,.08 .54,.28 -.54,.28 -.54,.08 -.46,0 -.54,-.08'),
    PAPER,
  );
  slip.fill(box(-0.4, -0.19, 0.52, 0.38), { colour, to: mix(colour, WHITE, 0.4) });
  // Four dots in a column at 0.22 part the stub from the printed field, which ends at 0.12. The
  // short lines to their right belong to the stub.
  dots(slip, [0.22, -0.16, 0.02, 0.22, -0.05, 0.02, 0.22, 0.06, 0.02, 0.22, 0.17, 0.02], { colour: DARK });
  slip.fill(ellipse(-0.14, 0, 0.12), { colour: trim });
  for (const y of [-0.12, 0, 0.12]) slip.line([0.3, y, 0.42, y], 0.03, DARK, 0.6);
};

export const cake: DrawItem = (brush, colour, trim) => {
  brush.solid(ellipse(0, 0.38, 0.54, 0.12), [236, 240, 246]);
  brush.solid(round('-.4,-.04! .4,-.04! .42,.34 .2,.4 -.2,.4 -.42,.34'), [238, 204, 146]);
  brush.fill(box(-0.4, 0.12, 0.8, 0.07), { colour: trim });
  // The lower edge swings between 0.02 and about 0.12, which makes the icing run down in drips. It
  // has to follow the sponge and the filling to lie over them.
  brush.solid(
    round('-.44,-.1 -.24,-.26 .24,-.26 .44,-.1 .4,.12 .3,.02 .16,.14 0,.02 -.16,.12 -.3,.02 -.4,.1'),
    mix(colour, WHITE, 0.4),
  );
  for (const x of [-0.22, 0, 0.22]) brush.solid(ellipse(x, -0.24, 0.085), [222, 62, 74]);
};

export const kite: DrawItem = (brush, colour, trim) => {
  // The tail starts at 0.3, just inside the kite's lower tip at 0.32, and is hidden there because
  // the kite is drawn later.
  brush.line([0, 0.3, 0.16, 0.42, -0.06, 0.52, 0.1, 0.64], 0.03, DARK);
  for (const [x, y] of [
    [0.1, 0.4],
    [0, 0.52],
  ] as const)
    brush.solid(
      angular([x - 0.09, y - 0.05, x + 0.09, y + 0.05, x + 0.09, y - 0.05, x - 0.09, y + 0.05]),
      trim,
    );
  brush.solid(angular('0,-.58 .38,-.14 0,.32 -.38,-.14'), colour);
  // Trim fills the upper right and lower left quarters, which meet at 0, -0.14; the other two keep
  // the main colour.
  brush.fill(angular('0,-.58 .38,-.14 0,-.14'), { colour: trim });
  brush.fill(angular('0,.32 -.38,-.14 0,-.14'), { colour: trim });
};

export const boat: DrawItem = (brush, colour, trim) => {
  // The mast reaches down to 0.14, and the hull, which starts at 0.1, covers its foot. The sails
  // keep 0.05 from the middle, so the mast, 0.025 to each side, shows between them.
  brush.solid(box(-0.025, -0.56, 0.05, 0.7), WOOD);
  brush.solid(round('.05,-.5! .42,-.1 .4,.04! .05,.04!'), PAPER);
  brush.solid(round('-.05,-.4! -.3,-.1 -.34,.04! -.05,.04!'), trim);
  brush.solid(round('-.56,.1! .56,.1! .4,.42 .2,.46 -.24,.46 -.42,.42'), colour);
  brush.line([-0.46, 0.22, 0, 0.25, 0.46, 0.22], 0.035, WHITE, 0.8);
};

export const parcel: DrawItem = (brush, colour, trim) => {
  brush.solid(angular('-.46,-.16 .46,-.16 .42,.48 -.42,.48'), colour);
  brush.solid(box(-0.5, -0.28, 1, 0.17), mix(colour, WHITE, 0.2));
  // Runs from the lid's top at -0.28 to the box's bottom at 0.48, so it must come after both.
  brush.fill(box(-0.08, -0.28, 0.16, 0.76), { colour: trim });
  // One loop, drawn as it is and mirrored, makes an even bow around the knot at 0, -0.28.
  for (const mirrored of [true, false])
    at(brush, { x: 0, y: -0.28, size: 1, mirrored }).solid(round('0,0! .08,-.22 .3,-.28 .32,-.08'), trim);
};

export const jar: DrawItem = (brush, colour, trim) => {
  brush.solid(round('-.3,-.34 .3,-.34 .38,-.1 .36,.48 -.36,.48 -.38,-.1'), [218, 236, 244]);
  // The contents start at -0.1, below the glass's top at -0.34, so that the jar looks not quite
  // full.
  brush.fill(round('-.28,-.1 .28,-.1 .34,.1 .3,.42 -.3,.42 -.34,.1'), {
    colour: mix(colour, WHITE, 0.3),
    to: colour,
  });
  brush.solid(box(-0.28, -0.46, 0.56, 0.16), trim);
  brush.solid(ellipse(0, 0.14, 0.19, 0.15), PAPER);
  brush.fill(ellipse(0, 0.14, 0.08), { colour });
  brush.line([-0.27, -0.16, -0.3, 0.06, -0.27, 0.3], 0.035, WHITE, 0.8);
};

export const goggles: DrawItem = (brush, colour, trim) => {
  // The strap goes first, so that the lenses lie over it.
  brush.solid(limb([-0.56, -0.1, -0.3, -0.26, 0.3, -0.26, 0.56, -0.1], 0.15, 0.15), trim);
  for (const x of [-0.25, 0.25]) {
    brush.solid(ellipse(x, 0.04, 0.27), STEEL);
    brush.solid(ellipse(x, 0.04, 0.19), colour);
    // Shifted to the left in both lenses rather than mirrored, so that the light seems to come
    // from one side.
    brush.fill(ellipse(x - 0.06, -0.03, 0.06, 0.04, -0.6), { colour: WHITE, alpha: 0.85 });
  }
};

export const bell: DrawItem = (brush, colour, trim) => {
  // The clapper reaches from 0.32 to 0.52. The bell, drawn over it, ends at 0.34, so nearly all of
  // the clapper hangs out below.
  brush.solid(ellipse(0, 0.42, 0.1), mix(GOLD, DARK, 0.3));
  brush.solid(round('-.08,-.42 .08,-.42 .28,-.2 .3,.12 .48,.34! -.48,.34! -.3,.12 -.28,-.2'), GOLD);
  brush.fill(box(-0.3, 0.12, 0.6, 0.08), { colour: trim });
  for (const mirrored of [true, false])
    at(brush, { x: 0, y: -0.42, size: 1, mirrored }).solid(round('0,0! .1,-.18 .3,-.2 .28,0'), colour);
};

export const hat: DrawItem = (brush, colour, trim) => {
  brush.solid(ellipse(0, 0.18, 0.58, 0.19), mix(PAPER, colour, 0.3));
  brush.solid(round('-.3,.18 -.28,-.28 -.1,-.36 .1,-.36 .28,-.28 .3,.18 0,.26'), mix(PAPER, colour, 0.2));
  // The band's sides keep to the crown's, and its lower edge sags to 0.24, close to the crown's
  // own 0.26, so that it seems to go around the head.
  brush.fill(round('-.29,.02 0,.1 .29,.02 .3,.16 0,.24 -.3,.16'), { colour: trim });
};

export const shield: DrawItem = (brush, colour, trim) => {
  brush.solid(ellipse(0, 0, 0.5), STEEL);
  brush.solid(ellipse(0, 0, 0.4), colour);
  // The star's points end at 0.36, inside the coloured face of 0.4, and the boss covers its
  // middle.
  brush.fill(angular('0,-.36 .1,-.1 .36,0 .1,.1 0,.36 -.1,.1 -.36,0 -.1,-.1'), { colour: trim });
  brush.solid(ellipse(0, 0, 0.1), GOLD);
};

export const coat: DrawItem = (brush, colour, trim) => {
  // Sleeves and body are one outline: the points at 0.28, -0.02 and -0.28, -0.02 are the armpits,
  // where it turns from sleeve to side.
  brush.solid(
    round(
      '-.16,-.46! .16,-.46! .36,-.34 .52,.16! .34,.24! .28,-.02 .34,.5! -.34,.5! -.28,-.02 -.34,.24! -.52,.16! -.36,-.34',
    ),
    colour,
  );
  brush.solid(round('-.18,-.48 .18,-.48 .1,-.26 0,-.18 -.1,-.26'), mix(colour, WHITE, 0.3));
  brush.line([0, -0.2, 0, 0.48], 0.025, DARK, 0.7);
  dots(brush, [0.07, -0.06, 0.035, 0.07, 0.12, 0.035, 0.07, 0.3, 0.035], { colour: trim });
};

export const scarf: DrawItem = (brush, colour, trim) => {
  // The hanging end is darker and comes before the loop, so that it seems to come out from behind
  // it.
  brush.solid(round('-.02,-.1 .24,-.06 .32,.46! .06,.5!'), mix(colour, DARK, 0.15));
  brush.solid(
    limb([-0.34, -0.24, -0.2, 0, 0.16, 0.02, 0.34, -0.22, 0.06, -0.4, -0.3, -0.3], 0.22, 0.22),
    colour,
  );
  // The right end of each stripe is 0.03 higher than the left, so the stripes slant across the
  // hanging end.
  for (const y of [0.2, 0.34])
    brush.fill(angular([0.03, y, 0.29, y - 0.03, 0.3, y + 0.05, 0.04, y + 0.08]), { colour: trim });
};

export const hammer: DrawItem = (brush, colour, trim) => {
  const tool = at(brush, { x: 0, y: 0, size: 1, turn: 0.4 });
  // The handle starts at -0.3, inside the head, which ends at -0.22 and is drawn over it.
  tool.solid(box(-0.055, -0.3, 0.11, 0.86), WOOD);
  tool.solid(round('-.4,-.54! .3,-.54 .42,-.4 .3,-.22 -.4,-.22!'), mix(STEEL, colour, 0.3));
  tool.fill(box(-0.1, -0.54, 0.2, 0.32), { colour: trim });
};

export const flute: DrawItem = (brush, colour, trim) => {
  const pipe = at(brush, { x: 0, y: 0, size: 1, turn: -0.6 });
  pipe.solid(round('-.54,-.07 .5,-.1 .56,0 .5,.1 -.54,.07'), colour);
  dots(pipe, [-0.1, -0.02, 0.035, 0.04, -0.02, 0.035, 0.18, -0.02, 0.035, 0.32, -0.02, 0.035], {
    colour: DARK,
  });
  // At 0.16 the band is a little higher than the pipe is there, so it stands out like a ring.
  pipe.fill(box(-0.42, -0.08, 0.08, 0.16), { colour: trim });
  for (const [x, y] of [
    [0.3, 0.3],
    [-0.3, -0.34],
  ] as const) {
    // The notes use `brush` instead of `pipe`, so that they stay upright beside the tilted flute.
    // Each head is drawn after its stem and covers the stem's foot.
    brush.line([x, y, x, y - 0.2, x + 0.12, y - 0.16], 0.03, trim);
    brush.fill(ellipse(x - 0.04, y, 0.06, 0.045), { colour: trim });
  }
};
