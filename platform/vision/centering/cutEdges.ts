/**
 * Finds a card's four cut edges anew around an outline that is only roughly right: that may lie on the printed frame, on
 * a sleeve or beside the card. Of all straight edges nearby it takes the four that together have a card's own shape.
 */
import { CARD_H, CARD_W } from './card';
import { apart, between, crossing, shapeOf, type Point, type Quad } from '../plane';
import { contrastAcross, findStraightEdges, type StraightEdge } from './straightEdges';
import { cutStrip, type Picture } from './strip';

/** How far beyond the outline and inside it edges are looked for. */
const REACH_MM = 6;
const SAMPLE_MM = 0.1;
const STATIONS = 48;
/** Corners are round, and the ends of a wrong outline lie beside the card. */
const ENDS = 0.1;

/** Usual focal lengths of phone cameras, relative to the picture's longer side. */
const FOCAL_LENGTHS = [0.75, 0.9, 1.1];

interface SideEdge extends StraightEdge {
  readonly from: Point;
  readonly to: Point;
  /** The distance from the outline outwards, in millimetres. */
  readonly out: number;
  /** How different the two sides of the edge are. A sleeve's edge has the same table on both, and so has a weave. */
  readonly contrast: number;
}

export interface CutEdges {
  readonly corners: Quad;
  /** The share of its length that shows, of the side that shows least. */
  readonly support: number;
  /** Between the card and what it lies on, in grey levels, where it is weakest. */
  readonly contrast: number;
  /** How far the shape is from a card's, as a part of it. */
  readonly misshape: number;
  /** The likelier, the higher; only good for comparing. */
  readonly score: number;
  /** Another edge runs close by outside, as a sleeve's does. */
  readonly hasRival: boolean;
  /** The width in pixels of the blurred edges, vertical and horizontal ones; NaN where they are too faint to tell. */
  readonly softness: readonly [upright: number, level: number];
}

type Sides<Value> = readonly [top: Value, right: Value, bottom: Value, left: Value];

export function findCutEdges(picture: Picture, outline: Quad): CutEdges | null {
  const scale = (apart(outline[0], outline[1]) + apart(outline[2], outline[3])) / 2 / CARD_W;
  const found = outline.map((corner, index) =>
    edgesAlong(picture, corner, outline[(index + 1) % 4]!, scale),
  ) as unknown as Sides<SideEdge[]>;
  let best: (Judgement & { sides: Sides<SideEdge> }) | null = null;
  for (const top of found[0]) {
    for (const right of found[1]) {
      for (const bottom of found[2]) {
        for (const left of found[3]) {
          const sides = [top, right, bottom, left] as const;
          const judgement = judge(picture, sides);
          if (judgement && (!best || judgement.score > best.score)) best = { ...judgement, sides };
        }
      }
    }
  }
  if (!best) return null;
  const { sides, ...judgement } = best;
  const softness = sides.map((side) => softnessOf(picture, side));
  return {
    ...judgement,
    hasRival: sides.filter((side, index) => isBesideSleeve(side, found[index]!)).length >= 3,
    softness: [middleOf(softness[1]!, softness[3]!), middleOf(softness[0]!, softness[2]!)],
  };
}

function edgesAlong(picture: Picture, from: Point, to: Point, scale: number): SideEdge[] {
  const length = apart(from, to);
  // The normal that points outwards, since the corners are clockwise.
  const out: Point = [(to[1] - from[1]) / length, (from[0] - to[0]) / length];
  const step = Math.max(SAMPLE_MM * scale, 0.5);
  const depth = Math.round((2 * REACH_MM * scale) / step) + 1;
  const place = (along: number, across: number): Point => {
    const [x, y] = between(from, to, ENDS + along * (1 - 2 * ENDS));
    const away = (across - (depth - 1) / 2) * step;
    return [x + out[0] * away, y + out[1] * away];
  };
  const strip = cutStrip(picture, STATIONS, depth, place);
  const edges = findStraightEdges(strip, {
    reach: Math.max(2, Math.round((0.35 * scale) / step)),
    faintest: 7,
    slant: depth * 0.7,
    distinct: Math.max(3, (0.6 * scale) / step),
    most: 5,
    leastSupport: 0.4,
  });
  return edges.map((edge) => ({
    ...edge,
    from: place(0, edge.start),
    to: place(1, edge.end),
    out: (((edge.start + edge.end - depth + 1) / 2) * step) / scale,
    contrast: contrastAcross(strip, edge, (0.45 * scale) / step, (1.3 * scale) / step),
  }));
}

