// A simulated camera that films cards with borders of known widths, in a hand that moves a little.
import { createCanvas, ImageData } from '@napi-rs/canvas';
import type { BrowserContext, Page } from 'playwright-core';
import { CENTERING_BACK_HASHES } from '../../platform/vision/centering/backs';
import { paintBack } from '../../platform/vision/centering/testing/backPicture';
import { drawScene, type Scene } from '../../platform/vision/centering/testing/scene';
import { waitForRest } from './motion';

const SIZE = { width: 720, height: 1280 };

const SCENES = {
  /** Borders of 60/40. */
  front: {},
  back: { border: [30, 60, 150], paint: paintBack(CENTERING_BACK_HASHES[0]!) },
  table: { isEmpty: true },
} satisfies Record<string, Partial<Scene>>;
export type Seen = keyof typeof SCENES;

const drawn = new Map<Seen, Buffer>();

/** A photo of the scene, as a file for the photo picker. */
export function photoOf(name: Seen): Buffer {
  let photo = drawn.get(name);
  if (!photo) {
    const borders = { left: 3, right: 2, top: 3, bottom: 3 };
    const { data, width, height } = drawScene({
      ...SIZE,
      scale: 7.5,
      tilt: [6, -4, 3],
      borders,
      ...SCENES[name],
    });
    const canvas = createCanvas(width, height);
    canvas.getContext('2d').putImageData(new ImageData(data, width, height), 0, 0);
    photo = canvas.toBuffer('image/png');
    drawn.set(name, photo);
  }
  return photo;
}

declare global {
  /** The name of the scene that the camera films. */
  var lookedAt: string;
}

function installCamera({ width, height }: typeof SIZE) {
  globalThis.lookedAt = 'table';
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const seen = new Map<string, Promise<ImageBitmap>>();
  const fetched = async (name: string) => createImageBitmap(await (await fetch(`/seen/${name}`)).blob());
  const film = async () => {
    const name = globalThis.lookedAt;
    if (!seen.has(name)) seen.set(name, fetched(name));
    canvas.getContext('2d')!.drawImage(await seen.get(name)!, Math.sin(performance.now() / 500), 0);
    // Ten frames a second are enough for measuring, and leave more time for the app.
    setTimeout(() => void film(), 100);
  };
  globalThis.deviceAtStart = {
    facts: {
      camera: {
        permission: async () => 'granted',
        hasCamera: async () => true,
        async open() {
          await film();
          const stream = canvas.captureStream(10);
          return { id: 'seen', stream, abilities: { torch: false, focus: false }, async apply() {} };
        },
      },
    },
  };
}

/** Replaces the camera of all pages that are opened from now on. */
export async function giveCamera(phone: BrowserContext): Promise<void> {
  await phone.addInitScript(installCamera, SIZE);
  await phone.route('**/seen/*', (route) => {
    const name = route.request().url().split('/').at(-1) as Seen;
    return route.fulfill({ contentType: 'image/png', body: photoOf(name) });
  });
}

export const lookAt = (page: Page, name: Seen): Promise<void> =>
  page.evaluate((name) => void (globalThis.lookedAt = name), name);

/** Opens the app and its centering tool. */
export async function openCentering(page: Page, address: string, isFirst = true): Promise<void> {
  await page.goto(address);
  await page.getByText('Scan', { exact: true }).tap();
  if (isFirst) await page.getByRole('button', { name: 'Start Scanning' }).tap();
  await page.getByRole('tab', { name: 'Centering' }).tap();
  if (isFirst) await page.getByRole('button', { name: 'Skip' }).tap();
}

/** Puts a finger on the handle of the inner left line. Returns functions that move and lift it. */
export async function holdLeftBorder(page: Page) {
  await waitForRest(page);
  const editor = (await page.getByTestId('centering-editor').boundingBox())!;
  const handle = await page.evaluate(
    () => document.querySelector<SVGPathElement>('[data-part="pill"][data-group="inner"]')!.getBBox().x + 8,
  );
  const glass = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', by: number) => {
    const point = { x: editor.x + handle + by, y: editor.y + editor.height / 2 };
    const isEnd = type === 'touchEnd';
    // The time stamp makes the finger rest before it is lifted. Otherwise it is a flick, and the next tap only stops
    // that.
    const timestamp = Date.now() / 1000 - (isEnd ? 0 : 1);
    return glass.send('Input.dispatchTouchEvent', { type, timestamp, touchPoints: isEnd ? [] : [point] });
  };
  await touch('touchStart', 0);
  return { pull: (by: number) => touch('touchMove', by), leave: () => touch('touchEnd', 0) };
}
