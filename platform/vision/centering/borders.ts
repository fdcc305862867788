/**
 * Measures a card's printed border on each side: the first straight edge inside the cut edge that most of the side
 * shows, with one colour between the two. What breaks it (art of the border's colour, glare, a scratch) is left out.
 */
import { CARD_H, CARD_W, isHorizontal, lineLength, type Side } from './card';
import { project, type Homography, type Point } from '../plane';
import { contrastAcross, findStraightEdges, median, type StraightEdge } from './straightEdges';
import { cutStrip, type Picture, type Strip } from './strip';

/** The greatest width of a border in millimetres. */
const TO_MM = 9.5;
/** Narrower ones can't be told from the cut edge itself. */
const FROM_MM = 0.4;
const SAMPLE_MM = 0.08;
const STATIONS = 64;
/** Leaves out the corners, where the other sides' borders are. */
const ENDS = 0.13;

export interface Border {
  /** Millimetres at the two ends of the side, as its lines run. */
  readonly widthStart: number;
  readonly widthEnd: number;
  readonly support: number;
  readonly strength: number;
  /** Millimetres. */
  readonly spread: number;
  /** How much the colours vary within the border. */
  readonly unrest: number;
  /** The share of the border that is as bright as the camera can see. */
  readonly glare: number;
}

/** `toPicture` maps the card's millimetres to pixels; `softness` is how wide the cut edge looks, in millimetres. */
export function measureBorder(
  picture: Picture,
  toPicture: Homography,
  side: Side,
  softness: number,
): Border | null {
  const length = lineLength(side);
  // The farther the camera, the fewer pixels a millimetre: finer samples would tell nothing new.
  const scale = pixelsPerMm(toPicture);
  const step = Math.max(SAMPLE_MM, 0.5 / scale);
  const from = Math.max(FROM_MM, softness);
  const depth = Math.round((TO_MM - from) / step) + 1;
  const place = (station: number, across: number): Point => {
    const along = (ENDS + station * (1 - 2 * ENDS)) * length;
    const [x, y] = pointInside(side, along, from + across * step);
    return project(toPicture, x, y);
  };
  const strip = cutStrip(picture, STATIONS, depth, place);
  const edges = findStraightEdges(strip, {
    reach: Math.max(2, Math.round(0.25 / step)),
    faintest: 6,
    slant: 2.5 / step,
    distinct: Math.max(3, 0.45 / step),
    most: 8,
    leastSupport: 0.45,
  });
  const edge = outermost(
    edges.map((each) => ({ ...each, contrast: contrastAcross(strip, each, 0.2 / step, 0.9 / step) })),
  );
  if (!edge) return null;
  const slope = (edge.end - edge.start) / (1 - 2 * ENDS);
  const widthAt = (along: number) => from + (edge.start + slope * (along - ENDS)) * step;
  return {
    widthStart: widthAt(0),
    widthEnd: widthAt(1),
    support: edge.support,
    strength: edge.strength,
    spread: edge.spread * step,
    ...lookAtBand(strip, edge),
  };
}

export function pixelsPerMm(toPicture: Homography): number {
  const [x, y] = [CARD_W / 2, CARD_H / 2];
  const [here, right, below] = [
    project(toPicture, x, y),
    project(toPicture, x + 1, y),
    project(toPicture, x, y + 1),
  ];
  return Math.min(
    Math.hypot(right[0] - here[0], right[1] - here[1]),
    Math.hypot(below[0] - here[0], below[1] - here[1]),
  );
}

function pointInside(side: Side, along: number, inwards: number): Point {
  const across =
    side === 'top' || side === 'left' ? inwards : (isHorizontal(side) ? CARD_H : CARD_W) - inwards;
  return isHorizontal(side) ? [along, across] : [across, along];
}

/**
 * The first edge that is visible along most of the side and has different colours on both sides. Small print in the
 * border, and the bright seam that cameras draw along a cut edge, have the same colour on both sides.
 */
function outermost<Edge extends StraightEdge & { contrast: number }>(
  edges: readonly Edge[],
): Edge | undefined {
  const clear = ({ support, likeness }: Edge) => support * (0.5 + 0.5 * likeness);
  const clearest = Math.max(...edges.map(clear));
  const strongest = Math.max(...edges.map(({ contrast }) => contrast));
  return edges
    .filter((edge) => clear(edge) >= 0.6 * clearest && edge.contrast >= 0.35 * strongest)
    .toSorted((one, other) => one.start + one.end - other.start - other.end)[0];
}

function lookAtBand({ stations, depth, colours }: Strip, edge: StraightEdge) {
  const unrest: number[] = [];
  let [bright, all] = [0, 0];
  for (let station = 0; station < stations; station++) {
    const end = Math.floor(edge.start + ((edge.end - edge.start) * (station + 0.5)) / stations) - 3;
    let [low, high] = [Infinity, -Infinity];
    for (let at = 2; at < Math.min(end, depth); at++) {
      const from = (station * depth + at) * 3;
      const green = colours[from + 1]!;
      [low, high] = [Math.min(low, green), Math.max(high, green)];
      all++;
      if (Math.min(colours[from]!, green, colours[from + 2]!) > 250) bright++;
    }
    if (high >= low) unrest.push(high - low);
  }
  return { unrest: median(unrest) || 0, glare: all ? bright / all : 0 };
}
