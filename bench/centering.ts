// How exactly the borders of cards are measured, and how quickly the tool answers.
import type { Page } from 'playwright-core';
import { PHONE } from '../e2e/support/browser';
import { giveCamera, holdLeftBorder, lookAt, openCentering } from '../e2e/support/cardCamera';
import { prepareCards } from '../e2e/support/phoneWithCards';
import { lockFromFrame } from '../app/lib/centering/capture';
import { measureCard } from '../platform/vision/centering/measure';
import type { Quad } from '../platform/vision/plane';
import {
  cornersOf,
  DARK_TABLE,
  dice,
  drawScene,
  LIGHT_TABLE,
  SILVER,
  YELLOW,
} from '../platform/vision/centering/testing/scene';
import { plainFrames } from './plain';
import { median, slowDown, type Bench, type Row } from './row';

type Files = typeof import('@platform/files');
type KeyValue = typeof import('@platform/keyValue');

const SCENES = 200;

interface Trial {
  /** The error of the measured share in percentage points, on the worse axis. */
  off: number;
  /**
   * Whether the lock was marked as clean. Only then does the error count for `trusted`.
   */
  isClean: boolean;
}

/**
 * Shared by `exact` and `trusted`, so both judge the same scenes.
 */
let trials: Trial[] | undefined;
/** Created once, since drawing takes far longer than measuring. */
const measured = () => (trials ??= Array.from({ length: SCENES }, (_, seed) => tryScene(seed)));

/**
 * Draws a card with known borders, measures it from a shifted outline, and compares the measured
 * shares with the drawn ones. All variation comes from `dice(seed)`, so the order of the `next()`
 * calls matters: a call added or moved changes the values after it.
 */
function tryScene(seed: number): Trial {
  const next = dice(seed);
  // The shares of the left and the top border in their axis, and below them the sum of two
  // opposite borders. With `across` at 0.6 and `whole` at 6, the left border is 3.6 wide and the
  // right one 2.4.
  const [across, along] = [0.5 + next() * 0.2, 0.5 + next() * 0.2];
  const whole = 5 + next() * 2;
  // Four seeds in a row cover every pair of border and table: 0 is yellow on dark, 1 silver on
  // dark, 2 yellow on light, 3 silver on light.
  const scene = {
    ...{ width: 720, height: 1280, scale: 6.2 + next() * 1.4, seed },
    borders: {
      left: across * whole,
      right: (1 - across) * whole,
      top: along * whole,
      bottom: (1 - along) * whole,
    },
    border: seed % 2 ? SILVER : YELLOW,
    table: seed % 4 < 2 ? DARK_TABLE : LIGHT_TABLE,
    tilt: [next() * 30 - 15, next() * 30 - 15, next() * 16 - 8] as const,
    ...{ grain: 2 + next() * 4, blur: 0.8 + next(), shade: next() * 0.4 },
  };
  // Moves the outline's corners as far off as the detector's usually are.
  const astray = () => (next() - 0.5) * 5 * scene.scale;
  // Both coordinates of each corner move on their own. At a scale of 7 that is up to 17.5 either
  // way.
  const outline = cornersOf(scene).map(([x, y]) => [x + astray(), y + astray()]) as unknown as Quad;
  const frame = measureCard(drawScene(scene), [outline]);
  const lock = frame && lockFromFrame(frame);
  const [top, right, bottom, left] = lock?.edges ?? [];
  // A card that isn't locked, or lacks an edge, is infinitely off. `exact` counts it as a miss,
  // and `trusted` passes over it because it isn't clean.
  if (!top || !right || !bottom || !left) return { off: Infinity, isClean: false };
  // Widths of 33 and 22 make a share of 60 %. If 0.58 was drawn, the miss is 2 points.
  const miss = (one: number, other: number, share: number) =>
    Math.abs((100 * one) / (one + other) - 100 * share);
  const off = Math.max(miss(left.width, right.width, across), miss(top.width, bottom.width, along));
  // The assertion holds because a missing lock has no edges, and so has already returned above.
  return { off, isClean: lock!.clean };
}

