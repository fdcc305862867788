/** One drawing for each way a creature is built, around 0, 0, about one unit wide and high. */
import { angular, at, dots, ellipse, fitted, limb, round, type Brush } from '../brush';
import { mix, WHITE, type Colour } from '../colour';
import type { Dice } from '../../dice';
import { drawToken } from '../elements';
import { drawFace, drawHead, type Mood } from './head';
import type { Looks, Plan } from './looks';

/**
 * Later shapes cover earlier ones, so the order of calls in these functions decides what lies in
 * front. Looks stay the same for a species, while pose supplies what varies between its drawings.
 * Coordinates grow to the right and downwards, so heads have a negative y and feet lie near 0.47.
 */
type Draw = (brush: Brush, looks: Looks, pose: Dice) => void;

/**
 * Mixed into other colours to darken them, and painted as it is for the moth's wing spots and the
 * golem's visor.
 */
const SHADE: Colour = [40, 30, 70];
/**
 * Moves a colour 28% of the way to SHADE. A body of 200, 100, 50 becomes 155.2, 80.4, 55.6, so
 * dark blues can gain a little blue while the rest darkens.
 */
const inShade = (colour: Colour) => mix(colour, SHADE, 0.28);
/**
 * Draws the gaze before the eyes, even if the eyes turn out shut, so the number of draws from pose
 * doesn't depend on the outcome. About one drawing in ten has its eyes shut.
 */
const moodOf = (pose: Dice): Mood => ({
  gaze: pose.between(-1, 1),
  eyes: pose.chance(0.1) ? 'shut' : 'open',
});

/**
 * Does nothing for species with other marks, so bodies can call it without a check. The places
 * come in threes, a position followed by a size, in the coordinates of the brush passed in.
 */
function spots(brush: Brush, looks: Looks, places: readonly number[]): void {
  if (looks.marks === 'spots') dots(brush, places, { colour: looks.second, alpha: 0.8 });
}

/**
 * Both outlines show a right wing with its root near 0, 0 and its tip up to the right. The bones
 * in wing() use the same coordinates, so a changed outline needs its bones moved too.
 */
const FEATHERED = round('0,.08 .06,-.2 .3,-.42 .62,-.46! .54,-.26 .6,-.2! .46,-.04 .48,.04! .28,.1 .24,.18!');
const LEATHERY = angular('0,.06 .14,-.3 .4,-.52 .66,-.4 .58,-.18 .44,-.16 .42,.04 .28,.02 .2,.18');

/**
 * Paints one right wing; callers place, turn and mirror it through the brush. The trim colour
 * shows on feathered wings, as a panel inside the outline, while leathery ones get a third bone
 * along the upper edge instead.
 */
function wing(brush: Brush, colour: Colour, trim: Colour, feathered: boolean): void {
  const bone = mix(colour, SHADE, 0.45);
  brush.solid(feathered ? FEATHERED : LEATHERY, colour);
  if (feathered) {
    const paint = { colour: trim, alpha: 0.7 };
    brush.fill(round('.08,.02 .14,-.18 .34,-.34 .48,-.36 .36,-.12 .2,.04'), paint);
  } else {
    brush.line([0.1, -0.06, 0.36, -0.46, 0.6, -0.36], 0.016, bone);
  }
  // The bones fan out from one joint at 0.1, -0.06 and come after the panel, which would otherwise
  // hide parts of them.
  brush.line([0.1, -0.06, 0.28, -0.24, 0.47, -0.2], 0.016, bone);
  brush.line([0.1, -0.06, 0.18, -0.1, 0.3, 0], 0.016, bone);
}

/**
 * Places a mirrored pair on either side of the middle. Bodies call this before they paint the
 * torso, so that the torso covers the wing roots.
 */
