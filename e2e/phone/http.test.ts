/*
 * Runs a small HTTP server in Node and lets a page in a real browser talk to it through the
 * platform's request, download and network modules. The server picks its answer by path, and some
 * of them stall, break off or never come, as on a poor connection. One server and one browser
 * serve all tests, while each test gets a page of its own. Most of the work happens inside
 * page.evaluate, which returns plain values, so errors are reduced to names or reasons before they
 * are compared. The test steers from outside what the page can't: the pieces of the slow answer,
 * the page's clock and the browser's connection.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gzipSync } from 'node:zlib';
import type { Browser, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, inject, test } from 'vitest';
import { launch, PHONE } from '../support/browser';

type Http = typeof import('@platform/http');
type Files = typeof import('@platform/files');

/**
 * The full length of the large answers. Those that stall or break off announce it too but send
 * only 100,000 bytes, so the receiver knows that more should come.
 */
const LONG = 3_000_000;

/** The answer that comes piece by piece, as the test wants it. */
let slow: ServerResponse;

/** Answers that a phone on the move meets, by their address. */
const answers: Record<string, (response: ServerResponse, request: IncomingMessage) => unknown> = {
  '/plain': (response) => response.end('{"cards":3}'),
  '/posted': (response, request) => request.pipe(response),
  '/nothing': (response) => response.writeHead(204).end(),
  '/refused': (response) => response.writeHead(404, { 'X-Reason': 'gone' }).end('no such set'),
  '/silent': () => {},
  '/stalled': (response) => response.writeHead(200, { 'Content-Length': LONG }).write('x'.repeat(100_000)),
  '/slow': (response) => void (slow = response).write('0'),
  '/long': (response) => response.writeHead(200, { 'Content-Length': LONG }).end('x'.repeat(LONG)),
  '/unannounced': (response) => {
    // Written before the end is known, so Node sends no Content-Length. A download then has no
    // total to report.
    response.write('x'.repeat(1000));
    response.end();
  },
  '/compressed': (response) => {
    const body = gzipSync('x'.repeat(LONG));
    // The announced length counts the compressed bytes, but the page receives the unpacked ones,
    // 3,000,000 of them. The two can't be set against each other, so the expected total is null
    // here as well.
    response.writeHead(200, { 'Content-Encoding': 'gzip', 'Content-Length': body.length }).end(body);
  },
  '/broken': (response) => {
    response.writeHead(200, { 'Content-Length': LONG }).write('x'.repeat(100_000));
    // The delay lets the head and the first bytes arrive, so the failure hits the body and not the
    // request.
    setTimeout(() => response.destroy(), 100);
  },
};

const server = createServer((request, response) => {
  // The page comes from another origin than this server, and the browser would otherwise withhold
  // the answers from it.
  response.setHeader('Access-Control-Allow-Origin', '*');
  // Across origins a script can read only a few common headers unless the server names the others.
  response.setHeader('Access-Control-Expose-Headers', 'X-Reason');
  answers[request.url!]!(response, request);
});
let browser: Browser;
let page: Page;
let from: string;

beforeAll(async () => {
  // Port 0 lets the system choose a free one, so the address can be put together only after
  // listening has begun.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  from = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  browser = await launch();
});
afterAll(async () => {
  await browser.close();
  // The silent and the stalled answers never end by themselves, and close() alone would leave
  // their connections open.
  server.closeAllConnections();
  server.close();
});
beforeEach(async () => {
  page = await browser.newPage(PHONE);
  await page.goto(`${inject('address')}/e2e/page/`);
});
afterEach(() => page.close());

declare global {
  // Lets the test watch from outside how much of the body has arrived while the call that reads it
  // is still running.
  var received: string;
}