export const exact: Row = {
  name: 'Centering off by more than a point',
  against: 'five in a hundred',
  unit: '%',
  good: 1,
  // The negated comparison also counts NaN, which two edges of zero width would give. Of 200
  // scenes, 8 misses make 4 %.
  measure: async () => ({
    measured: (100 * measured().filter(({ off }) => !(off <= 1)).length) / SCENES,
    against: 5,
  }),
};

export const trusted: Row = {
  name: 'Centering, the worst without a doubt',
  against: 'three points',
  unit: 'points',
  good: 1,
  // Scenes in doubt enter as 0, so only the error of a clean one can raise the maximum.
  measure: async () => ({
    measured: Math.max(...measured().map(({ off, isClean }) => (isClean ? off : 0))),
    against: 3,
  }),
};

/** Opens the tool with its camera over an empty table, and waits until the detector has loaded. */
async function openTool({ address, browser }: Bench): Promise<Page> {
  const phone = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
  await giveCamera(phone);
  const page = await phone.newPage();
  page.setDefaultTimeout(120_000);
  await prepareCards(page, address, 'SELECT 1');
  await openCentering(page, address);
  // Leaves a card locked, which the callers build on: `locking` discards it before its first
  // round, `dragging` moves its line, and `exporting` saves it.
  await lockCard(page);
  return page;
}

/** Shows a card to the running camera, and returns the milliseconds until its ratios are shown. */
const lockCard = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const frame = () => new Promise(requestAnimationFrame);
    const isThere = (what: string) => document.querySelector(what) !== null;
    // Below 2, the video has no picture for its current position yet.
    while (!isThere('video') || document.querySelector('video')!.readyState < 2) await frame();
    // Starts the clock right after a camera frame, not at a random moment between two.
    await new Promise((resolve) => document.querySelector('video')!.requestVideoFrameCallback(resolve));
    // Set from within the page, so that the way from the bench to the browser isn't timed.
    globalThis.lookedAt = 'front';
    const began = performance.now();
    // Looks once per frame, so the time is rounded up to the next frame.
    while (!isThere('[data-testid=centering-values]')) await frame();
    return performance.now() - began;
  });

const LOCKS = 5;

export const locking: Row = {
  name: 'Centering, until a still card is locked',
  against: '90 plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const page = await openTool(bench);
    const times: number[] = [];
    // Each round begins with a locked card. The camera has to see the table before the card is
    // discarded, or the same card could be locked again before the clock starts.
    while (times.length < LOCKS) {
      await lookAt(page, 'table');
      await page.getByRole('button', { name: 'Discard' }).tap();
      times.push(await lockCard(page));
    }
    const plain = await plainFrames(page);
    await page.context().close();
    return { measured: median(times), against: 90 * plain.time };
  },
};

const DRAG_MS = 8000;

declare global {
  /** The touch that drags the line. */
  var finger: Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>;
}