function bothWings(
  brush: Brush,
  looks: Looks,
  y: number,
  size: number,
  lift: number,
  feathered: boolean,
): void {
  for (const mirrored of [true, false]) {
    // The two turns have opposite signs so that the wings move symmetrically: a lift of 0.4 turns
    // the mirrored wing by 0.4 and the other by -0.4.
    const place = { x: mirrored ? -0.1 : 0.1, y, size, turn: mirrored ? lift : -lift, mirrored };
    wing(at(brush, place), looks.second, looks.accent, feathered);
  }
}

/**
 * Ends a tail with the type's symbol, except for flame and bolt, which get a two-coloured ball.
 * The caller sets position and scale through the brush: at the imp's size of 0.24, the ball's
 * radius of 0.36 comes to about 0.09.
 */
function drawTailEnd(brush: Brush, { token, second, accent }: Looks): void {
  if (token !== 'flame' && token !== 'bolt') return drawToken(brush, token, accent);
  brush.solid(ellipse(0, 0, 0.36), second);
  brush.fill(ellipse(0.02, 0.04, 0.17), { colour: accent });
}

/**
 * Faces the viewer. Wings, tail and feet come first so that the torso hides where they join, then
 * arms and head go on top.
 */
const imp: Draw = (brush, looks, pose) => {
  const lean = pose.between(-0.05, 0.05);
  // The sign multiplies the x coordinates of the tail and its end as well as the end's turn, which
  // puts the whole tail on one side.
  const tail = pose.side();
  // Dragon-like species, those with the scale symbol, get leathery wings and the others feathered
  // ones. The lift is drawn from pose just for winged species.
  if (looks.winged) bothWings(brush, looks, 0.12, 0.8, pose.between(-0.3, 0.4), looks.token !== 'scale');
  brush.solid(limb([0.06 * tail, 0.32, 0.3 * tail, 0.4, 0.42 * tail, 0.18], 0.12, 0.06), looks.body);
  drawTailEnd(at(brush, { x: 0.44 * tail, y: 0.08, size: 0.24, turn: 0.3 * tail }), looks);
  for (const side of [-1, 1]) {
    brush.solid(ellipse(side * 0.12, 0.46, 0.1, 0.055), looks.marks === 'socks' ? looks.second : looks.body);
  }
  const wide = looks.build;
  const torso = round('-.11,.02 .11,.02 .23,.28 .14,.48 -.14,.48 -.23,.28');
  // Build stretches the width and leaves the height alone: at 1.2 the widest point moves from 0.23
  // to 0.276. The belly's width follows the same factor, so it stays inside the torso.
  brush.solid(fitted(torso, 0, 0, wide, 1), looks.body);
  // The belly shifts by the same lean as the head, which makes the body seem to turn although the
  // torso stays put.
  brush.fill(ellipse(lean, 0.3, 0.115 * wide, 0.13), { colour: looks.belly });
  for (const side of [-1, 1]) {
    // Each arm picks its own end point, so the two may differ. The points are given for the right
    // side and multiplied by side, so 0.36, 0.06 becomes -0.36, 0.06 on the left.
    const hand = pose.pick([
      [0.32, 0.3],
      [0.36, 0.06],
      [0.2, 0.26],
      [0.34, 0.18],
    ]);
    const [x, y] = [hand[0]! * side, hand[1]!];
    brush.solid(limb([side * 0.13, 0.14, side * 0.24, 0.22, x, y], 0.095, 0.085), looks.body);
    if (looks.marks === 'socks') brush.solid(ellipse(x, y, 0.05), looks.second);
  }
  const head = { x: lean, y: -0.16, size: 0.52 * looks.headSize, turn: pose.between(-0.2, 0.2) };
  drawHead(at(brush, head), looks, moodOf(pose));
};

/**
 * A side view with the head on the right. The far legs go behind the torso and the near ones in
 * front of it.
 */
