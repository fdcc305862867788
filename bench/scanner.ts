// The scanner: how long a picture of the camera keeps its worker busy, and what somebody notices who scans card by card.
import { createCanvas } from '@napi-rs/canvas';
import type { Page } from 'playwright-core';
import { launch, PHONE } from '../e2e/support/browser';
import {
  fakeCamera,
  FILM,
  inHand,
  knownCards,
  knownHashes,
  photograph,
  type KnownCard,
} from '../e2e/support/film';
import { startScanning } from '../e2e/support/scanning';
import { binderPage, type HeldCard } from '../phone/camera/scenes';
import { prepareCards } from '../e2e/support/phoneWithCards';
import type {} from '../e2e/app/app';
import { plainFrames } from './plain';
import {
  measuredOnce,
  median,
  memoryOf,
  phonePage,
  slowDown,
  withPageOnDisk,
  type Bench,
  type Row,
} from './row';

type Vision = typeof import('@platform/vision');

const MOMENTS = 10;
const LOOKS = 50;
/** How many frames the worker needs until it has all its memory. */
const WARM_UP = 200;
const FRAMES = 2000;

/** Measures the worker alone, with the hashes of all English cards. */
const looks = measuredOnce(look);

async function look(bench: Bench) {
  const pictures = (await knownCards(bench.address, 9)).map(({ picture }) => picture);
  const hashes = (await knownHashes(bench.address)).map((card) => ({ ...card, id: String(card.id) }));
  const film = (cardsAt: (time: number) => HeldCard[]) =>
    Array.from({ length: MOMENTS }, (_, at) =>
      photograph({ cards: cardsAt(at / MOMENTS), clutter: 4 }).toString('base64'),
    );
  const card = film((time) => [inHand(pictures[0]!, time)]);
  const binder = film((time) => binderPage(pictures, 1 + Math.sin(2 * Math.PI * time) / 2));
  return withPageOnDisk(bench, async (page) => {
    await page.evaluate(async (hashes) => {
      const { hashStore, vision } = await platform<Vision>('vision');
      await vision.prepare();
      await hashStore.replaceEntries(hashes);
    }, hashes);
    const cardTime = median(await watch(page, card, 1, LOOKS));
    const pageTime = median(await watch(page, binder, 9, LOOKS));
    await watch(page, card, 1, WARM_UP);
    const before = await memoryOf(page.context());
    await watch(page, card, 1, FRAMES);
    const after = await memoryOf(page.context());
    return { cardTime, pageTime, before, after, plain: await plainFrames(page) };
  });
}

/** The time for each frame. The cards are forgotten before each, since detecting them takes longer than tracking. */
const watch = (page: Page, film: string[], maxCards: number, count: number) =>
  page.evaluate(
    async ({ film, maxCards, count }) => {
      const { vision } = await platform<Vision>('vision');
      const pictures = await Promise.all(
        film.map(async (data) => (await fetch(`data:image/jpeg;base64,${data}`)).blob()),
      );
      const wish = { maxDistance64: 18, maxDistance256: 70, minConfidence: 0.5, maxCards, isLive: true };
      const times: number[] = [];
      for (let at = 0; at < count; at++) {
        const image = await createImageBitmap(pictures[at % pictures.length]!);
        const area = { x: 0, y: 0, width: image.width, height: image.height };
        vision.forget();
        const start = performance.now();
        const found = await vision.detect({ image, area }, wish);
        times.push(performance.now() - start);
        const named = found.filter(({ matches }) => matches.length > 0).length;
        // The catalogue changes daily, and one card of a page may be hard to tell. With fewer cards the worker would
        // have less to do.
        if (named < Math.max(1, maxCards - 1))
          throw new Error(`The camera worker named ${named} of ${maxCards} cards`);
      }
      return times;
    },
    { film, maxCards, count },
  );

const ARRIVALS = 12;
const SCAN_MS = 20_000;

/** Measures the whole app at a phone's speed, while one card after another is held before its camera. */
const scans = measuredOnce(scan);

async function scan({ address }: Bench) {
  const camera = fakeCamera();
  const cards = await knownCards(address, 4);
  await camera.show(cards.flatMap(comeAndGo));
  const browser = await launch(...camera.args);
  try {
    const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
    const page = await context.newPage();
    await startScanning(
      page,
      address,
      cards.map(({ id }) => id),
    );
    await slowDown(page);
    const arrival = median(await arrivals(page));
    // By now the app has finished its work after the start.
    const late = await lateFrames(page);
    return { arrival, late, plain: await plainFrames(page) };
  } finally {
    await browser.close();
    camera.remove();
  }
}

/** A video of an empty table for one second, followed by two seconds of a card. */
function comeAndGo({ picture }: KnownCard): Buffer[] {
  const table = photograph({ cards: [] });
  const held = Array.from({ length: 60 }, (_, at) => photograph({ cards: [inHand(picture, at / 60), FLAG] }));
  return [...Array<Buffer>(30).fill(table), ...held];
}

