/**
 * A measured card as eight lines: the outer line of a side lies on the card's cut edge, the inner one on the inside edge
 * of its printed border. Lengths are millimetres; the card's top left corner is the origin, and y grows downwards.
 */
import {
  CARD_H,
  CARD_W,
  isHorizontal,
  lineLength,
  SIDES,
  type MeasuredEdge,
  type Side,
} from '@platform/vision/centering';

export { CARD_H, CARD_W, isHorizontal, lineLength, SIDES, type MeasuredEdge, type Side };

export type LineId = `${'outer' | 'inner'}_${Side}`;

export const LINE_IDS: readonly LineId[] = [
  ...SIDES.map((side) => `outer_${side}` as const),
  ...SIDES.map((side) => `inner_${side}` as const),
];

/** Where a line runs across its side, at its start (the left or upper end) and at its other end. */
interface Line {
  readonly a: number;
  readonly b: number;
}
export type LineSet = Readonly<Record<LineId, Line>>;

/**
 * Which two borders are held against each other: left with right, top with bottom, and for some cards across a corner.
 */
export type Axis = 'lr' | 'tb' | 'lb' | 'tr';
export type CardLayout = 'standard' | 'ereader';

export interface SideFlags {
  readonly doubt: boolean;
  /** The edge moved while the card was held. */
  readonly unstable: boolean;
  readonly missing: boolean;
  /** The user moved a line of the side, or confirmed it. */
  readonly edited: boolean;
}
export type FaceFlags = Readonly<Record<Side, SideFlags>>;
export type MissingMap = Readonly<Record<Side, boolean>>;

export const sideOf = (id: LineId): Side => id.slice(6) as Side;
export const isOuter = (id: LineId): boolean => id.startsWith('outer_');
/** How far the card reaches across a side's lines. */
const extent = (side: Side): number => (isHorizontal(side) ? CARD_H : CARD_W);
const isFarSide = (side: Side): boolean => side === 'right' || side === 'bottom';

/** The line's place across its side, `station` millimetres from its start. */
export const lineAt = ({ a, b }: Line, side: Side, station: number): number =>
  a + ((b - a) * station) / lineLength(side);

export const perSide = <Value>(valueOf: (side: Side, index: number) => Value): Record<Side, Value> =>
  Object.fromEntries(SIDES.map((side, index) => [side, valueOf(side, index)])) as Record<Side, Value>;

const outerLine = (side: Side): Line => {
  const at = isFarSide(side) ? extent(side) : 0;
  return { a: at, b: at };
};

export const outerLinesDefault = (): Pick<LineSet, `outer_${Side}`> => ({
  outer_top: outerLine('top'),
  outer_right: outerLine('right'),
  outer_bottom: outerLine('bottom'),
  outer_left: outerLine('left'),
});

/** About the width of most cards' borders, at which a line starts when no border was found. */
const USUAL_BORDER = 3;

export function innerLineFromEdge(
  side: Side,
  edge: Pick<MeasuredEdge, 'widthStart' | 'widthEnd'> | null,
): Line {
  const { widthStart, widthEnd } = edge ?? { widthStart: USUAL_BORDER, widthEnd: USUAL_BORDER };
  return isFarSide(side)
    ? { a: extent(side) - widthStart, b: extent(side) - widthEnd }
    : { a: widthStart, b: widthEnd };
}

/** The lines of a fresh measurement, whose outer ones lie on the cut edges. */
export function linesFromEdges(
  edges: readonly (Pick<MeasuredEdge, 'widthStart' | 'widthEnd'> | null)[],
): LineSet {
  const inner = (side: Side) => innerLineFromEdge(side, edges[SIDES.indexOf(side)] ?? null);
  return {
    ...outerLinesDefault(),
    inner_top: inner('top'),
    inner_right: inner('right'),
    inner_bottom: inner('bottom'),
    inner_left: inner('left'),
  };
}

/** The border's width in the middle of the side; zero or less where its lines touch or cross. */
export function midWidth(lines: LineSet, side: Side): number {
  const middle = lineLength(side) / 2;
  const width = lineAt(lines[`inner_${side}`], side, middle) - lineAt(lines[`outer_${side}`], side, middle);
  return isFarSide(side) ? -width : width;
}