const beast: Draw = (brush, looks, pose) => {
  const stride = pose.between(-0.07, 0.07);
  // The foot moves by the full sway and the knee by 0.4 of it, which bends the leg. With x 0.2 and
  // sway 0.05 the knee lies at 0.22 and the foot at 0.25.
  const leg = (x: number, sway: number, colour: Colour) => {
    brush.solid(limb([x, 0.16, x + sway * 0.4, 0.32, x + sway, 0.47], 0.13, 0.095), colour);
    if (looks.marks === 'socks') brush.solid(ellipse(x + sway, 0.46, 0.065, 0.045), looks.second);
  };
  // The far pair steps against the near pair and is darker, so the four legs can be told apart.
  leg(-0.24, -stride, inShade(looks.body));
  leg(0.14, -stride, inShade(looks.body));
  // A smaller value raises the tail. Its end is placed from the same number, so the two stay
  // joined.
  const tailUp = pose.between(-0.34, 0.05);
  brush.solid(limb([-0.26, 0.08, -0.42, 0.06, -0.46, tailUp], 0.1, 0.1), looks.body);
  drawTailEnd(at(brush, { x: -0.47, y: tailUp - 0.08, size: 0.32, turn: -0.3 }), looks);
  // One wing is enough from the side. Mirroring makes it point back, away from the head, and the
  // torso painted next covers its root. It is feathered whatever the symbol.
  if (looks.winged)
    wing(
      at(brush, { x: -0.04, y: 0.02, size: 0.8, mirrored: true, turn: 0.2 }),
      looks.second,
      looks.accent,
      true,
    );
  brush.solid(round('-.36,.02 -.2,-.08 .1,-.08 .3,-.02 .3,.24 .08,.26 -.16,.24 -.36,.22'), looks.body);
  if (looks.marks === 'stripes') {
    // Triangles with their wide side near the back and the point down on the flank.
    for (const x of [-0.22, -0.11, 0])
      brush.fill(angular([x - 0.03, -0.05, x + 0.03, -0.05, x + 0.01, 0.1]), { colour: looks.second });
  }
  spots(brush, looks, [-0.2, 0.04, 0.05, -0.08, 0.1, 0.04, -0.02, 0.0, 0.035]);
  leg(-0.17, stride, looks.body);
  leg(0.2, stride, looks.body);
  // The chest patch covers the top of the front leg and the front edge of the torso; the head then
  // overlaps its upper end.
  brush.solid(round('.06,-.06 .36,-.06 .38,.14 .28,.12 .22,.28! .14,.12 .04,.14'), looks.belly);
  const head = { x: 0.21, y: -0.17, size: 0.46 * looks.headSize, turn: pose.between(-0.18, 0.18) };
  drawHead(at(brush, head), looks, moodOf(pose));
};

const serpent: Draw = (brush, looks, pose) => {
  // Pairs of x and y from the tail's tip to the neck. The last point lies just under the head, so
  // moving it means moving the head as well.
  const spine = [
    -0.42, 0.3, -0.3, 0.46, 0.02, 0.44, 0.34, 0.36, 0.3, 0.14, 0, 0.1, -0.2, 0, -0.16, -0.18, 0.04, -0.26,
  ];
  drawTailEnd(at(brush, { x: -0.45, y: 0.22, size: 0.26, turn: -0.5 }), looks);
  // Steps through the pairs, leaving out the first two points, where the tail is thin, and the
  // last, which the head covers. Six fins remain. They are painted before the body, so just their
  // upper parts stick out.
  for (let joint = 4; joint < spine.length - 2; joint += 2) {
    const fin = { x: spine[joint]!, y: spine[joint + 1]! - 0.07, size: 0.16 };
    at(brush, fin).solid(round('-.3,.3 0,-.5! .3,.3'), looks.second);
  }
  if (looks.winged) bothWings(brush, looks, -0.06, 0.75, pose.between(-0.2, 0.3), looks.token !== 'scale');
  brush.solid(limb(spine, 0.08, 0.22), looks.body);
  // Drops the tail's tip and moves the rest down by 0.045. Cutting off two numbers keeps x at even
  // and y at odd places, so the pair -0.3, 0.46 becomes -0.3, 0.505. Inside this callback, at is
  // the index and not the imported function.
  const underside = spine.slice(2).map((value, at) => (at % 2 ? value + 0.045 : value));
  brush.fill(limb(underside, 0.04, 0.06), { colour: looks.belly, alpha: 0.85 });
  spots(brush, looks, [0.3, 0.24, 0.04, -0.02, 0.4, 0.04, -0.14, -0.06, 0.04]);
  const head = { x: 0.07, y: -0.26, size: 0.42 * looks.headSize, turn: pose.between(-0.2, 0.25) };
  drawHead(at(brush, head), looks, moodOf(pose));
};

