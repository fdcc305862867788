/** The photographs of saved faces. */
import { decodePicture, pixelsOf } from '@platform/drawing';
import { readBytes, readFile } from '@platform/files';
import { pickOuterLineTone, type LineTone } from './drawnLines';
import type { FaceMeta } from './faces';
import { resolvePath } from './storage';

export const readStoredImage = (name: string): Promise<Uint8Array<ArrayBuffer>> =>
  readBytes(resolvePath(name));

export const storedPicture = (name: string): Promise<Blob> => readFile(resolvePath(name));

/** Enough for telling how bright a table is. */
const TONE_SCALE = 0.5;

/**
 * The fields of a face that the tone depends on, so callers need not hold a complete one.
 */
type Measured = Pick<FaceMeta, 'imageW' | 'pxPerMm' | 'marginMm' | 'detectedLines'>;

/**
 * Leaves the picture open; closing it is up to the caller.
 */
export function outerLineToneOfPicture(picture: ImageBitmap, face: Measured): LineTone {
  const { data, width, height } = pixelsOf(picture, TONE_SCALE);
  // The stored scale belongs to the full width, so it shrinks with the pixels: 10 per mm at 710
  // wide becomes 5 when 355 are read.
  const pxPerMm = (face.pxPerMm * width) / face.imageW;
  const sample = { pixels: data, width, height, pxPerMm, marginMm: face.marginMm };
  // Uses the lines as measured, so moving lines by hand doesn't change the tone.
  return pickOuterLineTone(sample, face.detectedLines);
}

/** The light tone when the picture can't be read. */
export async function outerLineToneOf(file: Blob, face: Measured): Promise<LineTone> {
  try {
    const picture = await decodePicture(file);
    try {
      return outerLineToneOfPicture(picture, face);
    } finally {
      // Frees the bitmap's memory even when picking the tone throws.
      picture.close();
    }
  } catch {
    return 'white';
  }
}
