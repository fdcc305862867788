/** What could be a card's outline: two long sides, joined by two short ones, in a card's proportions. */
import type { Point } from '../cards';
import { CARD_SHAPE, type Corners } from './geometry';
import { slant, type Line } from './lines';
import type { Edges, Scene } from './scene';

export interface Outline {
  /** In the picture's pixels, clockwise from the upper left. */
  readonly corners: Corners;
  readonly middle: Point;
  /** The card's width. */
  readonly size: number;
  /** How much of the outline shows as an edge, from 0 to 1, less what its shape is off. */
  readonly sure: number;
}

export interface Search {
  /** So many of the longest lines are tried. */
  readonly lines: number;
  /** The share of each side that must show as an edge. */
  readonly seen: number;
  /** Least and largest width of a card, as shares of the picture's short side. */
  readonly widths: readonly [number, number];
  /** How much a larger outline goes before a surer one. */
  readonly largeFirst: number;
}

/** More are never looked at. */
const MOST_OUTLINES = 4000;
/** How far a card may lean away, in its width by its height. */
const SHAPES = [0.6, 0.92] as const;

/** Where one line meets another. */
interface Meeting {
  /** How far along the line, from its own point. */
  readonly t: number;
  /** How many of its pixels before that lie on an edge. */
  readonly edge: number;
  readonly point: Point;
}

/** One short side, between two long ones. */
interface Rung {
  readonly one: Meeting;
  readonly other: Meeting;
  readonly length: number;
  readonly seen: number;
}

interface Found {
  readonly top: Rung;
  readonly bottom: Rung;
  readonly size: number;
  readonly sure: number;
  readonly rank: number;
}

/** Likeliest first. */
export function* findOutlines({ edges }: Scene, lines: readonly Line[], search: Search): Iterable<Outline> {
  const meetings = lines.map((line) => meetingsOn(line, lines, edges));
  const found: Found[] = [];
  for (let a = 1; a < lines.length; a++) {
    for (let b = 0; b < a; b++) {
      if (Math.abs(slant(lines[a]!, lines[b]!)) <= 0.35) findBetween(a, b, meetings, edges, search, found);
    }
  }
  found.sort((p, q) => q.rank - p.rank);
  for (const { top, bottom, size, sure } of found.slice(0, MOST_OUTLINES)) {
    const corners = upright([top.one.point, top.other.point, bottom.other.point, bottom.one.point]);
    const [[x0, y0], , [x2, y2]] = corners;
    yield { corners, sure, size: size / edges.scale, middle: [(x0 + x2) / 2, (y0 + y2) / 2] };
  }
}

function findBetween(
  a: number,
  b: number,
  meetings: readonly (Meeting | undefined)[][],
  { width, height }: Edges,
  { seen, widths, largeFirst }: Search,
  found: Found[],
) {
  const [least, most] = widths.map((share) => share * Math.min(width, height)) as [number, number];
  const rungs: Rung[] = [];
  for (let line = 0; line < meetings.length; line++) {
    const [from, to] = [meetings[line]![a], meetings[line]![b]];
    const [one, other] = [meetings[a]![line], meetings[b]![line]];
    if (!from || !to || !one || !other) continue;
    const length = Math.abs(from.t - to.t);
    if (length < least || length > most) continue;
    const rung = { one, other, length, seen: shareSeen(from, to) };
    if (rung.seen < seen) continue;
    for (const before of rungs) {
      const size = (length + before.length) / 2;
      const shape = (2 * size) / (Math.abs(one.t - before.one.t) + Math.abs(other.t - before.other.t));
      if (shape < SHAPES[0] || shape > SHAPES[1]) continue;
      const sides = [shareSeen(one, before.one), shareSeen(other, before.other)] as const;
      if (sides[0] < seen || sides[1] < seen) continue;
      const whole = (rung.seen * before.seen * sides[0] * sides[1]) ** 0.25;
      const sure = whole - Math.max(0, Math.abs(shape - CARD_SHAPE) - 0.02);
      // Its art box has the card's own shape, on its side: hence the larger first.
      if (sure >= seen + 0.2)
        found.push({ top: rung, bottom: before, size, sure, rank: sure * size ** largeFirst });
    }
    rungs.push(rung);
  }
}

const shareSeen = (p: Meeting, q: Meeting) => Math.min(1, (p.edge - q.edge) / (p.t - q.t));

/**
 * Where the line meets each other one. The edge pixels along it are counted once, so that the share of any part of it
 * that shows costs one subtraction.
 */
function meetingsOn(line: Line, lines: readonly Line[], edges: Edges): (Meeting | undefined)[] {
  const { x, y, dx, dy } = line;
  const { width, height, scale } = edges;
  const reach = Math.ceil(Math.hypot(width, height));
  const counts = countEdges(line, edges, reach);
  return lines.map((other) => {
    const sine = slant(line, other);
    if (Math.abs(sine) < 0.85) return undefined;
    const t = ((other.x - x) * other.dy - (other.y - y) * other.dx) / sine;
    const [atX, atY] = [x + t * dx, y + t * dy];
    // A corner may lie a little outside the picture.
    if (atX < -20 || atY < -20 || atX > width + 20 || atY > height + 20) return undefined;
    return { t, edge: counts[(t + reach) | 0]!, point: [atX / scale, atY / scale] };
  });
}

function countEdges(
  { x, y, dx, dy }: Line,
  { width, height, across, down }: Edges,
  reach: number,
): Uint16Array {
  const counts = new Uint16Array(2 * reach + 1);
  for (let t = -reach; t < reach; t++) {
    let hit = 0;
    const [atX, atY] = [x + t * dx, y + t * dy];
    if (atX > 1 && atY > 1 && atX < width - 1 && atY < height - 1) {
      for (let side = -0.7; side < 1 && !hit; side += 0.7) {
        const at = ((atY + side * dx) | 0) * width + ((atX - side * dy) | 0);
        const along = Math.abs(across[at]! * dx + down[at]! * dy);
        if (Math.abs(across[at]! * dy - down[at]! * dx) > Math.max(14, 4 * along)) hit = 1;
      }
    }
    counts[t + reach + 1] = counts[t + reach]! + hit;
  }
  return counts;
}

/** Clockwise, and beginning at the upper left. */
function upright(corners: Corners): Corners {
  const [[x0, y0], [x1, y1], [x2, y2]] = corners;
  const isClockwise = (x1 - x0) * (y2 - y1) >= (y1 - y0) * (x2 - x1);
  const [a, b, c, d] = isClockwise ? corners : ([...corners].reverse() as unknown as Corners);
  return a[1] + b[1] > c[1] + d[1] ? [c, d, a, b] : [a, b, c, d];
}
