/**
 * Outlines that lack their upper or lower side, since the picture ends there or a neighbour lies over it. Next to cards that
 * are known the other three will do: those on a page are about equally large and lie the same way.
 */
import { apart, between, type Point, type Quad } from '../plane';
import { CARD_SHAPE } from './geometry';
import { slant, type Line, type Way } from './lines';
import { countEdges, type Outline } from './outlines';
import type { Edges, Scene } from './scene';

/** The share of each side that must show as an edge, of what lies within the picture. */
const LEAST_SEEN = 0.5;
/** How much narrower or wider than the nearest known card, as a logarithm. */
const MOST_OFF = 0.12;
/** The sine of the angle by which a side may differ from those of the known cards. */
const MOST_TURNED = 0.2;

/** A line that leads the way of the known cards' sides, with its edge pixels counted from its far end on. */
interface Side extends Line {
  readonly counts: Uint16Array;
}

/** A vertical side and its intersection with the horizontal one: `at` is the position on the horizontal side. */
interface Post {
  readonly line: Side;
  readonly at: number;
  readonly along: number;
}

/** Likeliest first, and each the way up that the first known card is. */
export function findThreeSides(
  { edges }: Scene,
  lines: readonly Line[],
  known: readonly Outline[],
): Outline[] {
  const cards = known.map((card) => asSmall(card, edges.scale));
  const widths = cards.map(({ width }) => width);
  const least = Math.min(...widths) * (1 - MOST_OFF);
  const most = Math.max(...widths) * (1 + MOST_OFF);
  const [a, b, c, d] = known[0]!.corners;
  const down = wayFrom(between(a, b, 0.5), between(d, c, 0.5));
  const uprights = sidesAlong(down, lines, edges);

  const found: Outline[] = [];
  for (const level of sidesAlong(wayFrom(between(a, d, 0.5), between(b, c, 0.5)), lines, edges)) {
    const posts = uprights
      .map((line): Post => ({ line, at: meeting(level, line), along: meeting(line, level) }))
      .sort((one, other) => one.at - other.at);
    posts.forEach((left, number) => {
      for (const right of posts.slice(number + 1)) {
        const width = right.at - left.at;
        if (width > most) break;
        if (width < least) continue;
        // The level side is the card's upper one, or its lower one.
        for (const way of [1, -1]) {
          const outline = outlineOn(level, left, right, { way, down, cards, edges });
          if (outline) found.push(outline);
        }
      }
    });
  }
  return found.sort((one, other) => other.sure - one.sure);
}

type KnownCard = ReturnType<typeof asSmall>;

/** In the small copy's pixels. */
const asSmall = ({ corners: [a, b, c, d], middle: [x, y] }: Outline, scale: number) => ({
  middle: [x * scale, y * scale] as const,
  width: ((apart(a, b) + apart(c, d)) / 2) * scale,
  shape: (apart(a, b) + apart(c, d)) / (apart(b, c) + apart(d, a)),
});

interface Surroundings {
  /** 1 where the card lies below its level side, -1 where it lies above. */
  readonly way: number;
  readonly down: Way;
  readonly cards: readonly KnownCard[];
  readonly edges: Edges;
}

function outlineOn(
  level: Side,
  left: Post,
  right: Post,
  { way, down, cards, edges }: Surroundings,
): Outline | undefined {
  const width = right.at - left.at;
  const [x, y] = pointOn(level, (left.at + right.at) / 2);
  const half = (way * width) / CARD_SHAPE / 2;
  const middle: Point = [x + half * down.dx, y + half * down.dy];
  if (!isWithin(middle, edges)) return undefined;
  const like = cards.reduce((best, card) =>
    apart(card.middle, middle) < apart(best.middle, middle) ? card : best,
  );
  const off = Math.abs(Math.log(width / like.width));
  if (off > MOST_OFF || apart(like.middle, middle) < 0.7 * width) return undefined;

  const height = (way * width) / like.shape;
  const [top, bottom] = [Math.min(0, height), Math.max(0, height)];
  const posts = [left, right].map(({ line, along }) => shown(line, along + top, along + bottom, edges));
  if (Math.min(...posts) < LEAST_SEEN) return undefined;
  const share = shown(level, left.at, right.at, edges);
  if (share < LEAST_SEEN) return undefined;

  const corner = ({ line, along }: Post, end: number): Point => {
    const [u, v] = pointOn(line, along + end);
    return [u / edges.scale, v / edges.scale];
  };
  const corners: Quad = [corner(left, top), corner(right, top), corner(right, bottom), corner(left, bottom)];
  return {
    corners,
    middle: between(corners[0], corners[2], 0.5),
    size: width / edges.scale,
    sure: Math.cbrt(share * posts[0]! * posts[1]!) - off,
  };
}

const pointOn = ({ x, y, dx, dy }: Line, along: number): Point => [x + along * dx, y + along * dy];

const isWithin = ([x, y]: Point, { width, height }: Edges): boolean =>
  x > 1 && y > 1 && x < width - 1 && y < height - 1;

const reachOf = ({ width, height }: Edges): number => Math.ceil(Math.hypot(width, height));

/** The share of the line's part that lies on an edge, of what the picture has of it; 0 when that isn't even half. */
function shown(line: Side, from: number, to: number, edges: Edges): number {
  let [first, last] = [from, to];
  while (first < last && !isWithin(pointOn(line, first), edges)) first += 4;
  while (first < last && !isWithin(pointOn(line, last), edges)) last -= 4;
  if (last - first < (to - from) / 2) return 0;
  const reach = reachOf(edges);
  const count = line.counts[(last + reach) | 0]! - line.counts[(first + reach) | 0]!;
  return Math.min(1, count / (last - first));
}

/** The lines that lead about that way, all of them forwards. */
const sidesAlong = (way: Way, lines: readonly Line[], edges: Edges): Side[] =>
  lines
    .filter((line) => Math.abs(slant(line, way)) < MOST_TURNED)
    .map((line) => {
      const sign = Math.sign(line.dx * way.dx + line.dy * way.dy);
      const forwards = { ...line, dx: line.dx * sign, dy: line.dy * sign };
      return { ...forwards, counts: countEdges(forwards, edges, reachOf(edges)) };
    });

/** How far along the first line the other one crosses it. */
const meeting = (line: Line, other: Line): number =>
  ((other.x - line.x) * other.dy - (other.y - line.y) * other.dx) / slant(line, other);

function wayFrom(from: Point, to: Point): Way {
  const length = apart(from, to);
  return { dx: (to[0] - from[0]) / length, dy: (to[1] - from[1]) / length };
}
