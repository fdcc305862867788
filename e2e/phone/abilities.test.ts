// What the phone does for the app: sharing, copying, picking pictures, reporting and the like.
import { readFile } from 'node:fs/promises';
import { deflateSync } from 'node:zlib';
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject, test } from 'vitest';
import { launch, PHONE } from '../support/browser';

/**
 * One browser serves all the tests here, while `open` gives each test its own context and page.
 * The helpers below read these variables when they are called, so `open` has to come first in a
 * test.
 */
let browser: Browser;
let context: BrowserContext;
let page: Page;

beforeAll(async () => void (browser = await launch()));
afterAll(() => browser.close());
afterEach(() => context.close());

/**
 * The given options are spread after `PHONE`, so a test's permissions, locale or time zone win
 * over the phone's. The context is closed after the test, and with it go its storage, routes and
 * faked browser properties.
 */
async function open(options: BrowserContextOptions = {}) {
  context = await browser.newContext({ ...PHONE, ...options });
  page = await context.newPage();
  // Listening from the start: the browser needs a moment before it hands its file choosers to the test.
  page.on('filechooser', () => {});
  await page.goto(`${inject('address')}/e2e/page/`);
  // Adds a button, since browsers allow some things only after a press.
  await page.evaluate(() => {
    const button = document.createElement('button');
    button.textContent = 'Start';
    document.body.append(button);
    // Each call replaces the button's handler, so the button does the work that was set last, and
    // does it again at every press. Starting with a resolved promise lets `catch` also turn an
    // error thrown synchronously into text.
    globalThis.atStart = (work) => {
      button.onclick = () => void (globalThis.answer = Promise.resolve().then(work).catch(String));
    };
  });
}

declare global {
  /** Does the work at the next press of "Start". `answer` is its result, or the error as text. */
  var atStart: (work: () => unknown) => void;
  var answer: Promise<unknown>;
}

// Clicks by mouse: on a busy machine a tap can last so long that the browser takes it for a long press.
const start = () => page.getByRole('button', { name: 'Start' }).click();
/**
 * `evaluate` waits for a promise it is given, so this returns once the work of the latest press
 * has settled. Read before the next press, it still gives the previous result.
 */
const answer = () => page.evaluate(() => globalThis.answer);
const clipboard = () => page.evaluate(() => navigator.clipboard.readText());

test('a text reaches the clipboard, also without HTTPS, or the caller hears that it did not', async () => {
  await open({ permissions: ['clipboard-read', 'clipboard-write'] });
  await page.evaluate(async () => {
    const { writeToClipboard } = await platform<typeof import('@platform/clipboard')>('clipboard');
    globalThis.atStart(() => writeToClipboard('first'));
  });
  await start();
  await answer();
  expect(await clipboard()).toBe('first');

  await page.evaluate(async () => {
    const { writeToClipboard } = await platform<typeof import('@platform/clipboard')>('clipboard');
    // The real clipboard is kept because `pretend()` hides it behind `undefined`, as on a page
    // without HTTPS. `configurable` is what allows the property to be defined a second time, with
    // the real one.
    const modern = navigator.clipboard;
    const pretend = (value?: Clipboard) =>
      Object.defineProperty(navigator, 'clipboard', { value, configurable: true });
    globalThis.atStart(async () => {
      pretend();
      // `finally` puts the clipboard back whether or not the writing worked. Without that,
      // `clipboard()` could not read the result afterwards.
      await writeToClipboard('second').finally(() => pretend(modern));
    });
  });
  await start();
  await answer();
  expect(await clipboard()).toBe('second');

  await context.clearPermissions();
  const refused = page.evaluate(async () => {
    const { writeToClipboard } = await platform<typeof import('@platform/clipboard')>('clipboard');
    // Replaces the method on the clipboard object itself, so the refusal doesn't depend on how the
    // browser treats the cleared permissions. The work runs without "Start", so the error reaches
    // the test through the rejected `evaluate` and not as text in `answer`.
    navigator.clipboard.writeText = () => Promise.reject(new DOMException('', 'NotAllowedError'));
    await writeToClipboard('third');
  });
  await expect(refused).rejects.toThrow('ClipboardRefusedError');
});

