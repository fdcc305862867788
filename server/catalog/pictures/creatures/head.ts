/** Heads and faces, which most bodies share. */
import { angular, at, ellipse, fitted, limb, round, type Brush } from '../brush';
import { mix, WHITE, type Colour } from '../colour';
import { drawToken } from '../elements';
import type { Looks } from './looks';

const DARK: Colour = [34, 26, 52];

/**
 * What may differ between two drawings of the same species, in contrast to Looks.
 */
export interface Mood {
  /** Where the eyes look: -1 to 1. */
  gaze: number;
  /**
   * Shut eyes become a simple arc, for which gaze, iris and the shape in the looks don't matter.
   */
  eyes: 'open' | 'shut';
}

/** A head around 0, 0, about one unit wide. */
export function drawHead(brush: Brush, looks: Looks, mood: Mood): void {
  // Ears come first so that the skull covers their roots.
  drawEars(brush, looks);
  // Half the nominal width. The skull is stretched by the same build, so mask and muzzle keep
  // their proportions on stout and slim heads: 0.6 for a build of 1.2.
  const wide = 0.5 * looks.build;
  const skull = round('-.31,-.5 .31,-.5 .58,-.1 .54,.34 .225,.52 -.225,.52 -.54,.34 -.58,-.1');
  brush.solid(fitted(skull, 0, 0, looks.build, 1), looks.body);
  // Marks lie between skull and muzzle, so the light muzzle patch covers their lower parts. Spots
  // and socks leave the head plain.
  if (looks.marks === 'mask') {
    brush.fill(
      round([-wide * 0.8, -0.12, 0, -0.2, wide * 0.8, -0.12, wide * 0.7, 0.3, 0, 0.1, -wide * 0.7, 0.3]),
      {
        colour: looks.second,
        alpha: 0.85,
      },
    );
  }
  if (looks.marks === 'stripes') {
    for (const x of [-0.14, 0, 0.14]) {
      brush.fill(angular([x - 0.045, -0.44, x + 0.045, -0.44, x, -0.22]), { colour: looks.second });
    }
  }
  brush.fill(ellipse(0, 0.25, wide * 0.5, 0.17), { colour: looks.belly, alpha: 0.9 });
  drawFace(brush, looks, mood);
}

/**
 * Bodies without a separate head call this directly, with a brush scaled to the space they have.
 * It paints no background, so the body must be there already.
 */
export function drawFace(brush: Brush, looks: Looks, mood: Mood): void {
  const apart = 0.25 * looks.build;
  for (const side of [-1, 1]) {
    // The right eye is mirrored and is also told its side, because the gaze and the reflections
    // must not be mirrored with it.
    drawEye(at(brush, { x: side * apart, y: 0.02, size: 1, mirrored: side > 0 }), looks, mood, side);
    if (looks.cheeks)
      brush.fill(ellipse(side * apart * 1.42, 0.2, 0.075, 0.05), { colour: looks.accent, alpha: 0.75 });
  }
  // Birds get a beak from their body instead. Without brush.fine the nose and mouth are left out
  // too, and the eyes are simplified in drawEye.
  if (looks.plan === 'bird' || !brush.fine) return;
  brush.fill(ellipse(0, 0.15, 0.035, 0.024), { colour: DARK });
  if (looks.mouth === 'open') {
    brush.fill(round('-.12,.2 .12,.2 .08,.38 -.08,.38'), {
      colour: mix(DARK, [160, 40, 70], 0.45),
    });
    brush.fill(ellipse(0, 0.325, 0.045, 0.025), { colour: [240, 120, 130] });
  } else if (looks.mouth === 'cat') {
    brush.line([-0.12, 0.22, -0.07, 0.31, 0, 0.2], 0.026, DARK);
    brush.line([0.12, 0.22, 0.07, 0.31, 0, 0.2], 0.026, DARK);
  } else {
    // Smile and fang share this line; a fang adds one tooth on the right.
    brush.line([-0.12, 0.23, 0, 0.34, 0.12, 0.23], 0.028, DARK);
    if (looks.mouth === 'fang') brush.fill(angular('.03,.28 .09,.265 .065,.35'), { colour: WHITE });
  }
}

