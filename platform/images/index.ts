/** Lets the user choose a picture from the device and cut it to the size that the caller needs. */
import { chooseFile } from './chooseFile';
import { crop } from './cropper';
import { readPicture } from './readPicture';
import { ENGLISH, type PickerWords } from './words';

export type { PickerWords };

export interface WantedImage {
  /** In pixels; a smaller picture is enlarged. */
  width: number;
  height: number;
  type: 'image/jpeg' | 'image/png';
}

/** Call it straight from a tap: browsers don't let a page ask for files by itself. */
export async function pickImage(
  wanted: WantedImage,
  translated: Partial<PickerWords> = {},
): Promise<File | 'cancelled'> {
  const file = await chooseFile('image/*');
  if (!file) return 'cancelled';
  const picture = await readPicture(file, wanted);
  return (await crop(picture, wanted, { ...ENGLISH, ...translated })) ?? 'cancelled';
}
