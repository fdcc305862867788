/**
 * Finds a card's four cut edges anew around an outline that is only roughly right: that may lie on the printed frame, on
 * a sleeve or beside the card. Of all straight edges nearby it takes the four that together have a card's own shape.
 */
import { CARD_H, CARD_W } from '../geometry';
import { apart, between, crossing, shapeOf, type Point, type Quad } from './plane';
import { findStraightEdges, type StraightEdge } from './straightEdges';
import { cutStrip, type Picture } from './strip';

/** How far beyond the outline and inside it edges are looked for. */
const REACH_MM = 6;
const SAMPLE_MM = 0.1;
const STATIONS = 48;
/** Corners are round, and the ends of a wrong outline lie beside the card. */
const ENDS = 0.1;

/** As parts of the picture's long side: what phones' cameras have. */
const FOCAL_LENGTHS = [0.75, 0.9, 1.1];

interface SideEdge extends StraightEdge {
  readonly from: Point;
  readonly to: Point;
}

export interface CutEdges {
  readonly corners: Quad;
  /** The share of its length that shows, of the side that shows least. */
  readonly support: number;
  /** The weakest side's change of colour. */
  readonly strength: number;
  /** How far the shape is from a card's, as a part of it. */
  readonly misshape: number;
  /** Another edge runs close by outside, as a sleeve's does. */
  readonly hasRival: boolean;
}

export function findCutEdges(picture: Picture, outline: Quad): CutEdges | null {
  const scale = (apart(outline[0], outline[1]) + apart(outline[2], outline[3])) / 2 / CARD_W;
  const sides = outline.map((corner, index) =>
    edgesAlong(picture, corner, outline[(index + 1) % 4]!, scale),
  );
  if (sides.some((edges) => edges.length === 0)) return null;
  const [top, right, bottom, left] = sides as [SideEdge[], SideEdge[], SideEdge[], SideEdge[]];
  let best: (CutEdges & { score: number }) | null = null;
  for (const t of top) {
    for (const r of right) {
      for (const b of bottom) {
        for (const l of left) {
          const candidate = judge(picture, [t, r, b, l]);
          if (candidate && (!best || candidate.score > best.score)) best = candidate;
        }
      }
    }
  }
  return best;
}

function edgesAlong(picture: Picture, from: Point, to: Point, scale: number): SideEdge[] {
  const length = apart(from, to);
  // Outwards, since corners go clockwise.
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
  return edges.map((edge) => ({ ...edge, from: place(0, edge.start), to: place(1, edge.end) }));
}

const CARD_SHAPE = CARD_W / CARD_H;

function judge(picture: Picture, sides: readonly [SideEdge, SideEdge, SideEdge, SideEdge]) {
  const lines = sides.map(({ from, to }) => [from, to] as const);
  const corners = lines.map((line, index) => crossing(lines[(index + 3) % 4]!, line)) as unknown as Quad;
  if (!corners.flat().every(Number.isFinite)) return null;
  const longSide = Math.max(picture.width, picture.height);
  const middle: Point = [picture.width / 2, picture.height / 2];
  const misshape = Math.min(
    ...FOCAL_LENGTHS.map((focal) =>
      Math.abs(shapeOf(corners, focal * longSide, middle) / CARD_SHAPE - 1),
    ),
  );
  if (!(misshape < 0.06)) return null;
  const support = Math.min(...sides.map((side) => side.support));
  const strength = Math.min(...sides.map((side) => side.strength));
  const shown = sides.reduce((sum, side) => sum + side.support, 0) / 4;
  const size = Math.log(apart(corners[0], corners[2]) * apart(corners[1], corners[3]));
  const score = shown + 0.5 * support + 0.3 * Math.min(1, strength / 40) - 12 * misshape + 2 * size;
  return { corners, support, strength, misshape, hasRival: false, score };
}