test('an address opens in a tab that can’t reach back, and everything else is refused aloud', async () => {
  await open();
  const address = `${inject('address')}/e2e/page/?other`;
  await page.evaluate(async (address) => {
    const { openAddress } = await platform<typeof import('@platform/openAddress')>('openAddress');
    globalThis.atStart(() => openAddress(address));
  }, address);
  // Waiting for the tab begins before the press. The other way round, a tab that opens quickly
  // could be missed.
  const [tab] = await Promise.all([context.waitForEvent('page'), start()]);
  await tab.waitForURL(address);
  expect(await tab.evaluate(() => window.opener)).toBeNull();

  const outcomes = await page.evaluate(async (address) => {
    const { openAddress } = await platform<typeof import('@platform/openAddress')>('openAddress');
    // `openAddress` is called without waiting for anything, so a refusal counts only if it is
    // thrown at once. A rejected promise would come out as "opened".
    const outcome = (target: string) => {
      try {
        openAddress(target);
        return 'opened';
      } catch (error) {
        return (error as Error).name;
      }
    };
    const mail = outcome('mailto:help@varnelle.example');
    const refused = ['javascript:alert(1)', 'file:///etc', 'market://details?id=1', '/terms', ''].map(
      outcome,
    );
    // From here on the device turns down even a good address. That adds a sixth refusal to the
    // five targets in the list, hence `Array(6)` below.
    device.change({ refusesAddresses: true });
    return { mail, refused: [...refused, outcome(address)] };
  }, address);
  expect(outcomes).toEqual({ mail: 'opened', refused: Array(6).fill('AddressRefusedError') });
  // The two pages are the test's own and the tab opened by the press. Neither the mail address nor
  // a refused target may have added a third.
  expect(context.pages()).toHaveLength(2);
});

/**
 * Only prepares the sharing: the sheet appears at the next press of "Start". The second argument
 * replaces the label of the copy button, which the test of copying looks for as "Kopieren".
 */
const shareText = () =>
  page.evaluate(async () => {
    const { share } = await platform<typeof import('@platform/share')>('share');
    globalThis.atStart(() =>
      share({ text: 'My list', address: 'https://varnelle.example/l/1' }, { copy: 'Kopieren' }),
    );
  });
const sheet = () => page.getByRole('dialog', { name: 'Share' });

test('the share sheet copies, says so, and answers "shared"', async () => {
  await open({ permissions: ['clipboard-read', 'clipboard-write'] });
  await shareText();
  await start();
  await sheet().getByRole('button', { name: 'Kopieren' }).click();
  await sheet().getByRole('status').getByText('Copied').waitFor();
  expect(await answer()).toBe('shared');
  // The text and the address arrive as one string, with a line break between them.
  expect(await clipboard()).toBe('My list\nhttps://varnelle.example/l/1');
});

test('the share sheet is dismissed by Escape, a tap beside it and the back button, and gives the focus back', async () => {
  await open();
  await shareText();
  const ways = {
    Escape: () => page.keyboard.press('Escape'),
    beside: () => page.touchscreen.tap(100, 60),
    back: () => page.evaluate(() => device.send('back', undefined)),
    close: () => sheet().getByRole('button', { name: 'Close' }).click(),
  };
  // `shareText` ran once, yet every round opens a new sheet, because the button keeps its handler.
  // Each press also sets a new `answer`, so no round reads the result of the one before.
  for (const [name, dismiss] of Object.entries(ways)) {
    await start();
    await sheet().waitFor();
    await dismiss();
    // The name is compared along with the answer so that a failure shows which way of dismissing
    // it was.
    expect([name, await answer()]).toEqual([name, 'dismissed']);
    // The focus is checked only after the sheet has left the document, since the answer may come
    // before that.
    await sheet().waitFor({ state: 'detached' });
    expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('Start');
  }
});

test('a way that fails leaves the share sheet open for another', async () => {
  await open();
  await shareText();
  // Makes the mail address fail when the sheet hands it to the device. That the answer is
  // "dismissed" in the end shows that the failure had not settled the sharing already.
  await page.evaluate(() => device.change({ refusesAddresses: true }));
  await start();
  await sheet().getByRole('button', { name: 'Mail' }).click();
  await sheet().getByText('That didn’t work').waitFor();
  await page.keyboard.press('Escape');
  expect(await answer()).toBe('dismissed');
});