/**
 * Head and torso are one shape, so this calls drawFace directly; the ears, marks and head size of
 * the looks have no effect here. Wings are drawn whether or not the species counts as winged.
 */
const bird: Draw = (brush, looks, pose) => {
  const lift = pose.between(-0.5, 0.5);
  // One feather shape turned three ways about 0, 0.3 makes a fan, whose root the torso hides.
  for (const turn of [-0.35, 0, 0.35]) {
    at(brush, { x: 0, y: 0.3, size: 1, turn }).solid(
      round('-.05,0 .05,0 .08,.22 0,.3 -.08,.22'),
      looks.second,
    );
  }
  bothWings(brush, looks, 0.08, 1, lift, true);
  // The legs start at y 0.32, above the torso's lower edge at 0.4, so the torso painted next
  // covers their tops.
  for (const side of [-1, 1])
    brush.line([side * 0.07, 0.32, side * 0.08, 0.46, side * 0.13, 0.47], 0.03, looks.accent);
  const torso = round('-.13,-.36 .13,-.36 .24,-.1 .26,.2 .12,.4 -.12,.4 -.26,.2 -.24,-.1');
  brush.solid(fitted(torso, 0, 0, looks.build, 1), looks.body);
  brush.fill(round('-.13,0 .13,0 .17,.2 0,.38 -.17,.2'), { colour: looks.belly });
  drawToken(at(brush, { x: 0, y: -0.42, size: 0.2 }), looks.token, looks.accent);
  const face = at(brush, { x: 0, y: -0.14, size: 0.52 });
  drawFace(face, looks, moodOf(pose));
  // The beak uses the face's own brush and so keeps its place between the eyes. It stands in for
  // the nose and mouth, which drawFace leaves out for this plan.
  face.solid(round('-.1,.1 .1,.1 .02,.32 0,.34 -.02,.32'), [246, 184, 74]);
};

const fish: Draw = (brush, looks, pose) => {
  // The tail fin turns about its root at -0.22, 0, so it swings while staying attached to the
  // body.
  const tail = at(brush, { x: -0.22, y: 0, size: 1, turn: pose.between(-0.25, 0.25) });
  tail.solid(round('.04,0 -.18,-.24 -.32,-.26! -.22,0 -.32,.26! -.18,.24'), looks.second);
  // The fins above and below come before the body, which covers their lower and upper edges.
  brush.solid(round('-.2,-.16 -.04,-.42 .16,-.46! .14,-.2 .2,-.14'), looks.second);
  brush.solid(round('-.06,.16 -.12,.36 0,.42! .14,.2'), looks.second);
  // In this side view build changes the height instead of the width. It is half the body's height:
  // 0.288 for a build of 1.2. Belly, bars and symbol are derived from it so that they follow the
  // outline.
  const high = 0.24 * looks.build;
  brush.solid(
    round([-0.3, -0.05, -0.1, -high, 0.2, -high, 0.46, -0.08, 0.46, 0.08, 0.2, high, -0.1, high, -0.3, 0.05]),
    looks.body,
  );
  brush.fill(round([-0.2, 0.06, 0.1, 0.06, 0.42, 0.06, 0.2, high * 0.86, -0.08, high * 0.8]), {
    colour: looks.belly,
    alpha: 0.85,
  });
  // Any kind of mark shows as the same three bars, since masks and socks have no place on this
  // body.
  if (looks.marks !== 'none') {
    for (const x of [-0.14, -0.02, 0.1]) {
      brush.fill(
        round([x - 0.03, -high * 0.78, x + 0.02, -high * 0.8, x + 0.05, 0, x + 0.01, 0.08, x - 0.01, 0]),
        { colour: looks.second },
      );
    }
  }
  brush.solid(round('.02,.04 -.04,.24 -.14,.28! -.1,.08'), looks.accent);
  // Sits 0.05 above the highest control points of the back, at y -0.29 for a build of 1.
  drawToken(at(brush, { x: 0.3, y: -high - 0.05, size: 0.2, turn: 0.3 }), looks.token, looks.accent);
  const face = at(brush, { x: 0.28, y: -0.03, size: 0.42 });
  // A fixed build keeps the eyes' distance independent of the body's height. At 0.75 and size 0.42
  // they lie about 0.08 to either side of x 0.28, well within the snout.
  drawFace(face, { ...looks, build: 0.75 }, moodOf(pose));
};