const white = createCanvas(1, 1);
white.getContext('2d').fillStyle = 'white';
white.getContext('2d').fillRect(0, 0, 1, 1);
/** A white mark at the edge of the video, outside the visible preview, which tells the test that a card is shown. */
const FLAG: HeldCard = { picture: white, x: 0, y: 0.8, width: 0.04 };

const lateFrames = (page: Page) =>
  page.evaluate(async (time) => {
    const frame = () => new Promise<number>(requestAnimationFrame);
    let [frames, late, last] = [0, 0, await frame()];
    for (const start = last; last - start < time; frames++) {
      const now = await frame();
      if (now - last > 32) late++;
      last = now;
    }
    return (100 * late) / frames;
  }, SCAN_MS);

/** The time from the first frame with a new card until its name is on the screen. */
const arrivals = (page: Page) =>
  page.evaluate(
    async ({ count, x, y }) => {
      const video = document.querySelector('video')!;
      const pixel = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
      let filmedAt = 0;
      const nextHasCard = async () => {
        filmedAt = await new Promise((resolve) =>
          video.requestVideoFrameCallback((_, { captureTime }) => resolve(captureTime!)),
        );
        pixel.drawImage(video, x, y, 1, 1, 0, 0, 1, 1);
        return pixel.getImageData(0, 0, 1, 1).data[2]! > 160;
      };
      const name = () =>
        /Snom \d/.exec(document.querySelector('[data-testid=last-scanned]')!.textContent)?.[0];
      const times: number[] = [];
      while (times.length < count) {
        while (await nextHasCard());
        while (!(await nextHasCard()));
        const start = filmedAt;
        for (const before = name(); name() === before;) await new Promise(requestAnimationFrame);
        times.push(performance.now() - start);
      }
      return times;
    },
    { count: ARRIVALS, x: 4, y: FLAG.y * FILM.width },
  );

export const scanner: Row[] = [
  {
    name: 'A card in a picture of the camera',
    against: 'three and a half plain frames',
    unit: 'ms',
    good: 1,
    async measure(bench) {
      const { cardTime, plain } = await looks(bench);
      return { measured: cardTime, against: 3.5 * plain.time };
    },
  },
  {
    name: 'A binder page in a picture of the camera',
    against: 'twelve plain frames',
    unit: 'ms',
    good: 1,
    async measure(bench) {
      const { pageTime, plain } = await looks(bench);
      return { measured: pageTime, against: 12 * plain.time };
    },
  },
  {
    name: `Memory after ${FRAMES} pictures of the camera`,
    against: `after ${WARM_UP}`,
    unit: 'MB',
    good: 1.05,
    async measure(bench) {
      const { before, after } = await looks(bench);
      return { measured: after, against: before };
    },
  },
  {
    name: 'From a card before the camera to its row',
    against: '30 plain frames',
    unit: 'ms',
    good: 1,
    async measure(bench) {
      const { arrival, plain } = await scans(bench);
      return { measured: arrival, against: 30 * plain.time };
    },
  },
  {
    name: 'Late frames while the camera scans',
    against: 'those of a plain page',
    unit: '%',
    good: 1,
    async measure(bench) {
      const { late, plain } = await scans(bench);
      return { measured: late, against: plain.late };
    },
  },
];

const NAMES = 10;
const FULL = 3980;
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES
    ${Array.from({ length: NAMES }, (_, at) => `(${at + 1}, 3, 1, 'Snom ${at}', '${at}', 1, '["n"]')`).join()};`;

export const fullList: Row = {
  name: 'A scanned card in a list of 4,000',
  against: 'two plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await prepareCards(page, bench.address, CARDS);
    await page.goto(`${bench.address}/e2e/app/?real-scanner`);
    await page.getByRole('tab', { name: 'Scan' }).tap();
    await page.getByRole('button', { name: 'Start Scanning' }).tap();
    await page.getByRole('button', { name: /^Open scan list/ }).waitFor();
    const times = await page.evaluate(
      async ({ full, names }) => {
        await app.scan(Array.from({ length: full }, (_, at) => [1 + (at % names)]));
        const last = () => document.querySelector('[data-testid=last-scanned]');
        while (!last()) await new Promise(requestAnimationFrame);
        const times: number[] = [];
        for (let at = 0; at < 2 * names; at++) {
          // Waits until the work for the last card is over.
          await new Promise((resolve) => setTimeout(resolve, 1000));
          const isThere = () => last()!.textContent.includes(`Snom ${at % names}`);
          if (isThere()) continue;
          const shown = new Promise<void>((resolve) => {
            const observer = new MutationObserver(() => {
              if (!isThere()) return;
              observer.disconnect();
              resolve();
            });
            observer.observe(document.body, { subtree: true, childList: true, characterData: true });
          });
          const start = performance.now();
          await app.scan([[1 + (at % names)]]);
          await shown;
          // Reading it makes the browser lay out the page, the last thing before it paints.
          last()!.getBoundingClientRect();
          times.push(performance.now() - start);
        }
        return times;
      },
      { full: FULL, names: NAMES },
    );
    const plain = await plainFrames(page);
    await page.context().close();
    return { measured: median(times), against: 2 * plain.time };
  },
};