test('the browser’s own sharing, once left, leads back to the share sheet', async () => {
  await open();
  await page.evaluate(() => {
    // The outcomes of two calls, used up in order by `shift`: the first is how a browser reports
    // that the user left its sharing, the second is success. A third call would get `undefined`.
    const answers = [Promise.reject(new DOMException('', 'AbortError')), Promise.resolve()];
    navigator.canShare = () => true;
    navigator.share = () => answers.shift()!;
  });
  await shareText();
  await start();
  const more = sheet().getByRole('button', { name: 'More apps' });
  await more.click();
  // Leaving the browser's sharing is the user's choice, so the sheet must not show a message as it
  // does for a way that failed.
  expect(await sheet().getByRole('status').textContent()).toBe('');
  await more.click();
  expect(await answer()).toBe('shared');
});

test('a file is saved under its name', async () => {
  await open();
  await page.evaluate(async () => {
    const { share } = await platform<typeof import('@platform/share')>('share');
    globalThis.atStart(() => share({ file: new File(['a,b'], 'Collection.csv', { type: 'text/csv' }) }));
  });
  await start();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    sheet().getByRole('button', { name: 'Save file' }).click(),
  ]);
  expect(download.suggestedFilename()).toBe('Collection.csv');
  // `path` waits until the download is finished, so the content is complete when it is read.
  expect(await readFile(await download.path(), 'utf8')).toBe('a,b');
  expect(await answer()).toBe('shared');
});

/** Adds to a photo's file that the camera was held upright, so that the picture is turned clockwise. */
function heldUpright(jpeg: Buffer): Buffer {
  const orientation = '4d4d002a00000008' + '0001' + '0112000300000001' + '00060000' + '00000000';
  const exif = Buffer.from(`457869660000${orientation}`, 'hex');
  // The length in a JPEG segment counts its own two bytes but not the marker before it. Here
  // `exif` has 32 bytes, so 34 is written. The upper length byte is fixed at 0, which holds only
  // while the sum stays below 256.
  const head = Buffer.from([0xff, 0xe1, 0, exif.length + 2]);
  // The first two bytes of a JPEG mark its start and have to stay in front, so the segment goes in
  // right after them.
  return Buffer.concat([jpeg.subarray(0, 2), head, exif, jpeg.subarray(2)]);
}

/** Once turned upright, the photo is blue and red above, yellow and green below. */
async function photo(): Promise<Buffer> {
  const data = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1200, height: 1200 });
    const drawing = canvas.getContext('2d')!;
    // The index runs row by row: 0 is red at the top left, 1 lime at the top right, 2 blue at the
    // bottom left, 3 yellow at the bottom right. A clockwise turn brings the left column to the
    // top, blue first, which gives the order "blue red yellow green".
    ['red', 'lime', 'blue', 'yellow'].forEach((colour, index) => {
      drawing.fillStyle = colour;
      drawing.fillRect((index % 2) * 600, Math.floor(index / 2) * 600, 600, 600);
    });
    return canvas.toDataURL('image/jpeg').split(',')[1]!;
  });
  return heldUpright(Buffer.from(data, 'base64'));
}

/**
 * Returns as soon as the file is handed over. What became of it is read with `answer()`, after the
 * cropper has been used if the picture got that far.
 */
async function pick(buffer: Buffer) {
  await page.evaluate(async () => {
    const { pickImage } = await platform<typeof import('@platform/images')>('images');
    const colourAt = ({ data }: ImageData) => {
      // One pixel gives four numbers, the last being opacity, which is ignored. JPEG doesn't keep
      // colours exactly, so each part only counts as on or off: 250, 3, 1 is still red, and red
      // with green is yellow.
      const [red, green, blue] = [...data].map((part) => part > 128);
      return red ? (green ? 'yellow' : 'red') : green ? 'green' : blue ? 'blue' : 'black';
    };
    globalThis.atStart(async () => {
      const file = await pickImage({ width: 600, height: 400, type: 'image/jpeg' });
      if (file === 'cancelled') return file;
      const bitmap = await createImageBitmap(file);
      const drawing = document.createElement('canvas').getContext('2d')!;
      // The size has to be set before drawing, since setting it empties a canvas. The points below
      // lie nine pixels in from the edges of a 600×400 picture (590 = 599 − 9, 390 = 399 − 9),
      // away from the blurred borders between colours.
      Object.assign(drawing.canvas, { width: bitmap.width, height: bitmap.height });
      drawing.drawImage(bitmap, 0, 0);
      const corners = [
        [9, 9],
        [590, 9],
        [9, 390],
        [590, 390],
      ] as const;
      const colours = corners.map(([x, y]) => colourAt(drawing.getImageData(x, y, 1, 1)));
      return `${file.type} ${bitmap.width}×${bitmap.height} ${colours.join(' ')}`;
    });
  });
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), start()]);
  // The file is declared as a JPEG whatever the buffer holds, so the tests with broken data or a
  // PNG get past the type and depend on the content.
  await chooser.setFiles({ name: 'photo', mimeType: 'image/jpeg', buffer });
}