const moth: Draw = (brush, looks, pose) => {
  const spread = pose.between(-0.15, 0.2);
  // Paints a complete half at a time: the shaded hind wing, then the front wing over it, then the
  // eye spot. Opposite turns open or close both halves together.
  for (const mirrored of [true, false]) {
    const half = at(brush, { x: 0, y: 0.04, size: 1, mirrored, turn: mirrored ? spread : -spread });
    half.solid(round('.04,.02 .3,.02 .42,.2 .3,.42! .16,.36'), inShade(looks.accent));
    half.fill(ellipse(0.26, 0.2, 0.08, 0.1), { colour: looks.belly, alpha: 0.8 });
    half.solid(round('.02,.04 .12,-.3 .5,-.46! .56,-.12 .3,.1'), looks.second);
    half.fill(round('.14,-.04 .2,-.24 .42,-.34 .44,-.14 .28,.02'), {
      colour: looks.accent,
      alpha: 0.85,
    });
    half.fill(ellipse(0.33, -0.18, 0.07), { colour: looks.belly });
    half.fill(ellipse(0.33, -0.18, 0.035), { colour: SHADE });
  }
  brush.solid(round('-.09,-.04 .09,-.04 .11,.2 0,.46 -.11,.2'), looks.body);
  for (const y of [0.14, 0.22, 0.3]) brush.line([-0.07, y, 0, y + 0.02, 0.07, y], 0.024, looks.belly);
  const head = { x: 0, y: -0.14, size: 0.36 * looks.headSize, turn: pose.between(-0.15, 0.15) };
  // Feelers replace the species' own ears, so a tuft, for instance, doesn't appear on this body.
  drawHead(at(brush, head), { ...looks, ears: 'feelers' }, moodOf(pose));
};

/**
 * Built from straight-edged pieces, with its own head. It calls neither drawHead nor drawFace, so
 * ears, eyes, mouth, build, head size and mood don't affect it.
 */
