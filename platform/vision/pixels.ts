import type { Picture } from './cards';
import type { Pixels } from './detector';

/** The longest side in pixels. In larger pictures no more cards are recognised. */
const LONG_SIDE = 960;
/** The longest side for measuring, which uses the camera's full resolution. */
export const FINEST = 1920;

let canvas: OffscreenCanvas | undefined;

/** Reads the wanted part, no larger than it need be, and lets go of the picture. */
export function readPixels({ image, area }: Picture, longSide = LONG_SIDE): Pixels {
  const scale = Math.min(1, longSide / Math.max(area.width, area.height));
  const width = Math.round(area.width * scale);
  const height = Math.round(area.height * scale);
  if (canvas?.width !== width || canvas.height !== height) canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  try {
    context.drawImage(image, area.x, area.y, area.width, area.height, 0, 0, width, height);
  } finally {
    image.close();
  }
  return context.getImageData(0, 0, width, height);
}

const JPEG = { quality: 0.9, thumbQuality: 0.8, thumbWidth: 200 };

/** The picture as a file, and a small one for lists. */
export async function encode(pixels: Uint8ClampedArray<ArrayBuffer>, width: number, height: number) {
  const whole = new OffscreenCanvas(width, height);
  whole.getContext('2d')!.putImageData(new ImageData(pixels, width, height), 0, 0);
  const thumbHeight = Math.max(1, Math.round((JPEG.thumbWidth * height) / width));
  const small = new OffscreenCanvas(JPEG.thumbWidth, thumbHeight);
  const context = small.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(whole, 0, 0, JPEG.thumbWidth, thumbHeight);
  return {
    jpeg: await whole.convertToBlob({ type: 'image/jpeg', quality: JPEG.quality }),
    thumb: await small.convertToBlob({ type: 'image/jpeg', quality: JPEG.thumbQuality }),
  };
}