const cropper = () => page.getByRole('dialog', { name: 'Adjust photo' });

async function press(...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key);
}

/** Puts two fingers on the photo and spreads them there. */
async function spread(x: number, y: number) {
  // Playwright's own touchscreen can only tap, so the two fingers are sent through the browser's
  // debugging protocol.
  const devtools = await context.newCDPSession(page);
  // `apart` is the distance of each finger from the middle, which stays in place. From 15 to 60
  // the gap grows from 30 to 120 pixels, four times as wide. The fixed ids let the browser follow
  // the same two fingers throughout.
  const fingers = (apart: number) => [
    { x: x - apart, y, id: 0 },
    { x: x + apart, y, id: 1 },
  ];
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: fingers(15) });
  for (const apart of [30, 45, 60])
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: fingers(apart) });
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

// Each row holds a name, what is done in the cropper, and the colours expected at the top left,
// top right, bottom left and bottom right. One turn clockwise makes "blue red / yellow green" into
// "yellow blue / green red". Zoomed far enough into one quarter, all four corners show its colour.
test.for<[string, () => Promise<unknown>, string]>([
  ['as it was taken', async () => {}, 'blue red yellow green'],
  ['turned', () => cropper().getByRole('button', { name: 'Rotate' }).click(), 'yellow blue green red'],
  [
    'zoomed by two fingers',
    async () => {
      // The point lies right of the middle and 60 pixels above it, in the red quarter. Zooming has
      // to keep what is under the fingers in place, or another colour would show.
      const { x, y, width, height } = (await cropper().getByRole('application').boundingBox())!;
      await spread(x + width * 0.75, y + height / 2 - 60);
    },
    'red red red red',
  ],
  [
    'zoomed by the wheel',
    async () => {
      const { x, y, width, height } = (await cropper().getByRole('application').boundingBox())!;
      // The wheel zooms around the pointer, so the pointer first goes to the lower left, where the
      // photo is yellow.
      await page.mouse.move(x + width * 0.25, y + height / 2 + 60);
      await page.mouse.wheel(0, -1400);
      // The page handles the wheel after the call has returned. Without waiting for the slider,
      // "Use photo" could be pressed before the zoom has taken effect.
      await expect
        .poll(async () => Number(await cropper().getByRole('slider').inputValue()))
        .toBeGreaterThan(0.7);
    },
    'yellow yellow yellow yellow',
  ],
  [
    'zoomed and moved by keys',
    async () => {
      // Keys go to the focused element. The arrows push the photo itself: moved left and up, it
      // shows its lower right quarter, which is green.
      await cropper().getByRole('application').focus();
      await press(...Array(8).fill('+'), ...Array(20).fill('ArrowLeft'), ...Array(20).fill('ArrowUp'));
    },
    'green green green green',
  ],
])('a photo comes out %s', async ([, adjust, colours]) => {
  await open();
  await pick(await photo());
  await cropper().waitFor();
  await adjust();
  await cropper().getByRole('button', { name: 'Use photo' }).click();
  expect(await answer()).toBe(`image/jpeg 600×400 ${colours}`);
});

