/** Pictures as pixels: reads files, draws on them, and makes files again. */

export type Paint = OffscreenCanvasRenderingContext2D;

/** Rejects when the file is no picture. The caller has to `close()` the bitmap. */
export const decodePicture = (file: Blob): Promise<ImageBitmap> => createImageBitmap(file);

export async function drawJpeg(
  width: number,
  height: number,
  quality: number,
  draw: (paint: Paint) => void,
): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  draw(canvas.getContext('2d')!);
  return canvas.convertToBlob({ type: 'image/jpeg', quality });
}

/** Red, green, blue and opacity, row by row, of the picture shrunk by this factor. */
export function pixelsOf(picture: ImageBitmap, scale = 1): ImageData {
  const width = Math.max(1, Math.round(picture.width * scale));
  const height = Math.max(1, Math.round(picture.height * scale));
  const paint = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
  paint.drawImage(picture, 0, 0, width, height);
  return paint.getImageData(0, 0, width, height);
}