describe('a request', () => {
  test('gives a response like the browser’s own', async () => {
    const seen = await page.evaluate(async (from) => {
      const { request } = await platform<Http>('http');
      // The address is given as a string, a Request and a URL in turn. The copy must be made
      // before json() uses up the body.
      const plain = await request(`${from}/plain`, { timeLimit: 60_000 });
      const copy = plain.clone();
      const posted = await request(new Request(`${from}/posted`, { method: 'POST', body: 'Evolves from' }));
      const refused = await request(new URL(`${from}/refused`));
      const nothing = await request(`${from}/nothing`);
      return {
        real: plain instanceof Response,
        url: plain.url,
        json: await plain.json(),
        copy: await copy.text(),
        posted: await posted.text(),
        refused: [refused.status, refused.ok, refused.headers.get('X-Reason'), await refused.text()],
        nothing: [nothing.status, await nothing.text()],
      };
    }, from);
    expect(seen).toEqual({
      real: true,
      url: `${from}/plain`,
      json: { cards: 3 },
      copy: '{"cards":3}',
      posted: 'Evolves from',
      refused: [404, false, 'gone', 'no such set'],
      nothing: [204, ''],
    });
  });

  test('may take its time, but not fall silent', async () => {
    // The page's time passes only when the test says so: a busy machine may itself be silent for a while.
    await page.clock.install();
    // Stops the page's clock at a time ahead of its own, since it can't be set back. From here on
    // its timers fire only through runFor.
    await page.clock.pauseAt(Date.now() + 60_000);
    const read = (path: string) =>
      page.evaluate(async (address) => {
        const { request } = await platform<Http>('http');
        globalThis.received = '';
        try {
          const { body } = await request(address, { timeLimit: 700 });
          for await (const piece of body!.pipeThrough(new TextDecoderStream())) received += piece;
          return received;
        } catch (error) {
          return (error as Error).name;
        }
      }, from + path);
    const text = read('/slow');
    // Three silences of 500 milliseconds make 1500 in all, far over the limit of 700, yet none of
    // them exceeds it alone. The request survives only if each piece starts the limit anew. The
    // poll makes sure that a piece has arrived before time moves on. The length of the text so far
    // is the next digit: '0' is followed by 1.
    for (const soFar of ['0', '01', '012']) {
      await expect.poll(() => page.evaluate(() => globalThis.received)).toBe(soFar);
      await page.clock.runFor(500);
      slow.write(String(soFar.length));
    }
    slow.end();
    expect(await text).toBe('0123');

    // One has received nothing at all, the other its head and part of the body. The limit has to
    // end both.
    const silent = Promise.all([read('/silent'), read('/stalled')]);
    await expect
      .poll(() => page.clock.runFor(700).then(() => Promise.race([silent, null])))
      .toEqual(['AbortError', 'AbortError']);
  });

  test('ends with the reason of whoever aborts it, at every stage', async () => {
    const reasons = await page.evaluate(async (from) => {
      const { request } = await platform<Http>('http');
      // Makes the reason an ordinary result. A request that wrongly succeeds would give its
      // response here and fail the comparison.
      const reasonOf = (promise: Promise<unknown>) => promise.catch((error: unknown) => error);
      const early = reasonOf(request(`${from}/plain`, { signal: AbortSignal.abort('early') }));

      const waiting = new AbortController();
      // Here the signal is part of the Request, in the other two cases it is an option. Both ways
      // have to work.
      const silent = reasonOf(request(new Request(`${from}/silent`, { signal: waiting.signal })));
      setTimeout(() => waiting.abort('waiting'), 100);

      const reading = new AbortController();
      // Resolves with the head, so the abort falls into the reading of the body. The long limit
      // keeps silence from ending it first.
      const stalled = await request(`${from}/stalled`, { signal: reading.signal, timeLimit: 60_000 });
      setTimeout(() => reading.abort('reading'), 100);
      return Promise.all([early, silent, reasonOf(stalled.text())]);
    }, from);
    expect(reasons).toEqual(['early', 'waiting', 'reading']);
  });
});