const golem: Draw = (brush, looks, pose) => {
  for (const side of [-1, 1]) {
    brush.solid(
      angular([side * 0.06, 0.26, side * 0.24, 0.28, side * 0.27, 0.48, side * 0.05, 0.48]),
      inShade(looks.body),
    );
  }
  brush.solid(angular('-.3,-.14 -.12,-.26 .14,-.26 .31,-.12 .25,.2 .1,.34 -.12,.34 -.26,.18'), looks.body);
  // The lit facet shares two corners with the torso's outline; both must change together or the
  // light spills over the edge.
  brush.fill(angular('-.3,-.14 -.12,-.26 .02,-.02 -.14,.14'), { colour: WHITE, alpha: 0.16 });
  brush.glow(0, 0.08, 0.2, looks.accent, 0.8);
  drawToken(at(brush, { x: 0, y: 0.08, size: 0.2 }), looks.token, looks.accent);
  for (const side of [-1, 1]) {
    // Each fist is raised separately, to a y between -0.12 and 0.2, while the shoulder stones stay
    // where they are.
    const raise = pose.between(-0.24, 0.08);
    brush.solid(
      angular([side * 0.28, -0.2, side * 0.4, -0.22, side * 0.44, -0.04, side * 0.32, 0.02]),
      looks.second,
    );
    const [x, y] = [side * 0.4, 0.12 + raise];
    at(brush, { x, y, size: 1 }).solid(
      angular('-.1,-.08 .04,-.12 .12,0 .08,.14 -.08,.14 -.12,.02'),
      looks.body,
    );
  }
  const head = at(brush, { x: 0, y: -0.32, size: 0.34, turn: pose.between(-0.12, 0.12) });
  head.solid(angular('-.46,-.1 -.26,-.5 .24,-.5 .46,-.14 .4,.36 -.4,.36'), looks.second);
  // The dark visor must come before the eyes, whose glow and bright centres are painted onto it.
  head.fill(angular('-.36,-.12 .36,-.12 .3,.14 -.3,.14'), { colour: SHADE });
  for (const side of [-1, 1]) {
    head.glow(side * 0.16, 0.01, 0.16, looks.accent, 0.9);
    head.fill(ellipse(side * 0.16, 0.01, 0.07, 0.055), { colour: mix(looks.accent, WHITE, 0.6) });
  }
};

const wisp: Draw = (brush, looks, pose) => {
  // One sway turns the body and the symbol above it and shifts the face by 0.3 of its value, at
  // most 0.036, so the parts move together.
  const sway = pose.between(-0.12, 0.12);
  brush.glow(0, 0, 0.62, looks.accent, 0.5);
  at(brush, { x: 0, y: 0, size: 1, turn: sway }).solid(
    round('-.1,-.44 .1,-.44 .34,-.2 .32,.16 .26,.46! .12,.28 .02,.52! -.08,.28 -.24,.42! -.32,.14 -.34,-.2'),
    looks.body,
  );
  brush.fill(round('-.12,0 .12,0 .16,.2 0,.34 -.16,.2'), { colour: looks.belly, alpha: 0.6 });
  for (const side of [-1, 1]) {
    // The hands float free without arms, so their distance and height can vary separately without
    // leaving a gap.
    const [x, y] = [side * pose.between(0.38, 0.46), pose.between(-0.1, 0.2)];
    brush.solid(ellipse(x, y, 0.075, 0.06), looks.second);
  }
  spots(brush, looks, [-0.22, -0.2, 0.04, 0.2, 0.1, 0.05]);
  drawToken(at(brush, { x: 0, y: -0.5, size: 0.24, turn: sway }), looks.token, looks.accent);
  drawFace(at(brush, { x: sway * 0.3, y: -0.14, size: 0.56 }), looks, moodOf(pose));
};