const CARD_SHAPE = CARD_W / CARD_H;
const MOST_MISSHAPEN = 0.06;
/** Less contrast than this speaks against an edge. */
const FAINT = 12;

type Judgement = Pick<CutEdges, 'corners' | 'support' | 'contrast' | 'misshape' | 'score'>;

function judge(picture: Picture, sides: Sides<SideEdge>): Judgement | null {
  const lines = sides.map(({ from, to }) => [from, to] as const);
  const corners = lines.map((line, index) => crossing(lines[(index + 3) % 4]!, line)) as unknown as Quad;
  if (!corners.flat().every(Number.isFinite)) return null;
  const longSide = Math.max(picture.width, picture.height);
  const middle: Point = [picture.width / 2, picture.height / 2];
  const misshape = Math.min(
    ...FOCAL_LENGTHS.map((focal) => Math.abs(shapeOf(corners, focal * longSide, middle) / CARD_SHAPE - 1)),
  );
  if (!(misshape < MOST_MISSHAPEN)) return null;
  const clear = sides.map(clearness);
  const support = Math.min(...clear);
  const contrast = Math.min(...sides.map((side) => side.contrast));
  const shown = clear.reduce((sum, side) => sum + side, 0) / 4;
  // The printed frame is a card's shape too, or nearly; but then there is a larger one around it.
  const size = Math.log(apart(corners[0], corners[2]) * apart(corners[1], corners[3]));
  const score = shown + 0.5 * support + 0.3 * Math.min(1, contrast / 60) - 12 * misshape + size;
  return { corners, support, contrast, misshape, score };
}

const clearness = ({ support, likeness, contrast }: SideEdge) =>
  support * (0.4 + 0.6 * likeness) * (0.5 + 0.5 * Math.min(1, contrast / FAINT));

function isBesideSleeve(side: SideEdge, all: readonly SideEdge[]): boolean {
  return all.some((other) => {
    const gap = other.out - side.out;
    return gap > 0.8 && gap < 4.5 && other.support * other.likeness > 0.7 && other.strength > 14;
  });
}

const middleOf = (one: number, other: number) =>
  Number.isNaN(one) ? other : Number.isNaN(other) ? one : (one + other) / 2;

/** The width of an edge in pixels: its whole change of colour divided by the steepest change. */
function softnessOf(picture: Picture, { from, to }: SideEdge): number {
  const [STEP, DEPTH] = [0.5, 49];
  const length = apart(from, to);
  const out: Point = [(to[1] - from[1]) / length, (from[0] - to[0]) / length];
  const { stations, colours } = cutStrip(picture, STATIONS, DEPTH, (along, across) => {
    const [x, y] = between(from, to, along);
    const away = (across - (DEPTH - 1) / 2) * STEP;
    return [x + out[0] * away, y + out[1] * away];
  });
  // Along the whole edge grain and cloth cancel out, and only the edge is left.
  const mean = new Float64Array(DEPTH * 3);
  for (let at = 0; at < colours.length; at++) mean[at % mean.length]! += (colours[at]! || 0) / stations;
  const change = (one: number, other: number) =>
    Math.hypot(...[0, 1, 2].map((colour) => mean[one * 3 + colour]! - mean[other * 3 + colour]!));
  const whole = change(4, DEPTH - 5);
  let steepest = 0;
  for (let at = 1; at < DEPTH - 1; at++) steepest = Math.max(steepest, change(at - 1, at + 1) / (2 * STEP));
  return whole > 12 ? whole / steepest : NaN;
}
