/**
 * The interface that drawings are painted with. One implementation paints on a canvas; the other only adds up greys on
 * a coarse grid, which gives a card's hash without drawing its picture.
 *
 * Measures are in card widths from the card's upper left corner, with y downwards.
 */
import type { Colour } from './colour';

export type Outline =
  Shape | { ellipse: readonly [x: number, y: number, across: number, down: number, turn: number] };

interface Shape {
  /** Coordinates: x, y, x, y and so on. */
  points: readonly number[];
  /** Whether the shape is curved. A point that comes twice is a corner. */
  round: boolean;
}

/** Written as `'x,y x,y'`, where `'x,y!'` is a round shape's corner; or as numbers, where they are computed. */
type Points = string | readonly number[];

export interface Paint {
  colour: Colour;
  /** The second colour of a gradient, which runs from the outline's top to its bottom or along the line `along`. */
  to?: Colour;
  along?: readonly [x0: number, y0: number, x1: number, y1: number];
  alpha?: number;
}

export interface Brush {
  /** Whether details are drawn that can't be seen from a distance. A hash needs none. */
  readonly fine: boolean;
  /** A flat shape: sky, hills, markings. */
  fill(outline: Outline, paint: Paint): void;
  /** A part of a body or thing: inked around, lit from the upper left, shaded on the other side. */
  solid(outline: Outline, colour: Colour): void;
  /** Light that fades out towards `radius`. */
  glow(x: number, y: number, radius: number, colour: Colour, alpha: number): void;
  /** Draws an open line, a detail that only the canvas shows. */
  line(points: readonly number[], width: number, colour: Colour, alpha?: number): void;
}

export const ellipse = (x: number, y: number, across: number, down = across, turn = 0): Outline => ({
  ellipse: [x, y, across, down, turn],
});
export const round = (points: Points): Shape => ({ points: read(points), round: true });
export const angular = (points: Points): Shape => ({ points: read(points), round: false });
export const box = (x: number, y: number, width: number, height: number): Outline =>
  angular([x, y, x + width, y, x + width, y + height, x, y + height]);

/** A shape drawn around 0, 0, moved to x and y and made so many times as wide and high. */
export const fitted = (shape: Shape, x: number, y: number, across: number, down = across): Shape => ({
  ...shape,
  points: shape.points.map((value, at) => (at % 2 ? y + value * down : x + value * across)),
});

const written = new Map<string, readonly number[]>();

function read(points: Points): readonly number[] {
  if (typeof points !== 'string') return points;
  let numbers = written.get(points);
  if (!numbers) {
    numbers = points.split(' ').flatMap((point) => {
      const place = point.replace('!', '').split(',').map(Number);
      return point.endsWith('!') ? [...place, ...place] : place;
    });
    written.set(points, numbers);
  }
  return numbers;
}

/** Spots, given as x, y and size by turns. */
export function dots(brush: Brush, places: readonly number[], paint: Paint): void {
  for (let at = 0; at < places.length; at += 3) {
    const size = places[at + 2]!;
    brush.fill(ellipse(places[at]!, places[at + 1]!, size, size * 0.85), paint);
  }
}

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

/** The left, top, right and bottom of all that an outline can reach. */
export function boundsOf(outline: Outline): [number, number, number, number] {
  if ('ellipse' in outline) {
    const [x, y, across, down] = outline.ellipse;
    const reach = Math.max(across, down);
    return [x - reach, y - reach, x + reach, y + reach];
  }
  const { points } = outline;
  let left = Infinity;
  let top = Infinity;
  let right = -Infinity;
  let bottom = -Infinity;
  for (let at = 0; at < points.length; at += 2) {
    const x = points[at]!;
    const y = points[at + 1]!;
    if (x < left) left = x;
    if (x > right) right = x;
    if (y < top) top = y;
    if (y > bottom) bottom = y;
  }
  return [left, top, right, bottom];
}

/** A transformation for a thing that is drawn around 0, 0 at size 1: it is turned, scaled and moved. */
interface Place {
  x: number;
  y: number;
  size: number;
  turn?: number;
  mirrored?: boolean;
}

/** A brush that applies a place's transformation to everything drawn with it. */
export function at(brush: Brush, place: Place): Brush {
  return brush instanceof PlacedBrush ? brush.within(place) : new PlacedBrush(brush, place);
}

class PlacedBrush implements Brush {
  readonly fine: boolean;
  readonly #cos: number;
  readonly #sin: number;

  constructor(
    private readonly brush: Brush,
    private readonly place: Place,
  ) {
    this.fine = brush.fine;
    this.#cos = Math.cos(place.turn ?? 0) * place.size;
    this.#sin = Math.sin(place.turn ?? 0) * place.size;
  }

  /** Combines nested transformations into one, since drawings are nested some hundred times. */
  within({ x, y, size, turn = 0, mirrored = false }: Place): Brush {
    const [placedX, placedY] = this.#moved([x, y]) as [number, number];
    return new PlacedBrush(this.brush, {
      x: placedX,
      y: placedY,
      size: this.place.size * size,
      turn: (this.place.turn ?? 0) + (this.place.mirrored ? -turn : turn),
      mirrored: mirrored !== (this.place.mirrored ?? false),
    });
  }

  fill(outline: Outline, paint: Paint): void {
    const along = paint.along && (this.#moved(paint.along) as [number, number, number, number]);
    this.brush.fill(this.#outlined(outline), along ? { ...paint, along } : paint);
  }

  solid(outline: Outline, colour: Colour): void {
    this.brush.solid(this.#outlined(outline), colour);
  }

  glow(x: number, y: number, radius: number, colour: Colour, alpha: number): void {
    const [placedX, placedY] = this.#moved([x, y]) as [number, number];
    this.brush.glow(placedX, placedY, radius * this.place.size, colour, alpha);
  }

  line(points: readonly number[], width: number, colour: Colour, alpha?: number): void {
    if (this.fine) this.brush.line(this.#moved(points), width * this.place.size, colour, alpha);
  }

  #outlined(outline: Outline): Outline {
    if ('points' in outline) return { points: this.#moved(outline.points), round: outline.round };
    const { size, turn = 0, mirrored } = this.place;
    const [x, y, across, down, angle] = outline.ellipse;
    const [placedX, placedY] = this.#moved([x, y]) as [number, number];
    return {
      ellipse: [placedX, placedY, across * size, down * size, turn + (mirrored ? -angle : angle)],
    };
  }

  #moved(points: readonly number[]): number[] {
    const { x, y, mirrored } = this.place;
    const moved = new Array<number>(points.length);
    for (let at = 0; at < points.length; at += 2) {
      const px = mirrored ? -points[at]! : points[at]!;
      const py = points[at + 1]!;
      moved[at] = x + px * this.#cos - py * this.#sin;
      moved[at + 1] = y + px * this.#sin + py * this.#cos;
    }
    return moved;
  }
}
