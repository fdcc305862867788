/** Decodes a picture as far as the crop needs it. */
import type { WantedImage } from './index';

/** The file is no picture, a damaged one, or of a kind that this browser can't read. */
class UnreadableImageError extends Error {
  override name = 'UnreadableImageError';
}

/** Decoding the picture would take more memory than a phone gives a page. */
class ImageTooLargeError extends Error {
  override name = 'ImageTooLargeError';
}

/** A phone's largest photos have 108 million; one of these takes four bytes while it is decoded. */
const MOST_PIXELS = 120_000_000;

/** Longest side of what is kept in memory and moved about: enough to zoom in on a photo. */
const LONGEST_SIDE = 3072;

export async function readPicture(file: File, { type }: WantedImage): Promise<HTMLCanvasElement> {
  const { width, height } = await measure(file);
  if (width * height > MOST_PIXELS) throw new ImageTooLargeError();
  const factor = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * factor));
  canvas.height = Math.max(1, Math.round(height * factor));
  const drawing = canvas.getContext('2d')!;
  if (type === 'image/jpeg') {
    // JPEG has no transparency: transparent parts would turn black in the file.
    drawing.fillStyle = 'white';
    drawing.fillRect(0, 0, canvas.width, canvas.height);
  }
  try {
    const size = { resizeWidth: canvas.width, resizeHeight: canvas.height };
    const bitmap = await createImageBitmap(file, { ...size, resizeQuality: 'high' });
    drawing.drawImage(bitmap, 0, 0);
    bitmap.close();
  } catch (cause) {
    throw new UnreadableImageError(undefined, { cause });
  }
  return canvas;
}

/** Reads the size alone: an image element decodes nothing until it is drawn. */
async function measure(file: File): Promise<{ width: number; height: number }> {
  const image = new Image();
  const address = URL.createObjectURL(file);
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = reject;
      image.src = address;
    });
    return { width: image.naturalWidth, height: image.naturalHeight };
  } catch {
    throw new UnreadableImageError();
  } finally {
    URL.revokeObjectURL(address);
  }
}
