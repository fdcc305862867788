/** Where the editor's handles lie, what a finger moves, and what the loupe shows. Lengths are the screen's pixels. */
import { windowSize } from '@platform/windowSize';
import { PORTRAIT_LOCK_MAX_SHORT_SIDE_DP } from '@app/config/screen';
import {
  mmToScreenX,
  mmToScreenY,
  pointOnLine,
  type EditorTransform,
  type Placement,
} from '@app/lib/centering/drawnLines';
import {
  handleStations,
  isHorizontal,
  isOuter,
  LINE_IDS,
  lineAt,
  lineLength,
  moveLineEnd,
  sideOf,
  translateLine,
  type LineId,
  type LineSet,
} from '@app/lib/centering/geometry';

export interface Point {
  readonly x: number;
  readonly y: number;
}
export interface Size {
  readonly width: number;
  readonly height: number;
}

type HandleKind = 'start' | 'end' | 'centre';
const HANDLE_KINDS: readonly HandleKind[] = ['centre', 'start', 'end'];

export interface Handle {
  readonly line: LineId;
  readonly kind: HandleKind;
}

const { width: screenWidth, height: screenHeight } = windowSize.current;
/** Handles are larger on a tablet. */
const HANDLE_SCALE = Math.min(screenWidth, screenHeight) >= PORTRAIT_LOCK_MAX_SHORT_SIDE_DP ? 1.25 : 1;

export const HANDLE_DOT_R = 6 * HANDLE_SCALE;
export const HANDLE_RING_STROKE = 3 * HANDLE_SCALE;
/** The radius of the handle about which the line turns. */
export const HANDLE_PIVOT_R = 10 * HANDLE_SCALE;
const PILL = { length: 36 * HANDLE_SCALE, thick: 16 * HANDLE_SCALE };
/** The marks on a pill: half their width, how high they rise, and how far from its middle they begin. */
const CHEVRON = { half: PILL.thick / 4, rise: (PILL.thick * 5) / 24, gap: PILL.thick / 12 };
/** The pills of a border's two lines stand back to back, so that both can be taken. */
const HANDLE_CENTRE_OFFSET = PILL.thick / 2 - 1;
const HANDLE_PICK_RADIUS = 22 * HANDLE_SCALE;

export const MIN_SCALE = 1;
export const MAX_SCALE = 6;
/** The line moves a third as far as the finger, which is thicker than a border is exact. */
const DRAG_GAIN = 1 / 3;

export const LOUPE_R = 60;
const LOUPE_GAP = 45;
const LOUPE_ZOOM = 4;

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/** The whole picture, as large as the room allows and in its middle. */
export function containFit(image: Size, room: Size): Placement {
  const fit = Math.max(0.001, Math.min(room.width / image.width, room.height / image.height));
  return {
    fit,
    ox: (room.width - image.width * fit) / 2,
    oy: (room.height - image.height * fit) / 2,
  };
}

export function handlePoint({ line, kind }: Handle, lines: LineSet, to: EditorTransform): Point {
  const side = sideOf(line);
  const point = pointOnLine(to, lines, line, handleStations[kind] * lineLength(side));
  if (kind !== 'centre') return point;
  const outwards = side === 'top' || side === 'left' ? -1 : 1;
  const off = (isOuter(line) ? outwards : -outwards) * HANDLE_CENTRE_OFFSET;
  return isHorizontal(side) ? { x: point.x, y: point.y + off } : { x: point.x + off, y: point.y };
}

/** The nearest handle within a finger's reach. */
export function pickHandle(at: Point, lines: LineSet, to: EditorTransform): Handle | null {
  let picked: Handle | null = null;
  let nearest = HANDLE_PICK_RADIUS;
  for (const line of LINE_IDS) {
    for (const kind of HANDLE_KINDS) {
      const point = handlePoint({ line, kind }, lines, to);
      const away = Math.hypot(point.x - at.x, point.y - at.y);
      if (away < nearest) [picked, nearest] = [{ line, kind }, away];
    }
  }
  return picked;
}