const AXIS_SIDES: Readonly<Record<Axis, readonly [Side, Side]>> = {
  lr: ['left', 'right'],
  tb: ['top', 'bottom'],
  lb: ['left', 'bottom'],
  tr: ['top', 'right'],
};
const LABELS: Readonly<Record<Axis, string>> = { lr: 'L/R', tb: 'T/B', lb: 'L/B', tr: 'T/R' };
const LAYOUT_AXES: Readonly<Record<CardLayout, readonly [Axis, Axis]>> = {
  standard: ['lr', 'tb'],
  ereader: ['lb', 'tr'],
};

export const axisSides = (axis: Axis): readonly [Side, Side] => AXIS_SIDES[axis];
export const axisLabel = (axis: Axis): string => LABELS[axis];
export const layoutAxes = (layout: CardLayout): readonly [Axis, Axis] => LAYOUT_AXES[layout];

export type AxisRatio = readonly [larger: number, smaller: number];

/** Whole percents, whichever side has the larger share; null where a border isn't known. */
export function axisRatio(lines: LineSet, axis: Axis, missing: MissingMap): AxisRatio | null {
  const [first, second] = axisSides(axis);
  if (missing[first] || missing[second]) return null;
  const [one, other] = [midWidth(lines, first), midWidth(lines, second)];
  if (!(one > 0 && other > 0 && Number.isFinite(one + other))) return null;
  const larger = largerShare(one, other);
  return [larger, 100 - larger];
}

/** In whole percents. A share that is just half a percent comes out of the division a hair below or above it. */
export const largerShare = (one: number, other: number): number =>
  Math.round(Number(((100 * Math.max(one, other)) / (one + other)).toFixed(9)));

/** Against the side's own outer line: 0 where the border is as wide at both ends. */
export function innerAngleDeg(lines: LineSet, side: Side): number {
  const inner = lines[`inner_${side}`];
  const outer = lines[`outer_${side}`];
  return (Math.atan((inner.b - inner.a - (outer.b - outer.a)) / lineLength(side)) * 180) / Math.PI;
}

export const linesEqual = (one: LineSet, other: LineSet): boolean =>
  LINE_IDS.every((id) => one[id].a === other[id].a && one[id].b === other[id].b);

/** How far the image reaches beyond the card, in millimetres. Lines can't be moved further. */
interface Bounds {
  readonly marginMm: number;
}

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/** Moves the whole line across its side, as far as the image reaches. */
export function translateLine(lines: LineSet, id: LineId, shift: number, { marginMm }: Bounds): LineSet {
  const { a, b } = lines[id];
  const most = extent(sideOf(id)) + marginMm;
  const low = Math.min(0, -marginMm - Math.min(a, b));
  const high = Math.max(0, most - Math.max(a, b));
  const by = clamp(shift, low, high);
  return { ...lines, [id]: { a: a + by, b: b + by } };
}

/** Where the handles sit on a line, as parts of its length. */
export const handleStations = { start: 0.16, end: 0.84, centre: 0.5 } as const;
type LineEnd = 'start' | 'end';

/** Turns the line about its other end, so that it passes through `position` at the handle of this one. */
export function moveLineEnd(
  lines: LineSet,
  id: LineId,
  end: LineEnd,
  position: number,
  { marginMm }: Bounds,
): LineSet {
  const { a, b } = lines[id];
  const [low, high] = [-marginMm, extent(sideOf(id)) + marginMm];
  const station = handleStations[end];
  const moved =
    end === 'start'
      ? { a: clamp((position - b * station) / (1 - station), low, high), b }
      : { a, b: clamp((position - a * (1 - station)) / station, low, high) };
  return { ...lines, [id]: moved };
}

export const isAmber = ({ doubt, unstable, missing, edited }: SideFlags): boolean =>
  !edited && (doubt || unstable || missing);

export const flagsAreUncertain = (flags: FaceFlags): boolean => SIDES.some((side) => isAmber(flags[side]));

/** A border that the user has placed by hand is no longer missing. */
export const missingMap = (flags: FaceFlags): MissingMap =>
  perSide((side) => flags[side].missing && !flags[side].edited);

const layoutIn = (value: unknown): CardLayout => (value === 'ereader' ? 'ereader' : 'standard');

/** Reads the layout of a stored face, which may hold anything. */
export const faceLayout = (face: { layout?: unknown } | null | undefined): CardLayout =>
  layoutIn(face?.layout);
export const faceDetectedLayout = (face: { detectedLayout?: unknown } | null | undefined): CardLayout =>
  layoutIn(face?.detectedLayout);