const sprout: Draw = (brush, looks, pose) => {
  for (const side of [-1, 1]) brush.solid(ellipse(side * 0.13, 0.45, 0.09, 0.055), looks.second);
  for (const side of [-1, 1]) {
    const hand = pose.between(-0.1, 0.24);
    brush.solid(limb([side * 0.2, 0.22, side * 0.32, 0.2, side * 0.38, hand], 0.08, 0.07), looks.body);
  }
  const bulb = round('-.21,-.14 .21,-.14 .345,.16 .24,.46 -.24,.46 -.345,.16');
  brush.solid(fitted(bulb, 0, 0, looks.build, 1), looks.body);
  brush.fill(ellipse(0, 0.32, 0.165 * looks.build, 0.1), { colour: looks.belly, alpha: 0.9 });
  // The ears choose the kind of plant: a crown of leaves, a mushroom cap, or, for pointed, fins
  // and antlers, a flower. A new kind of ear would become a flower too.
  if (looks.ears === 'leaves' || looks.ears === 'tuft' || looks.ears === 'feelers') {
    // Listed from the outside in, so that the upright middle leaf is painted last and lies on top.
    // Each turn varies by up to 0.08.
    for (const turn of [-1.15, 1.15, -0.5, 0.5, 0]) {
      const leaf = at(brush, { x: 0, y: -0.1, size: 1, turn: turn + pose.between(-0.08, 0.08) });
      leaf.solid(round('-.04,.02 -.13,-.2 0,-.42! .13,-.2 .04,.02'), looks.second);
      leaf.line([0, -0.04, 0, -0.18, 0, -0.34], 0.016, looks.belly, 0.7);
    }
  } else if (looks.ears === 'round' || looks.ears === 'long' || looks.ears === 'horns') {
    brush.solid(
      round('-.44,-.08! -.36,-.36 -.1,-.48 .1,-.48 .36,-.36 .44,-.08! .2,-.01 -.2,-.01'),
      looks.accent,
    );
    dots(brush, [-0.2, -0.24, 0.07, 0.06, -0.34, 0.055, 0.24, -0.18, 0.06], { colour: looks.belly });
  } else {
    brush.solid(limb([0, -0.08, 0.02, -0.2, -0.02, -0.3], 0.06, 0.05), looks.second);
    // Seven petals at equal angles around 0, -0.34, each turned to point outwards. The first lies
    // at 0.14, -0.34. The disc painted afterwards covers their inner ends.
    for (let petal = 0; petal < 7; petal++) {
      const angle = (petal * 2 * Math.PI) / 7;
      brush.solid(
        ellipse(Math.cos(angle) * 0.14, -0.34 + Math.sin(angle) * 0.12, 0.1, 0.07, angle),
        looks.accent,
      );
    }
    brush.solid(ellipse(0, -0.34, 0.08), looks.belly);
  }
  drawFace(at(brush, { x: 0, y: 0.1, size: 0.56 }), looks, moodOf(pose));
};

const jelly: Draw = (brush, looks, pose) => {
  brush.glow(0, -0.1, 0.6, looks.belly, 0.45);
  // The sway is added, subtracted and added again along the tentacle, which gives a wave: x 0.24
  // with sway 0.1 runs through 0.34 and 0.14 to 0.412. Colours alternate, with the accent on the
  // second and fourth.
  for (const x of [-0.24, -0.12, 0, 0.12, 0.24]) {
    const sway = pose.between(-0.1, 0.1);
    brush.solid(
      limb([x, 0.04, x + sway, 0.2, x - sway, 0.34, x * 1.3 + sway, 0.5], 0.085, 0.03),
      x === 0 || Math.abs(x) > 0.2 ? looks.second : looks.accent,
    );
  }
  // Painted after the tentacles so that its scalloped edge hides their upper ends.
  brush.solid(
    round('-.42,.1! -.42,-.26 -.16,-.5 .16,-.5 .42,-.26 .42,.1! .28,.04 .14,.12 0,.05 -.14,.12 -.28,.04'),
    looks.body,
  );
  brush.fill(round('-.3,-.14 -.2,-.36 0,-.42 .02,-.36 -.14,-.28 -.22,-.1'), {
    colour: WHITE,
    alpha: 0.5,
  });
  spots(brush, looks, [0.2, -0.3, 0.05, 0.3, -0.16, 0.035, 0.08, -0.38, 0.035]);
  drawFace(at(brush, { x: 0, y: -0.1, size: 0.6 }), looks, moodOf(pose));
};