export const dragging: Row = {
  name: 'Centering, late frames of a dragged line',
  against: 'those of a plain page',
  unit: '%',
  good: 1,
  async measure(bench) {
    const page = await openTool(bench);
    // The plain frames are later counted on this same slowed page, so both shares of late frames
    // come from equal conditions.
    await slowDown(page);
    // Waits until the camera has stopped and the locked picture has been processed.
    await page.waitForTimeout(3000);
    // Has to listen before the border is held, since the moves sent below need the id and the
    // position of that first touch.
    await page.evaluate(() => {
      const hold = ({ pointerId, clientX, clientY }: PointerEvent) =>
        void (globalThis.finger = { pointerId, clientX, clientY });
      addEventListener('pointerdown', hold, { capture: true, once: true });
    });
    const border = await holdLeftBorder(page);
    // Moves the finger from within the page, so that every frame has a change.
    const { late, moved } = await page.evaluate(async (time) => {
      const editor = document.querySelector('[data-testid=centering-editor]')!;
      const line = editor.querySelector('[data-layer=face] [data-group=inner]')!;
      const frame = () => new Promise<number>(requestAnimationFrame);
      let [frames, late, moved, last, drawn] = [0, 0, 0, await frame(), ''];
      for (const start = last; last - start < time; frames++) {
        // Swings 20 pixels to either side of where the finger went down, once in about 1.9 seconds
        // (2π × 300 ms).
        const clientX = globalThis.finger.clientX + 20 * Math.sin(last / 300);
        editor.dispatchEvent(new PointerEvent('pointermove', { ...globalThis.finger, clientX }));
        // A line that is redrawn only after the event has returned is counted one round later.
        const path = line.getAttribute('d')!;
        if (path !== drawn) moved++;
        drawn = path;
        const now = await frame();
        // At 60 frames a second, one skipped frame makes a gap of about 33 ms, which is just over
        // the limit.
        if (now - last > 32) late++;
        last = now;
      }
      return { late: (100 * late) / frames, moved: moved / frames };
    }, DRAG_MS);
    await border.leave();
    const plain = await plainFrames(page);
    await page.context().close();
    // A line that doesn't follow the finger costs nothing to draw, and would make the share of
    // late frames look good for no reason.
    if (moved < 0.5) throw new Error('The line stood still in most frames');
    return { measured: late, against: plain.late };
  },
};

const RESULTS = 100;

export const exporting: Row = {
  name: `Centering, photos decoded at once of ${RESULTS}`,
  against: 'a single one',
  unit: '',
  good: 1,
  async measure(bench) {
    const page = await openTool(bench);
    await page.getByRole('button', { name: 'Save', exact: true }).tap();
    await page.getByRole('button', { name: 'Saved results, 1 card', exact: true }).waitFor();
    await page.goto(`${bench.address}/e2e/page/`);
    // Turns the one saved result into a hundred rows that differ only in their ids, so nobody has
    // to lock a hundred cards.
    await page.evaluate(async (count) => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      const store = keyValueStore();
      const [row] = JSON.parse(store.getText('centering.list')!) as object[];
      const rows = Array.from({ length: count }, (_, at) => ({ ...row, id: `copy${at}` }));
      store.set('centering.list', JSON.stringify(rows));
      // Another ability answers only after the key-value store has written its changes.
      await (await platform<Files>('files')).listFolder('documents/centering');
    }, RESULTS);
    await openCentering(page, bench.address, false);
    await page.getByRole('button', { name: `Saved results, ${RESULTS} cards`, exact: true }).tap();
    await page.getByTestId('centering-list').getByRole('button', { name: 'Export' }).tap();
    // Wraps the decoder after the list has opened and just before the export is confirmed, so that
    // earlier decoding isn't counted.
    await page.evaluate(() => {
      const decode = globalThis.createImageBitmap;
      const decoded = { now: 0, most: 0, all: 0 };
      Object.assign(globalThis, { decoded });
      globalThis.createImageBitmap = (async (...source: Parameters<typeof decode>) => {
        decoded.all++;
        // Counts a picture from the start of its decoding, so those still being decoded are
        // included in the most at once.
        decoded.most = Math.max(decoded.most, ++decoded.now);
        const picture = await decode(...source);
        // Bound to its picture, since the native method fails without it.
        const close = picture.close.bind(picture);
        // Only an explicit `close` lowers the count. A picture that is merely dropped stays
        // counted as open.
        picture.close = () => {
          decoded.now--;
          close();
        };
        return picture;
      }) as typeof decode;
    });
    await page.getByRole('dialog', { name: 'Export results' }).getByRole('button', { name: 'Export' }).tap();
    await page.getByRole('button', { name: 'Save file' }).waitFor();
    const { all, most } = await page.evaluate(
      () => (globalThis as unknown as { decoded: { all: number; most: number } }).decoded,
    );
    await page.context().close();
    // Fewer decoded photos would mean that the export skipped some, and then a low maximum proves
    // nothing.
    if (all < RESULTS) throw new Error(`Only ${all} photos were decoded`);
    return { measured: most, against: 1 };
  },
};
