/**
 * Drawings are written once, against this small brush, and painted by two: one puts them on a canvas, the
 * other only sums up their greys on a coarse field, from which a card's hash follows without its picture.
 *
 * Measures are in card widths, from the card's upper left corner, y downwards.
 */
import type { Colour } from './colour';

export type Outline =
  | { ellipse: readonly [x: number, y: number, across: number, down: number, turn: number] }
  /** x and y by turns. A round outline bends around its points; a point given twice stays a corner. */
  | { points: readonly number[]; round: boolean };

export interface Paint {
  colour: Colour;
  /** The colour that the first one runs into, from the outline's top to its bottom or `along` a line. */
  to?: Colour;
  along?: readonly [x0: number, y0: number, x1: number, y1: number];
  alpha?: number;
}

export interface Brush {
  /** False when only what shows from afar is wanted. */
  readonly fine: boolean;
  /** A flat shape: sky, hills, markings. */
  fill(outline: Outline, paint: Paint): void;
  /** A part of a body or thing: inked around, lit from the upper left, shaded on the other side. */
  solid(outline: Outline, colour: Colour): void;
  /** Light that fades out towards `radius`. */
  glow(x: number, y: number, radius: number, colour: Colour, alpha: number): void;
  /** An open line, only seen from near. */
  line(points: readonly number[], width: number, colour: Colour, alpha?: number): void;
}

export const ellipse = (x: number, y: number, across: number, down = across, turn = 0): Outline => ({
  ellipse: [x, y, across, down, turn],
});
export const round = (...points: number[]): Outline => ({ points, round: true });
export const angular = (...points: number[]): Outline => ({ points, round: false });
export const box = (x: number, y: number, width: number, height: number): Outline =>
  angular(x, y, x + width, y, x + width, y + height, x, y + height);

/** A tail, limb or tentacle: a bent line that is `from` thick at its start and `to` at its end. */
export function limb(points: readonly number[], from: number, to: number): Outline {
  const count = points.length / 2;
  const left: number[] = [];
  const right: number[] = [];
  for (let at = 0; at < count; at++) {
    const before = Math.max(0, at - 1) * 2;
    const after = Math.min(count - 1, at + 1) * 2;
    const dx = points[after]! - points[before]!;
    const dy = points[after + 1]! - points[before + 1]!;
    const half = (from + ((to - from) * at) / (count - 1)) / 2 / (Math.hypot(dx, dy) || 1);
    const x = points[at * 2]!;
    const y = points[at * 2 + 1]!;
    left.push(x - dy * half, y + dx * half);
    right.unshift(x + dy * half, y - dx * half);
  }
  return { points: [...left, ...right], round: true };
}

/** Where a thing stands: drawn around 0, 0 at size 1, it is turned, sized and moved there. */
export interface Place {
  x: number;
  y: number;
  size: number;
  turn?: number;
  mirrored?: boolean;
}

export function at(brush: Brush, { x, y, size, turn = 0, mirrored = false }: Place): Brush {
  const cos = Math.cos(turn) * size;
  const sin = Math.sin(turn) * size;
  const flip = mirrored ? -1 : 1;
  const moved = (points: readonly number[]) => {
    const result = new Array<number>(points.length);
    for (let at = 0; at < points.length; at += 2) {
      const px = points[at]! * flip;
      const py = points[at + 1]!;
      result[at] = x + px * cos - py * sin;
      result[at + 1] = y + px * sin + py * cos;
    }
    return result;
  };
  const outlined = (outline: Outline): Outline => {
    if ('points' in outline) return { points: moved(outline.points), round: outline.round };
    const [cx, cy, across, down, angle] = outline.ellipse;
    const [mx, my] = moved([cx, cy]) as [number, number];
    return { ellipse: [mx, my, across * size, down * size, angle * flip + turn] };
  };
  return {
    fine: brush.fine,
    fill: (outline, paint) =>
      brush.fill(outlined(outline), {
        ...paint,
        along: paint.along && (moved(paint.along) as [number, number, number, number]),
      }),
    solid: (outline, colour) => brush.solid(outlined(outline), colour),
    glow: (gx, gy, radius, colour, alpha) => {
      const [mx, my] = moved([gx, gy]) as [number, number];
      brush.glow(mx, my, radius * size, colour, alpha);
    },
    line: (points, width, colour, alpha) => brush.line(moved(points), width * size, colour, alpha),
  };
}
