import { CROP_TOP_RATIO, FIELD_COLUMNS, FIELD_ROWS } from '@formats/pictureHash';
import { apart, fromRectangle, type Quad } from '../plane';
import type { Scene } from './scene';

const field = new Float64Array(FIELD_COLUMNS * FIELD_ROWS);

/**
 * The greys of a card's art, from which its hash is computed. Each value is the mean of a small box, read from the
 * integral image without straightening the card first. The result is overwritten by the next call.
 */
export function fieldOf({ width, height, sums }: Scene, corners: Quad): Float64Array {
  // Written out, since a search takes thousands of fields.
  const [a, b, c, d, e, f, g, h] = fromRectangle(
    FIELD_COLUMNS,
    FIELD_ROWS / CROP_TOP_RATIO,
    corners,
  ) as Eight;
  const half = Math.max(0.5, apart(corners[0], corners[1]) / FIELD_COLUMNS / 2.125);
  const [right, bottom] = [width - half, height - half];
  const row = width + 1;
  let at = 0;
  for (let down = 0.5; down < FIELD_ROWS; down++) {
    for (let across = 0.5; across < FIELD_COLUMNS; across++) {
      const depth = g * across + h * down + 1;
      const x = Math.min(Math.max((a * across + b * down + c) / depth, half), right) + 0.5;
      const y = Math.min(Math.max((d * across + e * down + f) / depth, half), bottom) + 0.5;
      const [x0, x1] = [(x - half) | 0, (x + half) | 0];
      const [y0, y1] = [(y - half) | 0, (y + half) | 0];
      const [upper, lower] = [y0 * row, y1 * row];
      const sum = sums[lower + x1]! - sums[lower + x0]! - sums[upper + x1]! + sums[upper + x0]!;
      field[at++] = sum / ((x1 - x0) * (y1 - y0));
    }
  }
  return field;
}

type Eight = readonly [number, number, number, number, number, number, number, number];