const shellback: Draw = (brush, looks, pose) => {
  const step = pose.between(-0.04, 0.04);
  // Two far legs in shade come first, then the two near ones. The step moves the feet while the
  // tops stay fixed under the shell.
  for (const [x, colour] of [
    [-0.28, inShade(looks.body)],
    [0.08, inShade(looks.body)],
    [-0.18, looks.body],
    [0.2, looks.body],
  ] as const) {
    brush.solid(round([x - 0.08, 0.2, x + 0.08, 0.2, x + 0.1 + step, 0.48, x - 0.08 + step, 0.48]), colour);
  }
  brush.solid(limb([-0.32, 0.26, -0.44, 0.3, -0.52, 0.2], 0.1, 0.03), looks.body);
  brush.solid(round('-.4,.16 .34,.16 .36,.32 -.38,.32'), looks.belly);
  brush.solid(round('-.46,.24! -.42,-.08 -.22,-.32 .06,-.32 .26,-.08 .3,.24!'), looks.second);
  // A hexagon one unit in radius, which fitted() shrinks and moves to make the three plates on the
  // shell.
  const plate = angular('-1,0 -.5,-.8 .5,-.8 1,0 .5,.8 -.5,.8');
  for (const place of [
    fitted(plate, -0.26, 0.04, 0.1),
    fitted(plate, -0.06, -0.1, 0.12),
    fitted(plate, 0.12, 0.07, 0.1),
  ]) {
    brush.fill(place, { colour: looks.accent, alpha: 0.85 });
  }
  drawToken(at(brush, { x: -0.1, y: -0.38, size: 0.26 }), looks.token, looks.accent);
  const head = { x: 0.32, y: -0.06, size: 0.38 * looks.headSize, turn: pose.between(-0.15, 0.2) };
  drawHead(at(brush, head), looks, moodOf(pose));
};

/**
 * Wings belong to this body and are leathery, whatever the looks say about them. They come first,
 * behind everything else.
 */
const drake: Draw = (brush, looks, pose) => {
  bothWings(brush, looks, 0.04, 1.05, pose.between(-0.2, 0.4), false);
  const tail = pose.side();
  brush.solid(
    limb([0.04 * tail, 0.36, 0.26 * tail, 0.46, 0.44 * tail, 0.4, 0.48 * tail, 0.22], 0.15, 0.05),
    looks.body,
  );
  drawTailEnd(at(brush, { x: 0.48 * tail, y: 0.14, size: 0.22, turn: 0.3 * tail }), looks);
  for (const side of [-1, 1]) {
    brush.solid(
      round([side * 0.04, 0.28, side * 0.22, 0.24, side * 0.26, 0.42, side * 0.24, 0.49, side * 0.08, 0.49]),
      looks.body,
    );
  }
  brush.solid(round('-.09,-.16 .09,-.16 .16,.04 .2,.28 .1,.42 -.1,.42 -.2,.28 -.16,.04'), looks.body);
  brush.fill(round('-.06,-.06 .06,-.06 .12,.24 0,.42 -.12,.24'), { colour: looks.belly });
  for (const y of [0.08, 0.16, 0.24, 0.32])
    brush.line([-0.09, y, 0, y + 0.02, 0.09, y], 0.012, mix(looks.belly, SHADE, 0.35));
  for (const side of [-1, 1]) {
    brush.solid(
      limb([side * 0.14, 0.04, side * 0.24, 0.12, side * 0.22, pose.between(0.02, 0.22)], 0.08, 0.06),
      looks.body,
    );
  }
  // Round ears and tufts become horns; other kinds stay. The looks are copied for the call, so the
  // species' own record keeps its ears.
  const ears = looks.ears === 'round' || looks.ears === 'tuft' ? 'horns' : looks.ears;
  const head = { x: 0, y: -0.28, size: 0.4 * looks.headSize, turn: pose.between(-0.2, 0.2) };
  drawHead(at(brush, head), { ...looks, ears }, moodOf(pose));
};

/**
 * The Record type demands a drawing for each plan, so a plan added in looks.ts fails to compile
 * until it has an entry here.
 */
export const BODIES: Record<Plan, Draw> = {
  imp,
  beast,
  serpent,
  bird,
  fish,
  moth,
  golem,
  wisp,
  sprout,
  jelly,
  shellback,
  drake,
};
