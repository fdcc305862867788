/**
 * A strip of the picture along a line that is roughly known, straightened: one row a station along the line, and in it
 * the colours across the line. An edge that runs along the strip is then a line from one end to the other.
 */
import { between, type Point } from '../plane';

export interface Picture {
  /** Red, green, blue and a fourth byte for each pixel, row by row. */
  readonly data: Uint8ClampedArray | Uint8Array;
  readonly width: number;
  readonly height: number;
}

export interface Strip {
  readonly stations: number;
  /** Samples across the line in each station. */
  readonly depth: number;
  /** Three colours a sample; not a number outside the picture. */
  readonly colours: Float32Array;
}

/** Each station is the mean of this many rows, which calms grain and print. */
const ROWS = 4;

/**
 * `at(station, depth)` says where in the picture a sample lies: the station from 0 to 1 along the strip, and the number
 * of the sample across it.
 */
export function cutStrip(
  picture: Picture,
  stations: number,
  depth: number,
  at: (station: number, depth: number) => Point,
): Strip {
  const colours = new Float32Array(stations * depth * 3);
  for (let station = 0; station < stations; station++) {
    for (let row = 0; row < ROWS; row++) {
      const along = (station + (row + 0.5) / ROWS) / stations;
      // The way across is straight: its two ends tell every sample.
      const [near, far] = [at(along, 0), at(along, depth - 1)];
      for (let across = 0; across < depth; across++) {
        const point = depth > 1 ? between(near, far, across / (depth - 1)) : near;
        addColour(picture, point, colours, (station * depth + across) * 3);
      }
    }
  }
  return { stations, depth, colours };
}

/** Pixels have their middles at halves. */
function addColour({ data, width, height }: Picture, [px, py]: Point, sums: Float32Array, at: number) {
  const [x, y] = [px - 0.5, py - 0.5];
  const [left, top] = [Math.floor(x), Math.floor(y)];
  if (!(left >= 0 && top >= 0 && left < width - 1 && top < height - 1)) {
    sums[at] = NaN;
    return;
  }
  const [right, low] = [x - left, y - top];
  const from = (top * width + left) * 4;
  const below = from + width * 4;
  for (let colour = 0; colour < 3; colour++) {
    sums[at + colour]! += blend(data, from + colour, below + colour, right, low) / ROWS;
  }
}

/**
 * Bilinear interpolation of a colour between four pixels: `from` are the two left ones, followed by the distances to
 * the right and the lower ones.
 */
export function blend(
  data: Picture['data'],
  from: number,
  below: number,
  right: number,
  low: number,
): number {
  const upper = data[from]! * (1 - right) + data[from + 4]! * right;
  const lower = data[below]! * (1 - right) + data[below + 4]! * right;
  return upper * (1 - low) + lower * low;
}

/**
 * How strongly the colours change across the line, at each sample: the difference between the means of `reach` samples
 * on both sides, over all three colours.
 */
export function changesAcross({ stations, depth, colours }: Strip, reach: number): Float32Array {
  const changes = new Float32Array(stations * depth);
  const sums = new Float32Array((depth + 1) * 3);
  for (let station = 0; station < stations; station++) {
    const row = station * depth;
    for (let at = 0; at < depth * 3; at++) sums[at + 3] = sums[at]! + (colours[row * 3 + at]! || 0);
    for (let at = reach; at < depth - reach; at++) {
      const edge = Math.round(at) * 3;
      let change = 0;
      for (let colour = 0; colour < 3; colour++) {
        const before = sums[edge + colour]! - sums[edge - reach * 3 + colour]!;
        const after = sums[edge + reach * 3 + colour]! - sums[edge + colour]!;
        change += (after - before) ** 2;
      }
      // Outside the picture nothing is known, so nothing changes there.
      const known = colours[(row + at - reach) * 3]! + colours[(row + at + reach - 1) * 3]!;
      changes[row + at] = Number.isNaN(known) ? 0 : Math.sqrt(change) / reach;
    }
  }
  return changes;
}
