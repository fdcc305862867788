/** Finds possible outlines of cards: two long sides, joined by two short ones, in a card's proportions. */
import type { Point, Quad } from '../cards';
import { CARD_SHAPE } from './geometry';
import { slant, type Line } from './lines';
import type { Edges, Scene } from './scene';

export interface Outline {
  /** In the picture's pixels, clockwise from the upper left. */
  readonly corners: Quad;
  readonly middle: Point;
  /** The card's width. */
  readonly size: number;
  /** How much of the outline shows as an edge, from 0 to 1, less what its shape is off. */
  readonly sure: number;
}

export interface Search {
  /** How many of the longest lines are tried. */
  readonly lines: number;
  /** The share of each side that must show as an edge. */
  readonly seen: number;
  /** Least and largest width of a card, as shares of the picture's short side. */
  readonly widths: readonly [number, number];
  /** How much a larger outline goes before a surer one. */
  readonly largeFirst: number;
}

/** The most outlines that are looked at. */
const MOST_OUTLINES = 4000;
/** The smallest and largest ratio of width to height, since tilted cards look narrower or wider. */
const SHAPES = [0.6, 0.92] as const;

/**
 * Where each line meets each other one, by the first line's number and then the other's. There are thousands of pairs and
 * hundreds of thousands of outlines to think of, so these are plain numbers.
 */
interface Meetings {
  readonly lines: number;
  /** How far along the first line, from its own point; not a number where they don't meet near the picture. */
  readonly along: Float32Array;
  /** How many of the first line's pixels before that lie on an edge. */
  readonly edges: Uint16Array;
}

interface Found {
  /** The numbers of its four lines: two long sides, two short ones. */
  readonly sides: readonly [number, number, number, number];
  readonly size: number;
  readonly sure: number;
  readonly rank: number;
}

/** Likeliest first. */
export function* findOutlines({ edges }: Scene, lines: readonly Line[], search: Search): Iterable<Outline> {
  const meetings = meet(lines, edges);
  const found: Found[] = [];
  const keepBest = () => {
    found.sort((p, q) => q.rank - p.rank);
    found.length = Math.min(found.length, MOST_OUTLINES);
  };
  let least = 0;
  for (let a = 1; a < lines.length; a++) {
    for (let b = 0; b < a; b++) {
      if (Math.abs(slant(lines[a]!, lines[b]!)) <= 0.35)
        findBetween(a, b, meetings, edges, search, least, found);
    }
    // A page of cards has many more outlines. Dropping the worst in between saves sorting them all.
    if (found.length < 3 * MOST_OUTLINES) continue;
    keepBest();
    least = found.at(-1)!.rank;
  }
  keepBest();
  const crossing = (line: number, other: number): Point => {
    const { x, y, dx, dy } = lines[line]!;
    const along = meetings.along[line * lines.length + other]!;
    return [(x + along * dx) / edges.scale, (y + along * dy) / edges.scale];
  };
  for (const { sides, size, sure } of found) {
    const [a, b, top, bottom] = sides;
    const corners = upright([crossing(a, top), crossing(b, top), crossing(b, bottom), crossing(a, bottom)]);
    const [[x0, y0], , [x2, y2]] = corners;
    yield { corners, sure, size: size / edges.scale, middle: [(x0 + x2) / 2, (y0 + y2) / 2] };
  }
}

/** The short sides between two long ones: each one's line, length and the share that shows. */
const rungs = { line: new Uint8Array(256), length: new Float32Array(256), seen: new Float32Array(256) };

function findBetween(
  a: number,
  b: number,
  { lines, along, edges }: Meetings,
  { width, height }: Edges,
  { seen, widths, largeFirst }: Search,
  leastRank: number,
  found: Found[],
) {
  const least = widths[0] * Math.min(width, height);
  const most = widths[1] * Math.min(width, height);
  /** The share of a line's part that shows, between where it meets two others. */
  const shown = (line: number, from: number, to: number) => {
    const [p, q] = [line * lines + from, line * lines + to];
    return Math.min(1, (edges[p]! - edges[q]!) / (along[p]! - along[q]!));
  };
  let count = 0;
  for (let line = 0; line < lines; line++) {
    const length = Math.abs(along[line * lines + a]! - along[line * lines + b]!);
    // The negated condition also skips NaN.
    if (!(length >= least && length <= most)) continue;
    const share = shown(line, a, b);
    if (share < seen) continue;
    const [onA, onB] = [along[a * lines + line]!, along[b * lines + line]!];
    for (let at = 0; at < count; at++) {
      const other = rungs.line[at]!;
      const size = (length + rungs.length[at]!) / 2;
      const heights = Math.abs(onA - along[a * lines + other]!) + Math.abs(onB - along[b * lines + other]!);
      const shape = (2 * size) / heights;
      if (shape < SHAPES[0] || shape > SHAPES[1]) continue;
      const one = shown(a, line, other);
      if (one < seen) continue;
      const two = shown(b, line, other);
      if (two < seen) continue;
      const whole = Math.sqrt(Math.sqrt(share * rungs.seen[at]! * one * two));
      const sure = whole - Math.max(0, Math.abs(shape - CARD_SHAPE) - 0.02);
      // A card's art box has the same proportions in landscape, hence larger outlines are preferred.
      if (sure < seen + 0.2) continue;
      const rank = largeFirst ? sure * size ** largeFirst : sure;
      if (rank > leastRank) found.push({ sides: [a, b, line, other], size, sure, rank });
    }
    rungs.line[count] = line;
    rungs.length[count] = length;
    rungs.seen[count++] = share;
  }
}

/** Edge pixels are counted once for each line; the share of any part that shows then costs one subtraction. */
function meet(lines: readonly Line[], edges: Edges): Meetings {
  const { width, height } = edges;
  const reach = Math.ceil(Math.hypot(width, height));
  const meetings = {
    lines: lines.length,
    along: new Float32Array(lines.length ** 2).fill(NaN),
    edges: new Uint16Array(lines.length ** 2),
  };
  lines.forEach((line, number) => {
    const counts = countEdges(line, edges, reach);
    lines.forEach((other, otherNumber) => {
      const sine = slant(line, other);
      if (Math.abs(sine) < 0.85) return;
      const along = ((other.x - line.x) * other.dy - (other.y - line.y) * other.dx) / sine;
      const [x, y] = [line.x + along * line.dx, line.y + along * line.dy];
      // A corner may lie a little outside the picture.
      if (x < -20 || y < -20 || x > width + 20 || y > height + 20) return;
      const at = number * lines.length + otherNumber;
      meetings.along[at] = along;
      meetings.edges[at] = counts[(along + reach) | 0]!;
    });
  });
  return meetings;
}

export function countEdges(
  { x, y, dx, dy }: Line,
  { width, height, across, down }: Edges,
  reach: number,
): Uint16Array {
  const counts = new Uint16Array(2 * reach + 1);
  for (let t = -reach; t < reach; t++) {
    let hit = 0;
    const atX = x + t * dx;
    const atY = y + t * dy;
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
function upright(corners: Quad): Quad {
  const [[x0, y0], [x1, y1], [x2, y2]] = corners;
  const isClockwise = (x1 - x0) * (y2 - y1) >= (y1 - y0) * (x2 - x1);
  const [a, b, c, d] = isClockwise ? corners : ([...corners].reverse() as unknown as Quad);
  return a[1] + b[1] > c[1] + d[1] ? [c, d, a, b] : [a, b, c, d];
}
