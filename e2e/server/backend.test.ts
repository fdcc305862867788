// The app's own ways to its services, in a real browser and against the real server.
import type { Browser, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { signUp } from '../support/account';
import { launch, PHONE } from '../support/browser';
import { ownServer } from '../support/ownServer';

/**
 * Awaited before any test is defined, so all of them can use the address. The server belongs to
 * this file, and so do the faults that are put into it.
 */
const address = await ownServer();

let browser: Browser;
let page: Page;

beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser.close());
beforeEach(async () => {
  // The browser is shared, but each test gets a context of its own, so the sign-in and storage of
  // one test don't reach the next.
  page = await (await browser.newContext(PHONE)).newPage();
  // Installed before the page loads, so that the timers which the page sets are the ones that
  // `fastForward` moves later.
  await page.clock.install();
  await page.goto(`${address}/e2e/page/`);
  await signUp(page);
});
afterEach(async () => {
  // Faults stay in the server and not in the page. One left behind could spoil the sign-in of the
  // next test.
  await spoil({ clear: true });
  await page.context().close();
});

/**
 * Checks the answer too: a fault that the desk turned down would otherwise leave a test running
 * against a healthy server.
 */
const spoil = (fault: object) =>
  fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) }).then(({ status }) =>
    expect(status).toBeLessThan(400),
  );

/**
 * Asks the page's own client, and gives undefined if nobody is signed in.
 */
const currentUser = () =>
  page.evaluate(async () => {
    const { auth } = await (await backend()).supabase();
    return (await auth.getSession()).data.session?.user.id;
  });

/** The head of a picture of one pixel, which is all that the backend reads. */
const PICTURE = 'GIF89a\x01\0\x01\0\0\0\0,\0\0\0\0\x01\0\x01\0';

test('a user stays signed in, and their lists with pictures, copies and worth are on the backend', async () => {
  const userId = await currentUser();
  const asked = { userId: userId!, picture: PICTURE };
  // Runs in the page, with what it needs passed in as `asked`, since a function sent to the
  // browser can't see the variables of the test. The image's path is returned for the checks
  // below.
  const image = await page.evaluate(async ({ userId, picture }) => {
    const { listImages, userData } = await backend();
    const image = await listImages.uploadListImage(userId, new Blob([picture], { type: 'image/gif' }));
    const fields = { name: 'Binder', description: null, image, is_public: true };
    const { id } = await userData.insertCollection(userId, fields);
    const copy = {
      item_id: 1,
      variant: null,
      condition: null,
      custom_value: 5,
      custom_value_currency: 'USD',
    };
    await userData.upsertCollectionItems(String(id), [
      { ...copy, client_id: crypto.randomUUID(), quantity: 2 },
    ]);
    return image;
  }, asked);
  // Every character of `PICTURE` is plain ASCII and becomes one byte, so reading the file back as
  // text gives the same string if nothing was changed.
  expect(await (await fetch(`${address}/storage/v1/object/public/${image}`)).text()).toBe(PICTURE);

  // The reload drops all that the page holds in memory, so the user is known afterwards only if
  // the session was stored.
  await page.reload();
  expect(await currentUser()).toBe(userId);
  const seen = await page.evaluate(async (userId) => {
    const { fetchPortfolioHistory, listImages, loadStravoExchangeRates, userData } = await backend();
    const { collections } = await userData.fetchContainers(userId);
    const copies = await userData.fetchItemPage('collection_items', userId, null, null);
    const history = await fetchPortfolioHistory(userId, '30d', null);
    // Not awaited; its effect is polled for at the end of the test.
    listImages.removeListImage(userId, collections[0]!.image!);
    return { collections, copies, history, rates: await loadStravoExchangeRates() };
  }, userId!);
  // Two copies at 5 dollars each make the 10 in the history. Further fields are ignored, but the
  // arrays must have exactly these lengths.
  expect(seen).toMatchObject({
    collections: [{ name: 'Binder', image }],
    copies: [{ quantity: 2 }],
    history: { stale: false, points: [{ cardsUsd: 10, cards: 2 }] },
    rates: { USD: 1, EUR: expect.any(Number) },
  });
  const publicImage = () => fetch(`${address}/storage/v1/object/public/${image}`);
  await expect.poll(async () => (await publicImage()).ok).toBe(false);
});

test('an answer that stops half-way ends after half a minute, and a failed read is not repeated', async () => {
  const userId = (await currentUser())!;
  // Turns the outcome into a text while still in the page, because an error thrown out to the test
  // would arrive without its `kind` and `status`.
  const read = () =>
    page.evaluate(async (userId) => {
      const { userData } = await backend();
      return userData.fetchItemPage('watchlist', userId, null, null).then(
        () => 'done',
        ({ kind, status }) => `${kind} ${status}`,
      );
    }, userId);
  // Shows that the read works without a fault, and comes before requests are recorded, so it isn't
  // counted.
  expect(await read()).toBe('done');

  const requests: string[] = [];
  page.on('request', (request) => requests.push(request.url()));
  await spoil({ kind: 'refuse', path: '/rest/v1/watchlist' });
  expect(await read()).toBe('network 0');
  await spoil({ clear: true });
  await spoil({ kind: '503', path: '/rest/v1/watchlist' });
  expect(await read()).toBe('network 503');
  // One request for each of the two failed reads; a silent repeat of either would make it three.
  expect(requests).toHaveLength(2);

  await spoil({ clear: true });
  await spoil({ kind: 'stall', path: '/rest/v1/watchlist' });
  const stalled = read();
  // The answer has begun by now, so the time limit must also hold while its body is still coming
  // in.
  await page.waitForResponse(/watchlist/);
  await page.clock.fastForward(29_000);
  // At 29 seconds the read must still be open. `stalled` stands first, so if it had already ended,
  // its result would win over "waiting".
  expect(await Promise.race([stalled, Promise.resolve('waiting')])).toBe('waiting');
  // Brings the total to 31 seconds, just past the limit.
  await page.clock.fastForward(2000);
  expect(await stalled).toBe('timeout 0');
});