describe('a download', () => {
  test('keeps whatever the server answers in its file, and tells how far it is', async () => {
    const seen = await page.evaluate(async (from) => {
      const { download, fileSize, readText } = await platform<Files>('files');
      const fetchFile = async (name: string) => {
        const steps: [number, number | null][] = [];
        const { status, headers } = await download(`${from}/${name}`, `cache/${name}`, {
          onProgress: (...step) => steps.push(step),
        });
        // Progress may pause but not fall back. The first step has no predecessor and is compared
        // with 0.
        const rising = steps.every(([received], index) => received >= (steps[index - 1]?.[0] ?? 0));
        return { status, reason: headers['x-reason'], rising, last: steps.at(-1) };
      };
      return {
        answers: await Promise.all(['long', 'compressed', 'unannounced', 'refused'].map(fetchFile)),
        size: await fileSize('cache/compressed'),
        explanation: await readText('cache/refused'),
      };
    }, from);
    expect(seen).toEqual({
      answers: [
        { status: 200, rising: true, last: [LONG, LONG] },
        { status: 200, rising: true, last: [LONG, null] },
        { status: 200, rising: true, last: [1000, null] },
        { status: 404, reason: 'gone', rising: true, last: [11, null] },
      ],
      size: LONG,
      explanation: 'no such set',
    });
  });

  test('that fails or is cancelled leaves no file', async () => {
    const seen = await page.evaluate(async (from) => {
      const { download, listFolder, writeFile } = await platform<Files>('files');
      // The failed download aims at this name, so an older file there must not survive to be taken
      // for the new one.
      await writeFile('cache/broken', 'an older one');
      const cancel = new AbortController();
      const ends = await Promise.all([
        download(`${from}/broken`, 'cache/broken').catch((error: Error) => error.name),
        download(`${from}/stalled`, 'cache/stalled', {
          signal: cancel.signal,
          // Cancels at the first sign of progress, when the download is already under way. The
          // third one has a signal that was aborted before it began.
          onProgress: () => cancel.abort('enough'),
        }).catch((reason: unknown) => reason),
        download(`${from}/plain`, 'cache/plain', { signal: AbortSignal.abort('early') }).catch(
          (reason: unknown) => reason,
        ),
      ]);
      return { ends, left: await listFolder('cache') };
    }, from);
    expect(seen).toEqual({ ends: ['TypeError', 'enough', 'early'], left: [] });
  });
});

test('a phone without a network fails what runs and what begins, until it is back', async () => {
  const seen = await page.evaluate(async (from) => {
    const { request } = await platform<Http>('http');
    const { download } = await platform<Files>('files');
    const { network } = await platform<typeof import('@platform/network')>('network');
    const told: boolean[] = [];
    network.watch(() => told.push(network.online));
    const nameOf = (promise: Promise<unknown>) =>
      promise.then(
        () => 'done',
        (error: Error) => error.name,
      );

    // The request itself is awaited, so only its body is still open when the network goes. The
    // download is merely started, and both must fail.
    const reading = nameOf((await request(`${from}/stalled`)).text());
    const receiving = nameOf(download(`${from}/stalled`, 'cache/stalled'));
    device.change({ online: false });
    const offline = await Promise.all([
      reading,
      receiving,
      nameOf(request(`${from}/plain`)),
      nameOf(download(`${from}/plain`, 'cache/plain')),
    ]);
    device.change({ online: true });
    // The same two calls that failed offline are made again and have to succeed, so nothing of the
    // earlier state may linger.
    const online = await Promise.all([
      nameOf(request(`${from}/plain`)),
      nameOf(download(`${from}/plain`, 'cache/plain')),
    ]);
    return { offline, online, told };
  }, from);
  expect(seen).toEqual({
    offline: ['TypeError', 'TypeError', 'TypeError', 'TypeError'],
    online: ['done', 'done'],
    told: [false, true],
  });
});

test('the browser’s own network counts while nobody drives the phone', async () => {
  const online = () =>
    page.evaluate(async () => (await platform<typeof import('@platform/network')>('network')).network.online);
  expect(await online()).toBe(true);
  // Applies to the page's whole context. A page from browser.newPage has one to itself, so the
  // next test isn't cut off. The page learns of the change a little later, hence the poll.
  await page.context().setOffline(true);
  await expect.poll(online).toBe(false);
  await page.evaluate(() => device.change({ online: true }));
  // The browser is still offline at this point, so the true comes from the driven phone, whose
  // word now outranks the browser's.
  expect(await online()).toBe(true);
});
