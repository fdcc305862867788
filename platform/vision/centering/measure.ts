/** Measures the card in a picture: its cut edges, its borders, and whether it shows its back. */
import type { Quad as Fractions } from '../cards';
import { recogniseBack, type BackDesign } from './backs';
import { measureBorder, pixelsPerMm, type Border } from './borders';
import { CARD_H, CARD_W, lineLength, SIDES, type Side } from './card';
import { findCutEdges, type CutEdges } from './cutEdges';
import { apart, fromRectangle, invert, type Homography, type Quad } from '../plane';
import { maskOf, type Reason } from './reasons';
import type { Picture } from './strip';

/** The measured border of one side. */
export interface MeasuredEdge {
  /** Millimetres, in its middle. */
  readonly width: number;
  /** At the two ends of the side: left and right, or top and bottom. */
  readonly widthStart: number;
  readonly widthEnd: number;
  /** Degrees. */
  readonly angle: number;
  /** The signal-to-noise ratio: how clearly the edge stands out from its surroundings. */
  readonly snr: number;
  /** A set of reasons. */
  readonly reasons: number;
  /** Above 0 when the measurement doubts itself. */
  readonly firstDoubt: number;
}

export interface MeasuredFrame {
  /** Fractions of the picture. */
  readonly corners: Fractions;
  /** Maps the picture's pixels to the card's millimetres. */
  readonly srcToMm: Homography;
  /** In the order of `SIDES`; null where no border was found. */
  readonly edges: readonly (MeasuredEdge | null)[];
  /** The reasons why the picture as a whole is doubtful. */
  readonly verdictReasons: number;
  /** `verdictReasons` combined with the reasons of all sides. */
  readonly hintMask: number;
  readonly isBack: boolean;
  readonly design: BackDesign | null;
}

/** The minimum for a card. Clutter that only looks like one is below it. */
const LEAST = { support: 0.5, contrast: 6 };
const MOST_MISSHAPEN = 0.035;

/** Millimetres. Cards with others are rare; rather it is the cut edge seen twice, or a part of the picture. */
const BORDERS = { narrowest: 1.1, widest: 4.8 };

/** An outline as near as this needs no second look. */
const NEAR_MM = 0.7;

const FEWEST_PIXELS_PER_MM = 5;
/**
 * From this width of the cut edges on, in millimetres, the picture is blurred. With motion blur, those of one direction
 * are so many times wider than the others.
 */
const BLURRED = 0.75;
const SMEARED = 2.2;

/** Null when none of the outlines, in pixels, leads to a card. */
export function measureCard(picture: Picture, outlines: readonly Quad[]): MeasuredFrame | null {
  let best: { cut: CutEdges; outline: Quad } | null = null;
  for (const outline of outlines) {
    const cut = findCutEdges(picture, outline);
    if (cut && (!best || cut.score > best.cut.score)) best = { cut, outline };
  }
  if (!best || !isCard(best.cut)) return null;
  let { cut } = best;
  const perMm = apart(cut.corners[0], cut.corners[1]) / CARD_W;
  if (cut.corners.some((corner, at) => apart(corner, best.outline[at]!) > NEAR_MM * perMm)) {
    // Once more, around what was found: the strips now lie along the edges, and tell them finer still.
    const again = findCutEdges(picture, cut.corners);
    if (again && isCard(again)) cut = again;
  }

  const { width, height } = picture;
  const toPicture = fromRectangle(CARD_W, CARD_H, cut.corners);
  const scale = pixelsPerMm(toPicture);
  const softness = Math.max(...cut.softness.filter(Number.isFinite), 2) / scale;
  const edges = SIDES.map((side) => toEdge(side, measureBorder(picture, toPicture, side, softness)));
  const verdictReasons = maskOf(reasonsAgainst(picture, cut, scale));
  const design = recogniseBack(picture, toPicture);
  return {
    corners: cut.corners.map(([x, y]) => [x / width, y / height]) as unknown as Fractions,
    srcToMm: invert(toPicture),
    edges,
    verdictReasons,
    hintMask: edges.reduce((mask, edge) => mask | (edge?.reasons ?? 0), verdictReasons),
    isBack: design !== null,
    design,
  };
}

const isCard = ({ support, contrast, misshape }: CutEdges) =>
  support >= LEAST.support && contrast >= LEAST.contrast && misshape <= MOST_MISSHAPEN;

function reasonsAgainst({ width, height }: Picture, cut: CutEdges, scale: number): Reason[] {
  const reasons: Reason[] = [];
  // Within a millimetre of the picture's own edge, nothing tells whether the card goes on behind it.
  const isInside = cut.corners.every(([x, y]) => Math.min(x, y, width - x, height - y) >= scale);
  if (!isInside) reasons.push('out_of_frame');
  if (scale < FEWEST_PIXELS_PER_MM) reasons.push('low_resolution');
  const [across, along] = cut.softness.map((pixels) => pixels / scale) as [number, number];
  if (Math.min(across, along) > BLURRED) reasons.push('blurred');
  else if (Math.max(across, along) > Math.max(BLURRED, SMEARED * Math.min(across, along)))
    reasons.push('motion_blurred');
  if (cut.hasRival) reasons.push('rival_cut_edge');
  return reasons;
}

function toEdge(side: Side, border: Border | null): MeasuredEdge | null {
  if (!border) return null;
  const { widthStart, widthEnd, support, strength, spread, unrest, glare } = border;
  const reasons: Reason[] = [];
  const isFaint = support < 0.62 || spread > 0.16 || strength < 1.2 * unrest;
  const width = (widthStart + widthEnd) / 2;
  const isUnusual = width < BORDERS.narrowest || width > BORDERS.widest;
  if (isFaint || isUnusual) reasons.push('faint_edge');
  // A border that is white all over is a white border.
  if (glare > 0.08 && glare < 0.8) reasons.push('clipped');
  const across = side === 'top' || side === 'left' ? widthEnd - widthStart : widthStart - widthEnd;
  return {
    width,
    widthStart,
    widthEnd,
    angle: (Math.atan(across / lineLength(side)) * 180) / Math.PI,
    snr: strength / Math.max(1, unrest),
    reasons: maskOf(reasons),
    firstDoubt: Number(reasons.length > 0),
  };
}
