/** The lines of a face as they are drawn, on the screen and in exported pictures. */
import { median } from '@platform/vision/centering';
import {
  isAmber,
  isHorizontal,
  isOuter,
  LINE_IDS,
  lineAt,
  lineLength,
  sideOf,
  SIDES,
  type FaceFlags,
  type LineId,
  type LineSet,
  type Side,
} from './geometry';

export const LINE_STROKE = 2;
export const LINE_HALO_STROKE = 4;
export const AMBER_DASH = [7, 5] as const;

/** Where the picture of a face stands: the length of one of its pixels, and its corner. */
export interface Placement {
  readonly fit: number;
  readonly ox: number;
  readonly oy: number;
}

/** From the card's millimetres to the screen; `scale`, `tx` and `ty` are what the user has zoomed and moved. */
export interface EditorTransform extends Placement {
  readonly pxPerMm: number;
  readonly marginMm: number;
  readonly scale: number;
  readonly tx: number;
  readonly ty: number;
}

type Face = Pick<EditorTransform, 'pxPerMm' | 'marginMm'>;

export const makeTransform = (
  placement: Placement,
  { pxPerMm, marginMm }: Face,
  { scale, tx, ty } = { scale: 1, tx: 0, ty: 0 },
): EditorTransform => ({ ...placement, pxPerMm, marginMm, scale, tx, ty });

export const mmToScreenX = (to: EditorTransform, x: number): number =>
  to.tx + to.scale * (to.ox + to.fit * (x + to.marginMm) * to.pxPerMm);
export const mmToScreenY = (to: EditorTransform, y: number): number =>
  to.ty + to.scale * (to.oy + to.fit * (y + to.marginMm) * to.pxPerMm);

/** A line's point, `station` millimetres from its start, on the screen. */
export function pointOnLine(to: EditorTransform, lines: LineSet, id: LineId, station: number) {
  const side = sideOf(id);
  const across = lineAt(lines[id], side, station);
  const [x, y] = isHorizontal(side) ? [station, across] : [across, station];
  return { x: mmToScreenX(to, x), y: mmToScreenY(to, y) };
}

export type LineGroup = 'outer' | 'inner' | 'amber';

/** The colour group of a line. On a doubtful side the inner line is highlighted, since it is usually the wrong one. */
export const lineGroup = (id: LineId, flags: FaceFlags): LineGroup =>
  isOuter(id) ? 'outer' : isAmber(flags[sideOf(id)]) ? 'amber' : 'inner';

/** The four lines of a kind end where they meet. */
export function lineSpan(id: LineId, lines: LineSet): readonly [from: number, to: number] {
  const side = sideOf(id);
  const kind = isOuter(id) ? 'outer' : 'inner';
  const ends: readonly Side[] = isHorizontal(side) ? ['left', 'right'] : ['top', 'bottom'];
  const [from, to] = ends.map((end) => crossingStation(lines, id, `${kind}_${end}`));
  return [from!, to!];
}

/** How far along a line another one crosses it. */
function crossingStation(lines: LineSet, id: LineId, other: LineId): number {
  const [along, across] = [lines[id], lines[other]];
  const [length, otherLength] = [lineLength(sideOf(id)), lineLength(sideOf(other))];
  const slope = (along.b - along.a) / length;
  const otherSlope = (across.b - across.a) / otherLength;
  return (across.a + otherSlope * along.a) / (1 - slope * otherSlope);
}

/** The lines of a group as one path. */
export function buildLinesPath(
  group: LineGroup,
  lines: LineSet,
  flags: FaceFlags,
  to: EditorTransform,
): string {
  let path = '';
  for (const id of LINE_IDS) {
    if (lineGroup(id, flags) !== group) continue;
    const [from, end] = lineSpan(id, lines).map((station) => pointOnLine(to, lines, id, station));
    path += `M${from!.x.toFixed(2)} ${from!.y.toFixed(2)}L${end!.x.toFixed(2)} ${end!.y.toFixed(2)}`;
  }
  return path;
}

/** The brightness above which what lies around a card needs dark lines. */
export const TONE_CROSSOVER_L = 0.32;
export type LineTone = 'white' | 'dark';

const LINEAR = Float64Array.from({ length: 256 }, (_, value) => {
  const c = value / 255;
  return c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
});

export interface ToneSample {
  /** Red, green, blue and opacity, row by row. */
  readonly pixels: ArrayLike<number>;
  readonly width: number;
  readonly height: number;
  readonly pxPerMm: number;
  readonly marginMm: number;
}

function luminanceAt({ pixels, width, height, pxPerMm, marginMm }: ToneSample, x: number, y: number) {
  const [column, row] = [x, y].map((mm) => Math.round((mm + marginMm) * pxPerMm)) as [number, number];
  if (column < 0 || row < 0 || column >= width || row >= height) return null;
  const at = (row * width + column) * 4;
  return (
    0.2126 * LINEAR[pixels[at]!]! + 0.7152 * LINEAR[pixels[at + 1]!]! + 0.0722 * LINEAR[pixels[at + 2]!]!
  );
}

function middleOf(values: readonly (number | null)[]): number | null {
  const known = values.filter((value) => value !== null);
  return known.length > 0 ? median(known) : null;
}

/** Millimetres from the cut edge. */
const DEPTHS = [0.6, 0.95, 1.3, 1.65, 2];
const FIRST_STATION = 8;
const STATION_STEP = 2;
const KEEP_OFF = 0.3;

/** The usual brightness just outside a cut edge, and just inside it where the photo ends at the card. */
export function sideBands(sample: ToneSample, lines: LineSet, side: Side) {
  const [outer, inner] = [lines[`outer_${side}`], lines[`inner_${side}`]];
  const out = side === 'top' || side === 'left' ? -1 : 1;
  const [outside, inside]: (number | null)[][] = [[], []];
  for (let at = FIRST_STATION; at <= lineLength(side) - FIRST_STATION; at += STATION_STEP) {
    const edge = lineAt(outer, side, at);
    const width = (edge - lineAt(inner, side, at)) * out;
    const deepest = width > 0.6 ? Math.min(2, width - KEEP_OFF) : 2;
    const look = (across: number) =>
      isHorizontal(side) ? luminanceAt(sample, at, across) : luminanceAt(sample, across, at);
    for (const depth of DEPTHS) {
      outside!.push(look(edge + depth * out));
      if (depth <= deepest + 1e-9) inside!.push(look(edge - depth * out));
    }
  }
  return { outside: middleOf(outside!), inside: middleOf(inside!) };
}

/** Light lines vanish on a light table, and dark ones on a dark one. */
export function pickOuterLineTone(sample: ToneSample, lines: LineSet): LineTone {
  const around = SIDES.map((side) => {
    const { outside, inside } = sideBands(sample, lines, side);
    return outside ?? inside;
  });
  return (middleOf(around) ?? 0) > TONE_CROSSOVER_L ? 'dark' : 'white';
}
