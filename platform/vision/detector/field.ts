import { CROP_TOP_RATIO, FIELD_COLUMNS, FIELD_ROWS } from '@formats/pictureHash';
import { apart, type Quad } from '../plane';
import { placesOn } from './geometry';
import type { Scene } from './scene';

const field = new Float64Array(FIELD_COLUMNS * FIELD_ROWS);

/**
 * The greys of a card's drawing, to be hashed. Each is the mean of a small box, read from the running sums: nothing is
 * straightened first. The answer is good until the next call.
 */
export function fieldOf({ width, height, sums }: Scene, corners: Quad): Float64Array {
  const place = placesOn(corners);
  const half = Math.max(0.5, apart(corners[0], corners[1]) / FIELD_COLUMNS / 2.125);
  const row = width + 1;
  for (let at = 0; at < field.length; at++) {
    const across = ((at % FIELD_COLUMNS) + 0.5) / FIELD_COLUMNS;
    const down = ((Math.floor(at / FIELD_COLUMNS) + 0.5) / FIELD_ROWS) * CROP_TOP_RATIO;
    const point = place(across, down);
    const x = Math.min(Math.max(point[0], half), width - half) + 0.5;
    const y = Math.min(Math.max(point[1], half), height - half) + 0.5;
    const [left, right] = [(x - half) | 0, (x + half) | 0];
    const [top, bottom] = [((y - half) | 0) * row, ((y + half) | 0) * row];
    const sum = sums[bottom + right]! - sums[bottom + left]! - sums[top + right]! + sums[top + left]!;
    field[at] = sum / ((right - left) * ((bottom - top) / row));
  }
  return field;
}