/** A correct picture of one colour whose file is small and whose pixels are not. */
function hugePicture(side: number): Buffer {
  // A PNG chunk is the length, the type, the data and a checksum. The length counts the data
  // alone, while the checksum covers the type as well. The empty last chunk thus takes 12 bytes:
  // length 0, four letters, and the checksum at offset 8.
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const framed = Buffer.alloc(body.length + 8);
    framed.writeUInt32BE(data.length);
    body.copy(framed, 4);
    framed.writeUInt32BE(crc32(body), body.length + 4);
    return framed;
  };
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0]);
  header.writeUInt32BE(side);
  header.writeUInt32BE(side, 4);
  // Each row is one filter byte followed by one bit per pixel, rounded up to whole bytes. For a
  // side of 12,000 that is 1,501 bytes times 12,000 rows, about 18 million zeros, which compress
  // to very little.
  const rows = deflateSync(Buffer.alloc(side * (1 + Math.ceil(side / 8))));
  const signature = Buffer.from('89504e470d0a1a0a', 'hex');
  return Buffer.concat([
    signature,
    chunk('IHDR', header),
    chunk('IDAT', rows),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function crc32(bytes: Buffer): number {
  let crc = ~0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  }
  // Bit operations in JavaScript give signed numbers. `>>> 0` makes the result unsigned, because
  // `writeUInt32BE` throws on a negative one.
  return ~crc >>> 0;
}

test('what is no picture or too large is told, and leaving the picker is no error', async () => {
  await open();
  await pick(Buffer.from('no picture'));
  expect(await answer()).toContain('UnreadableImageError');
  // The first 300 bytes still begin like a JPEG but break off early, so looking at the start of
  // the file is not enough to accept it.
  await pick((await photo()).subarray(0, 300));
  expect(await answer()).toContain('UnreadableImageError');
  // 12,000 by 12,000 is 144 million pixels. The file is valid, so the expected error is about the
  // size and not about an unreadable picture.
  await pick(hugePicture(12_000));
  expect(await answer()).toContain('ImageTooLargeError');
  await pick(await photo());
  await cropper().getByRole('button', { name: 'Cancel' }).click();
  expect(await answer()).toBe('cancelled');
});

test('the screen stays on until nobody wants it any more, also after the page was hidden', async () => {
  await open();
  const held = await page.evaluate(async () => {
    const locks: { released: boolean }[] = [];
    const request = async () => {
      // The fake lock only notes that it was released. Unlike a browser's lock it doesn't let go
      // by itself when the page is hidden, so the 0 in that state needs a call of `release`.
      const lock = { released: false, release: async () => void (lock.released = true) };
      locks.push(lock);
      return lock;
    };
    Object.defineProperty(navigator, 'wakeLock', { value: { request } });
    const show = (visibilityState: string) => {
      Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    };
    const { keepAwake } = await platform<typeof import('@platform/wake')>('wake');
    const history: number[] = [];
    const note = async () => {
      // Requesting and releasing are asynchronous. A timer runs after the promises already under
      // way, so the count is taken once they are done.
      await new Promise((resolve) => setTimeout(resolve));
      history.push(locks.filter(({ released }) => !released).length);
    };
    const [scanner, tool] = [keepAwake(), keepAwake()];
    await note();
    scanner();
    // The second call by the same holder must not count for the other one. If it did, the lock
    // would be gone here although `tool` still wants it.
    scanner();
    await note();
    show('hidden');
    await note();
    show('visible');
    await note();
    tool();
    await note();
    return history;
  });
  // In order: two holders share one lock, one remains after `scanner` let go twice, none while
  // hidden, a new one when visible again, and none after the last holder left.
  expect(held).toEqual([1, 1, 0, 1, 0]);
});

test('the same message is announced as often as it comes', async () => {
  await open();
  await page.evaluate(async () => {
    const { announce } = await platform<typeof import('@platform/announce')>('announce');
    announce('Card added');
    announce('Card added');
    announce('Connection lost', 'assertive');
  });
  // Waits for `attached` and not for visible, since text meant for screen readers may be hidden
  // from view.
  await page.locator('[aria-live=assertive]').getByText('Connection lost').waitFor({ state: 'attached' });
  await expect.poll(() => page.locator('[aria-live=polite]').getByText('Card added').count()).toBe(2);
});

test('the device’s languages, time zone and wish for less movement are known', async () => {
  await open({ locale: 'de-AT', timezoneId: 'Asia/Tokyo' });
  const known = await page.evaluate(async () => {
    const { deviceLocales, deviceTimeZone } = await platform<typeof import('@platform/locale')>('locale');
    const first = deviceLocales()[0];
    // Replaced after the first reading, so the second call shows that the languages are read anew
    // each time. The malformed first entry is to be skipped without spoiling the ones after it.
    Object.defineProperty(navigator, 'languages', { value: ['en-US@posix', 'zh-Hant-TW', 'fr'] });
    return { first, others: deviceLocales(), zone: deviceTimeZone() };
  });
  expect(known).toEqual({
    first: { tag: 'de-AT', language: 'de', region: 'AT' },
    others: [
      { tag: 'zh-Hant-TW', language: 'zh', region: 'TW' },
      { tag: 'fr', language: 'fr' },
    ],
    zone: 'Asia/Tokyo',
  });

  await page.evaluate(async () => {
    const { motion } = await platform<typeof import('@platform/motion')>('motion');
    // Sets `answer` directly, without "Start". The promise is not returned from `evaluate`, which
    // would otherwise wait for a change that is only made afterwards.
    globalThis.answer = new Promise((resolve) => motion.watch(() => resolve(motion.reduced)));
  });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  expect(await answer()).toBe(true);
});

test('idle work runs once and can be called off, also where the browser knows no idleness', async () => {
  await open();
  const done = await page.evaluate(async () => {
    const { whenIdle } = await platform<typeof import('@platform/idle')>('idle');
    const work: string[] = [];
    const round = async (name: string) => {
      // `whenIdle` returns the function that calls the work off, and it is called at once. If that
      // failed, "cancelled" could turn up in the list beside the round's name.
      whenIdle(() => work.push(`${name} cancelled`), 10)();
      await new Promise<void>((resolve) => whenIdle(resolve, 50));
      work.push(name);
    };
    await round('native');
    // Without this function the second round has to take the way for browsers that lack it. The
    // same module is used, so the choice can't have been fixed when it was loaded.
    Reflect.deleteProperty(window, 'requestIdleCallback');
    await round('without');
    return work;
  });
  expect(done).toEqual(['native', 'without']);
});

type Reports = typeof import('@platform/reports');

test('reports wait for the server, over a restart too, and arrive in order without secrets', async () => {
  await open();
  let status = 503;
  const taken: { kind: string; name: string; details: Record<string, unknown> }[] = [];
  await context.route('**/reports', async (route) => {
    // Reports count as taken only when the server accepts them. The batch answered with 503 is
    // therefore missing here, and its reports have to come again.
    if (status === 204) taken.push(...route.request().postDataJSON());
    await route.fulfill({ status });
  });
  const leave = () => page.evaluate(() => device.change({ appState: 'background' }));

  await page.evaluate(async () => {
    const { reports } = await platform<Reports>('reports');
    reports.deliverTo('/reports');
    reports.setUserId('7');
    reports.event('search', { search_term: 'mew' });
    reports.log('[Scanner] started');
  });
  // Waiting for the refusal makes sure that a delivery was tried and failed before the page is
  // loaded again.
  const refused = page.waitForResponse('**/reports');
  await leave();
  await refused;

  await page.reload();
  await page.evaluate(async () => {
    const { reports } = await platform<Reports>('reports');
    // The word "secret" is planted twice, in the query of an address within the message and in an
    // extra property of the error. The last check looks for it in everything that was delivered.
    const failure = Object.assign(new Error('No page for https://varnelle.example/l/1?k=secret&x=y'), {
      request: { authorization: 'secret' },
    });
    reports.error(failure);
    reports.error('plain words');
    reports.onUncaught((reason) => reports.error(reason));
    // Nobody handles this rejection, so it reaches the listener registered just before as an
    // uncaught error.
    void Promise.reject(new RangeError('nobody listened'));
  });
  // The server has to accept before the address is set again, as setting it may already start a
  // delivery. The five reports are the two from before the reload and the three errors after it.
  status = 204;
  await page.evaluate(async () => (await platform<Reports>('reports')).reports.deliverTo('/reports'));
  await leave();
  await expect.poll(() => taken.length).toBe(5);

  expect(taken.map(({ kind, name }) => `${kind} ${name}`)).toEqual([
    'event search',
    'log [Scanner] started',
    'error Error',
    'error Error',
    'error RangeError',
  ]);
  expect(taken[0]!.details).toEqual({ search_term: 'mew', user: { id: '7' } });
  expect(taken[2]!.details.message).toContain('No page for https://varnelle.example/l/1');
  expect(taken[3]!.details.message).toBe('plain words');
  expect(JSON.stringify(taken)).not.toContain('secret');
});

test('without a server the newest reports stay', async () => {
  await open();
  const names: string[] = [];
  await context.route('**/reports', async (route) => {
    names.push(
      ...route
        .request()
        .postDataJSON()
        .map((report: { name: string }) => report.name),
    );
    await route.fulfill({ status: 204 });
  });
  await page.evaluate(async () => {
    const { reports } = await platform<Reports>('reports');
    // All 700 are made before there is an address, so they have to be kept, and only 500 are. The
    // oldest 200 give way, which leaves 201 to 700.
    for (let number = 1; number <= 700; number++) reports.event(`event ${number}`);
    reports.deliverTo('/reports');
    device.change({ appState: 'background' });
  });
  // The names are collected over however many requests it takes. Once the last one is there, the
  // comparison below shows whether any is missing, doubled or out of order.
  await expect.poll(() => names.at(-1)).toBe('event 700');
  expect(names).toEqual(Array.from({ length: 500 }, (_, index) => `event ${index + 201}`));
});