/** The lines after the finger has travelled this far from where it took the handle. */
export function dragged(lines: LineSet, { line, kind }: Handle, travel: Point, to: EditorTransform): LineSet {
  const side = sideOf(line);
  const perMm = to.scale * to.fit * to.pxPerMm;
  const shift = ((isHorizontal(side) ? travel.y : travel.x) / perMm) * DRAG_GAIN;
  if (kind === 'centre') return translateLine(lines, line, shift, to);
  const before = lineAt(lines[line], side, handleStations[kind] * lineLength(side));
  return moveLineEnd(lines, line, kind, before + shift, to);
}

export interface View {
  readonly scale: number;
  readonly tx: number;
  readonly ty: number;
}
export const WHOLE: View = { scale: 1, tx: 0, ty: 0 };

/** Keeps the enlarged picture over the room, and a small one in its middle. */
export function clampView(
  { scale, tx, ty }: View,
  { fit, ox, oy }: Placement,
  image: Size,
  room: Size,
): View {
  const axis = (shift: number, offset: number, length: number, space: number) => {
    const drawn = length * fit * scale;
    const start = offset * scale + shift;
    const kept = drawn <= space ? (space - drawn) / 2 : clamp(start, space - drawn, 0);
    return kept - offset * scale;
  };
  return {
    scale,
    tx: axis(tx, ox, image.width, room.width),
    ty: axis(ty, oy, image.height, room.height),
  };
}

/** Zooms so that the point under the fingers stays there. */
export function zoomAround(view: View, from: Point, at: Point, factor: number): View {
  const scale = clamp(view.scale * factor, MIN_SCALE, MAX_SCALE);
  const grown = scale / view.scale;
  return { scale, tx: at.x - (from.x - view.tx) * grown, ty: at.y - (from.y - view.ty) * grown };
}

/** Above the finger, or beside it where there is no room. */
export function loupeCentre(finger: Point, room: Size): Point {
  const reach = LOUPE_R + LOUPE_GAP;
  const inside = (value: number, length: number) =>
    clamp(value, LOUPE_R, Math.max(LOUPE_R, length - LOUPE_R));
  if (finger.y - reach >= LOUPE_R) return { x: inside(finger.x, room.width), y: finger.y - reach };
  const aside = finger.x > room.width / 2 ? -reach : reach;
  return { x: inside(finger.x + aside, room.width), y: inside(finger.y, room.height) };
}

/** Shows the line at the held handle in the loupe's middle, four times as large. */
export function loupeTransform(
  centre: Point,
  { line, kind }: Handle,
  lines: LineSet,
  to: EditorTransform,
): EditorTransform {
  const focus = pointOnLine(to, lines, line, handleStations[kind] * lineLength(sideOf(line)));
  return {
    ...to,
    scale: to.scale * LOUPE_ZOOM,
    tx: centre.x - (focus.x - to.tx) * LOUPE_ZOOM,
    ty: centre.y - (focus.y - to.ty) * LOUPE_ZOOM,
  };
}

const round = (value: number) => value.toFixed(2);

export const circlePath = ({ x, y }: Point, radius: number): string =>
  `M${round(x - radius)} ${round(y)}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`;

/** A pill along the line with two marks that point across it. */
export function pillPaths(line: LineId, { x, y }: Point): { pill: string; marks: string } {
  const [long, half] = [(PILL.length - PILL.thick) / 2, PILL.thick / 2];
  const isLevel = isHorizontal(sideOf(line));
  const at = (along: number, across: number) =>
    isLevel ? `${round(x + along)} ${round(y + across)}` : `${round(x + across)} ${round(y + along)}`;
  const turn = isLevel ? 1 : 0;
  const arc = (along: number, across: number) => `A${half} ${half} 0 0 ${turn} ${at(along, across)}`;
  const pill = `M${at(-long, -half)}L${at(long, -half)}${arc(long, half)}L${at(-long, half)}${arc(-long, -half)}Z`;
  const { half: wide, rise, gap } = CHEVRON;
  const mark = (way: 1 | -1) =>
    `M${at(-wide, gap * way)}L${at(0, (gap + rise) * way)}L${at(wide, gap * way)}`;
  return { pill, marks: mark(1) + mark(-1) };
}

/** The picture's own corner and size on the screen. */
export function pictureBox(to: EditorTransform, image: Size) {
  const perPixel = to.scale * to.fit;
  return {
    x: mmToScreenX(to, -to.marginMm),
    y: mmToScreenY(to, -to.marginMm),
    width: image.width * perPixel,
    height: image.height * perPixel,
  };
}
