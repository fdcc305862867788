/** The readout of a measured face: its ratios and angles as texts, and how good each of them is. */
import {
  axisLabel,
  axisRatio,
  innerAngleDeg,
  layoutAxes,
  missingMap,
  perSide,
  SIDES,
  type Axis,
  type AxisRatio,
  type CardLayout,
  type FaceFlags,
  type LineSet,
  type MissingMap,
  type Side,
} from './geometry';

export const BAND_NEUTRAL = 0;
export const BAND_GOOD = 1;
export const BAND_WARN = 2;
export const BAND_BAD = 3;
export type Band = typeof BAND_NEUTRAL | typeof BAND_GOOD | typeof BAND_WARN | typeof BAND_BAD;

/** The larger share of an axis, in percent. */
export const RATIO_WARN_AT = 56;
export const RATIO_BAD_AT = 65;
/** Degrees. */
export const ANGLE_WARN_AT = 0.3;
export const ANGLE_BAD_AT = 1;

/** Stands for a value that couldn't be measured. */
export const EM_DASH = '—';

interface ReadoutCell {
  readonly text: string;
  readonly band: Band;
}

export interface ReadoutSegments {
  /** The two axes of the layout, in its order. */
  readonly ratios: readonly [ReadoutCell, ReadoutCell];
  readonly angles: Readonly<Record<Side, ReadoutCell>>;
}

export function ratioBand(ratio: AxisRatio | null): Band {
  if (!ratio) return BAND_NEUTRAL;
  if (ratio[0] >= RATIO_BAD_AT) return BAND_BAD;
  return ratio[0] >= RATIO_WARN_AT ? BAND_WARN : BAND_GOOD;
}

export function angleBand(angle: number | null): Band {
  if (angle === null || !Number.isFinite(angle)) return BAND_NEUTRAL;
  // Rounded as it is shown, so that equal figures have one colour.
  const size = Number(Math.abs(angle).toFixed(1));
  if (size >= ANGLE_BAD_AT) return BAND_BAD;
  return size >= ANGLE_WARN_AT ? BAND_WARN : BAND_GOOD;
}

export const formatAxis = (ratio: AxisRatio | null, separator = '/'): string =>
  ratio ? ratio.join(separator) : EM_DASH;

function formatAngle(angle: number | null): string {
  if (angle === null || !Number.isFinite(angle)) return EM_DASH;
  const size = Math.abs(angle).toFixed(1);
  const sign = angle < 0 ? '−' : '+';
  return `${Number(size) === 0 ? '' : sign}${size}°`;
}

const angleOf = (lines: LineSet, side: Side, missing: MissingMap): number | null =>
  missing[side] ? null : innerAngleDeg(lines, side);

export function readoutSegments(lines: LineSet, flags: FaceFlags, layout: CardLayout): ReadoutSegments {
  const missing = missingMap(flags);
  const ratioCell = (axis: Axis): ReadoutCell => {
    const ratio = axisRatio(lines, axis, missing);
    return { text: formatAxis(ratio), band: ratioBand(ratio) };
  };
  const [first, second] = layoutAxes(layout);
  return {
    ratios: [ratioCell(first), ratioCell(second)],
    angles: perSide((side) => {
      const angle = angleOf(lines, side, missing);
      return { text: formatAngle(angle), band: angleBand(angle) };
    }),
  };
}

/** Both axes on one line, such as "L/R 55/45  T/B 52/48". */
export function formatRatios(lines: LineSet, flags: FaceFlags, layout: CardLayout): string {
  const { ratios } = readoutSegments(lines, flags, layout);
  return layoutAxes(layout)
    .map((axis, index) => `${axisLabel(axis)} ${ratios[index]!.text}`)
    .join('  ');
}

/** The keys of the sides, as the readout and the exported pictures name them. */
export const SIDE_KEYS: Readonly<Record<Side, string>> = { top: 'T', right: 'R', bottom: 'B', left: 'L' };

export const formatAngles = (lines: LineSet): string =>
  SIDES.map((side) => `${SIDE_KEYS[side]} ${formatAngle(innerAngleDeg(lines, side))}`).join('  ');