/** A left eye around 0, 0; the right one is its mirror image. */
function drawEye(brush: Brush, { eyes, iris }: Looks, mood: Mood, side: number): void {
  if (mood.eyes === 'shut') return brush.line([-0.09, 0.03, 0, -0.07, 0.09, 0.03], 0.034, DARK);
  // Undoes the mirroring. For gaze 1 the left eye shifts by 0.025 and the right by -0.025 in its
  // mirrored frame, so both look to the right.
  const look = mood.gaze * -side * 0.025;
  if (eyes === 'bead') {
    brush.fill(ellipse(0, 0, 0.06, 0.075), { colour: DARK });
    // Multiplying by side puts the reflection on the left in both eyes, as if from one light. The
    // larger eyes do the same below.
    return brush.fill(ellipse(0.018 * side, -0.025, 0.022), { colour: WHITE });
  }
  const high = eyes === 'tall' ? 0.15 : 0.115;
  // One ellipse in a darkened iris colour replaces the layers that follow.
  if (!brush.fine) return brush.fill(ellipse(0, 0, 0.1, high), { colour: mix(iris, DARK, 0.4) });
  // The layers go from the back to the front: dark rim, white, iris, pupil, reflection. White,
  // iris and pupil follow the gaze, while the rim and reflection stay.
  brush.fill(ellipse(0, 0, 0.1, high), { colour: DARK });
  brush.fill(ellipse(0.006 + look, 0.012, 0.078, high * 0.78), { colour: WHITE });
  brush.fill(ellipse(0.012 + look, 0.014, 0.064, high * 0.74), { colour: mix(iris, DARK, 0.35), to: iris });
  brush.fill(ellipse(0.014 + look, 0.01, 0.034, high * 0.45), { colour: DARK });
  brush.fill(ellipse(0.026 * side, -high * 0.34, 0.028, 0.032), { colour: WHITE });
  if (eyes === 'keen') {
    // Slopes down towards the nose; mirroring gives the other eye the matching slope.
    brush.line([-0.13, -0.13, 0.02, -0.1, 0.1, -0.03], 0.04, DARK);
  } else if (eyes === 'calm') {
    brush.line([-0.11, -0.04, 0, -0.09, 0.11, -0.04], 0.05, DARK);
  }
}

function drawEars(brush: Brush, looks: Looks): void {
  const wide = 0.5 * looks.build;
  const inner = mix(looks.belly, looks.accent, 0.35);
  // A tuft is a single symbol on top of the head, so it returns before the loop that draws pairs.
  if (looks.ears === 'tuft') {
    drawToken(at(brush, { x: 0, y: -0.62, size: 0.5 }), looks.token, looks.accent);
    return;
  }
  for (const mirrored of [true, false]) {
    // The shapes below describe a right ear, and the left one is mirrored. The anchor moves with
    // the build, at 0.36 from the middle for a build of 1.
    const ear = at(brush, { x: (mirrored ? -1 : 1) * wide * 0.72, y: -0.36, size: 1, mirrored });
    switch (looks.ears) {
      case 'pointed':
        ear.solid(round('-.2,.06 -.14,-.1 .2,-.5! .26,-.1 .2,.2'), looks.body);
        ear.fill(round('-.08,.02 .15,-.36! .16,.08'), { colour: inner });
        break;
      case 'long':
        ear.solid(round('-.16,.1 -.2,-.4 0,-.86 .2,-.8 .2,-.35 .12,.14'), looks.body);
        ear.fill(round('-.06,0 -.08,-.38 .03,-.7 .11,-.62 .09,-.3 .04,.02'), {
          colour: inner,
        });
        break;
      case 'round':
        ear.solid(ellipse(0.06, -0.08, 0.2), looks.body);
        ear.fill(ellipse(0.06, -0.08, 0.11), { colour: inner });
        break;
      case 'fins':
        ear.solid(round('0,.3 .1,0 .52,-.24! .42,.02 .56,.12! .38,.24 .4,.44!'), looks.second);
        break;
      case 'horns':
        ear.solid(round('-.14,.06 -.02,-.26 .24,-.5! .2,-.14 .1,.1'), looks.accent);
        break;
      case 'antlers':
        ear.solid(limb([-0.04, 0.06, 0.08, -0.26, 0.1, -0.62], 0.11, 0.04), looks.accent);
        ear.solid(limb([0.04, -0.14, 0.24, -0.3, 0.36, -0.5], 0.08, 0.03), looks.accent);
        break;
      case 'feelers':
        ear.solid(limb([-0.1, 0.04, 0.02, -0.3, 0.26, -0.46], 0.06, 0.03), looks.second);
        // Its centre is the feeler's last point, so the two must move together.
        ear.solid(ellipse(0.26, -0.46, 0.085), looks.accent);
        break;
      case 'leaves':
        ear.solid(round('-.14,.08 -.06,-.28 .42,-.5! .4,-.06 .08,.14'), looks.second);
        ear.line([-0.02, 0, 0.12, -0.2, 0.34, -0.42], 0.025, looks.belly);
        break;
    }
  }
}
