/** The canvas library, loaded with its fonts when the first picture is asked for. */
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { Canvas, SKRSContext2D } from '@napi-rs/canvas';

type Library = typeof import('@napi-rs/canvas');

/** A card's height in card widths. */
export const CARD_HEIGHT = 88 / 63;

/** The only font drawn with: a machine's own would make every machine's pictures differ. */
export const FONT = 'Varnelle Cards';
const WEIGHTS = [600, 800, 900];

let library: Promise<Library> | undefined;

export async function newCanvas(width: number, height: number): Promise<Canvas> {
  library ??= load();
  return (await library).createCanvas(width, height);
}

/** Encodes synchronously: the library's asynchronous way would keep the threads busy that Node reads files with. */
export function encodePicture(canvas: Canvas, quality: number): Uint8Array {
  return canvas.encodeSync('webp', quality);
}

export type Context = SKRSContext2D;

async function load(): Promise<Library> {
  const canvas = await import('@napi-rs/canvas');
  const { resolve } = createRequire(import.meta.url);
  for (const weight of WEIGHTS) {
    for (const script of ['latin', 'latin-ext']) {
      const file = resolve(`@fontsource/nunito/files/nunito-${script}-${weight}-normal.woff2`);
      canvas.GlobalFonts.register(await readFile(file), FONT);
    }
  }
  return canvas;
}
