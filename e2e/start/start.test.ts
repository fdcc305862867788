// The app's own start, on the good days and the bad ones.
import { cp, mkdtemp, readdir, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, inject, test, vi } from 'vitest';
import { startServer } from '../../server/start';
import { launch, PHONE } from '../support/browser';

const address = inject('address');
const HEADING = 'main h1';

let browser: Browser;

beforeAll(async () => {
  browser = await launch();
});

afterAll(() => browser.close());

/** Resolves once the app's files are on the device, so that the next start needs no network. */
const filesKept = (page: Page) => page.evaluate(async () => void (await navigator.serviceWorker.ready));

test('a second tab waits until the first is closed', async () => {
  const context = await browser.newContext(PHONE);
  const first = await context.newPage();
  await first.goto(address);
  await first.waitForSelector(HEADING);

  const second = await context.newPage();
  await second.goto(address);
  await second.waitForSelector('text=Varnelle is open in another tab');
  await first.close();
  await second.waitForSelector(HEADING);
  expect(await second.locator('#splash').count()).toBe(0);
  await context.close();
});

test('it says why it cannot keep anything, instead of starting for ever', async () => {
  // Browsers give files and locks only to pages from this machine or over HTTPS.
  const insecure = await launch('--host-resolver-rules=MAP elsewhere.test 127.0.0.1');
  const page = await insecure.newPage(PHONE);
  await page.goto(address.replace('127.0.0.1', 'elsewhere.test'));
  await page.waitForSelector('text=addresses without HTTPS');
  await insecure.close();

  const context = await browser.newContext(PHONE);
  const full = await context.newPage();
  const session = await context.newCDPSession(full);
  await session.send('Storage.overrideQuotaForOrigin', { origin: address, quotaSize: 1000 });
  await full.goto(address);
  await full.waitForSelector('text=This device is full');
  await session.send('Storage.overrideQuotaForOrigin', { origin: address });
  await full.click('text=Try again');
  await full.waitForSelector(HEADING);
  await context.close();
});

test('files that do not arrive end in a sentence and another try', async () => {
  const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
  const page = await context.newPage();
  await context.route('**/assets/index-*.js', (route) => route.abort('connectionreset'));
  await page.goto(address);
  const again = page.locator('text=Try again');
  expect(await again.isVisible()).toBe(false);
  // The button appears by an animation with a delay of ten seconds, which is skipped here.
  await page.evaluate(() => document.getAnimations().forEach((animation) => animation.finish()));
  await context.unroute('**/assets/index-*.js');
  await again.click();
  await page.waitForSelector(HEADING);
  await context.close();
});

test('parts that do not arrive later on are fetched again, and the app goes on', async () => {
  const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
  const page = await context.newPage();
  const PARTS = ['prompts', 'authSession'];
  const ANY = `**/assets/{${PARTS.join()}}-*.js`;
  const dropped: string[] = [];
  await context.route(ANY, (route) => {
    dropped.push(route.request().url());
    return route.abort('connectionreset');
  });
  await page.goto(address);
  // The browser repeats a failed request once by itself, so more than two show that the app tries again.
  const tries = () => PARTS.map((part) => dropped.filter((url) => url.includes(part)).length);
  await expect.poll(() => Math.min(...tries())).toBeGreaterThan(2);
  const arrived = page.waitForResponse(ANY);
  await context.unroute(ANY);
  await arrived;
  expect(await page.locator(HEADING).isVisible()).toBe(true);
  await context.close();
});

test('a first screen that cannot be drawn says so instead of leaving the splash', async () => {
  const page = await browser.newPage(PHONE);
  await page.addInitScript(() => {
    document.createElementNS = () => {
      throw new Error('no icons today');
    };
  });
  await page.goto(address);
  await page.waitForSelector('text=Something went wrong. Please restart the app.');
  expect(await page.locator('#splash').count()).toBe(0);
  await page.close();
});

test('it starts without a network, and a new version replaces the old one whole', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-versions-'));
  const pages = join(folder, 'pages');
  const newer = join(folder, 'newer');
  // Test runners set it to "test", and only builds for production keep their files on the device.
  vi.stubEnv('NODE_ENV', 'production');
  const buildPages = (outDir: string, words: string) =>
    build({
      configFile: 'vite.config.ts',
      logLevel: 'warn',
      build: { outDir },
      plugins: [
        {
          name: 'words',
          transform: (code, id) =>
            id.endsWith('en/screens.json') ? code.replace('Welcome to Varnelle', words) : undefined,
        },
      ],
    });
  await buildPages(pages, 'Welcome to the old');
  await buildPages(newer, 'Welcome to the new');
  // This server has only the pages, since making a catalogue for the services takes long.
  const none = async () => ({
    handle: async () => new Response(null, { status: 404 }),
    close: async () => {},
  });
  const server = await startServer(
    { data: join(folder, 'data'), pages },
    {
      openCards: async () => ({
        ...(await none()),
        find: async () => [],
        change: async () => {},
        worthByDay: async () => ({ points: [], truncated: false }),
        appraise: async () => [],
        collectibles: async () => [],
        placesOf: async () => [],
        portrait: async () => undefined,
        quotes: async () => [],
        movers: async () => [],
      }),
      openAccounts: async () => ({ ...(await none()), community: {} }) as never,
    },
  );
  const context = await browser.newContext(PHONE);
  const page = await context.newPage();
  await page.goto(server.address);
  await page.waitForSelector('text=Welcome to the old');
  await filesKept(page);

  await rename(pages, join(folder, 'older'));
  await cp(newer, pages, { recursive: true });
  // Spoils a file that both versions share. The new one can only be installed if it doesn't fetch that file again.
  const [engine] = (await readdir(join(pages, 'assets'))).filter((name) => /^sqlite3-.*wasm$/.test(name));
  await writeFile(join(pages, 'assets', engine!), 'spoilt');
  // The running version goes on with its own files while the new ones are fetched.
  await page.reload();
  await page.waitForSelector('text=Welcome to the old');
  await page.evaluate(async () => {
    const registration = (await navigator.serviceWorker.getRegistration())!;
    while (!registration.waiting) await new Promise((resolve) => setTimeout(resolve, 50));
  });
  // A second tab takes over while the first loads again. That mustn't take the old files away from the first.
  const second = await context.newPage();
  await second.goto(server.address);
  await second.waitForSelector('text=Varnelle is open in another tab');
  await page.reload();
  await second.waitForSelector('text=Welcome to the old');
  await second.close();
  await page.waitForSelector('text=Welcome to the old');
  // A start doesn't wait long for a new version. One that comes later starts the app once more.
  const versionOfNextStart = async () => {
    await page.reload();
    return page.getByText(/Welcome to the (old|new)/).textContent();
  };
  await expect.poll(versionOfNextStart).toContain('Welcome to the new');

  // Files that the browser clears away are fetched again.
  await cp(newer, pages, { recursive: true });
  await page.evaluate(async () => {
    for (const name of await caches.keys()) await caches.delete(name);
  });
  await page.reload();
  await page.evaluate(async () => {
    while (!(await caches.match('/index.html'))) await new Promise((resolve) => setTimeout(resolve, 50));
  });
  await server.close();
  await page.goto(`${server.address}/card/1`);
  await page.waitForSelector('text=Welcome to the new');
  await context.close();
  await rm(folder, { recursive: true });
}, 240_000);
