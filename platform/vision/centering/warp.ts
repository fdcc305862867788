/** Lays a photographed card flat. */
import { CARD_H, CARD_W } from './card';
import { fromRectangle, project, type Quad } from '../plane';
import { blend, type Picture } from './strip';

export const WARP_PX_PER_MM = 10;
/** Shown of the surroundings, so that the cut edge can be seen. */
export const WARP_MARGIN_MM = 4;
export const WARP_IMAGE_W = Math.round((CARD_W + 2 * WARP_MARGIN_MM) * WARP_PX_PER_MM);
export const WARP_IMAGE_H = Math.round((CARD_H + 2 * WARP_MARGIN_MM) * WARP_PX_PER_MM);

/** Red, green, blue and full opacity, row by row. Beyond the picture's edge its last pixels go on. */
export function warpCardImage(
  { data, width, height }: Picture,
  corners: Quad,
): Uint8ClampedArray<ArrayBuffer> {
  const toPicture = fromRectangle(CARD_W, CARD_H, corners);
  const flat = new Uint8ClampedArray(WARP_IMAGE_W * WARP_IMAGE_H * 4);
  const clamp = (value: number, most: number) => Math.min(Math.max(value, 0), most - 1.001);
  for (let line = 0, at = 0; line < WARP_IMAGE_H; line++) {
    const down = (line + 0.5) / WARP_PX_PER_MM - WARP_MARGIN_MM;
    for (let column = 0; column < WARP_IMAGE_W; column++, at += 4) {
      const point = project(toPicture, (column + 0.5) / WARP_PX_PER_MM - WARP_MARGIN_MM, down);
      const [x, y] = [clamp(point[0] - 0.5, width), clamp(point[1] - 0.5, height)];
      const [left, top] = [Math.floor(x), Math.floor(y)];
      const [right, low] = [x - left, y - top];
      const from = (top * width + left) * 4;
      const below = from + width * 4;
      for (let colour = 0; colour < 3; colour++) {
        flat[at + colour] = blend(data, from + colour, below + colour, right, low);
      }
      flat[at + 3] = 255;
    }
  }
  return flat;
}

/** The card alone, without its surroundings. */
export function cutCard(flat: Uint8ClampedArray) {
  const margin = WARP_MARGIN_MM * WARP_PX_PER_MM;
  const [width, height] = [CARD_W * WARP_PX_PER_MM, CARD_H * WARP_PX_PER_MM];
  const pixels = new Uint8ClampedArray(width * height * 4);
  for (let line = 0; line < height; line++) {
    const from = ((line + margin) * WARP_IMAGE_W + margin) * 4;
    pixels.set(flat.subarray(from, from + width * 4), line * width * 4);
  }
  return { pixels, width, height };
}
