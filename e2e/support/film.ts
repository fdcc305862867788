// Videos for the browser's fake camera, and single photos, of cards that the scanner knows.
import { mkdtempSync, rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCanvas, loadImage, type Image } from '@napi-rs/canvas';
import type { DataManifest, HashSnapshot } from '../../formats/cardData';
import { paintScene, type HeldCard, type Scene } from '../../phone/camera/scenes';

export interface KnownCard {
  id: number;
  picture: Image;
}

const store = '/stravo/storage/v1/object/public';

/** The file by which the scanner knows the English cards. */
export async function knownHashes(address: string): Promise<HashSnapshot['cards']> {
  const read = async <Content>(from: string) => (await (await fetch(from)).json()) as Content;
  const { categories } = await read<DataManifest>(`${address}${store}/data-manifest/v1/manifest.json`);
  const { files } = categories.find(({ categoryId }) => categoryId === 3)!;
  const { publicUrl } = files.find(({ fileType }) => fileType === 'hash')!;
  return (await read<HashSnapshot>(publicUrl)).cards;
}

/** Returns `count` different cards that the scanner knows. */
export async function knownCards(address: string, count: number): Promise<KnownCard[]> {
  const cards = await knownHashes(address);
  return Promise.all(
    Array.from({ length: count }, async (_, at) => {
      const { id } = cards[Math.floor((at * cards.length) / count)]!;
      const answer = await fetch(`${address}${store}/assets/cards/${id}.webp`);
      return { id, picture: await loadImage(Buffer.from(await answer.arrayBuffer())) };
    }),
  );
}

/** A card in a hand that moves a little. The movement repeats when `time` goes from 0 to 1. */
export function inHand(picture: Image, time: number): HeldCard {
  const sway = Math.sin(2 * Math.PI * time);
  return { picture, x: 0.5 + sway * 0.008, y: 0.82, width: 0.62, turn: 3 + sway, isHeld: true };
}

export const FILM = { width: 720, height: 1280 };

export function photograph(scene: Scene): Buffer {
  const canvas = createCanvas(FILM.width, FILM.height);
  paintScene(canvas.getContext('2d') as never, FILM.width, FILM.height, scene);
  return canvas.toBuffer('image/jpeg', 90);
}

/**
 * Returns the arguments with which a browser plays the video as its camera, in a loop. The video can be written later.
 */
export function fakeCamera() {
  const folder = mkdtempSync(join(tmpdir(), 'varnelle-film-'));
  const film = join(folder, 'film.mjpeg');
  return {
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-video-capture=${film}`,
    ],
    show: (pictures: readonly Buffer[]) => writeFile(film, Buffer.concat(pictures)),
    remove: () => rmSync(folder, { recursive: true }),
  };
}
