// The server as a process that people start, stop and kill, and its pages in a browser that has others open.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { startServer, type RunningServer } from '../../server/start.ts';
import { launch } from '../support/browser.ts';

let folder: string;

beforeAll(async () => {
  // A new folder for each run. The tests keep apart by using different folders inside it, and
  // share `data` where one is to find what another server left.
  folder = await mkdtemp(join(tmpdir(), 'varnelle-process-'));
});

afterAll(() => rm(folder, { recursive: true }));

/**
 * Starts the built program with `PATH` and the settings given here, and nothing else from the
 * environment, so a variable set on the machine can't change the outcome. Port 0 lets the system
 * pick a free one. `settings` comes last and can replace both the port and the data folder.
 */
function run(settings: Record<string, string> = {}, ...args: string[]) {
  const server = spawn(process.execPath, [inject('program'), ...args], {
    env: { PATH: process.env.PATH, PORT: '0', DATA: join(folder, 'data'), ...settings },
  });
  // One object that keeps filling up: whoever holds it sees later output too.
  const said = { out: '', error: '' };
  server.stderr.on('data', (text) => (said.error += text));
  const ready = new Promise<string>((resolve, reject) => {
    server.stdout.on('data', (text) => {
      said.out += text;
      // Output can arrive in pieces, so the whole of it is searched each time, for a line that
      // starts with `http` and ends with a slash.
      const address = /^http.*\/$/m.exec(said.out)?.[0];
      if (address) resolve(address);
    });
    // Has no effect once the address is known, since a promise settles only once.
    server.once('close', () => reject(new Error(`It ended: ${said.error}`)));
  });
  // Tests that stop the server early don't await this, and its failure isn't an error then.
  ready.catch(() => {});
  // All that it said has been read by then, which isn't so when it exits.
  const ended = once(server, 'close').then(([code]) => code as number | null);
  return { said, ready, ended, kill: (signal: NodeJS.Signals) => server.kill(signal) };
}

test('a killed server starts again on its data, and one that is asked to stop ends in order', async () => {
  const halfway = run();
  // Waits just for the first sign of life, so that the kill falls into the start or right after
  // it.
  while (!halfway.said.out) await new Promise((resolve) => setTimeout(resolve, 10));
  // A process can't catch this signal, so the server gets no chance to close its database.
  halfway.kill('SIGKILL');
  await halfway.ended;

  // Two servers with the same folder would ruin its database, so only one of them may start.
  const atOnce = [run(), run(), run()];
  // Any of the three may win. `Promise.any` passes over those that fail, and each address is
  // exchanged for its server, so that the winner can be told from the others.
  const first = await Promise.any(atOnce.map((server) => server.ready.then(() => server)));
  const address = await first.ready;
  for (const other of atOnce.filter((server) => server !== first)) {
    expect(await other.ended).toBe(1);
    expect(other.said.error).toMatch(/^The data folder .* is in use by another Varnelle server\.\n$/);
  }
  const report = { kind: 'log', at: new Date(), session: 'one', name: 'before the end' };
  expect((await fetch(`${address}reports`, { method: 'POST', body: JSON.stringify([report]) })).ok).toBe(
    true,
  );

  // Has a data folder of its own, so that the port is the only thing in its way.
  const onSamePort = run({ PORT: new URL(address).port, DATA: join(folder, 'other') });
  expect(await onSamePort.ended).toBe(1);
  expect(onSamePort.said.error).toMatch(/^Port \d+ is taken .*\n$/);
  // Killed right after it took the report: what the server has confirmed must be on the disk
  // already, where the third server finds it.
  first.kill('SIGKILL');
  await first.ended;

  const third = run();
  expect(await (await fetch(`${await third.ready}desk/reports`)).text()).toContain('before the end');
  third.kill('SIGTERM');
  // Code 0 and not null: the server handled the signal and ended by itself, without a complaint.
  expect([await third.ended, third.said.error]).toEqual([0, '']);
  // The address is still the last line, so nothing was printed while stopping.
  expect(third.said.out.trimEnd().split('\n').at(-1)).toBe(await third.ready);
}, 240_000);

test.each([
  ['an argument', {}, ['--port=80']],
  ['an unknown setting', { VARNELLE_PORT: '80' }, []],
  ['a missing certificate', { VARNELLE_CERTIFICATE: 'none.pem', VARNELLE_CERTIFICATE_KEY: 'none.pem' }, []],
  ['a folder that cannot be', { DATA: '/dev/null/data' }, []],
  ['a foreign address', { HOST: '192.0.2.1' }, []],
])('%s ends the start with one sentence', async (_, settings, args) => {
  const server = run({ DATA: join(folder, 'refused'), ...settings }, ...args);
  // Each case must end by itself with code 1. The settings of a case win over the data folder
  // given here, which the case with the impossible folder needs.
  expect(await server.ended).toBe(1);
  // Exactly one line that ends with a full stop. A stack trace has more lines and would fail.
  expect(server.said).toEqual({ out: '', error: expect.stringMatching(/^[^\n]+\.\n$/) });
});

/** The eight bytes in `page.js` are the smallest WebAssembly module. */
const PAGES = {
  'index.html': '<script src="/page.js" type="module"></script><script>document.title = "inline"</script>',
  'frame.html': 'A page of its own',
  'page.js': `
    const EMPTY = Uint8Array.of(0, 97, 115, 109, 1, 0, 0, 0);
    const frame = document.createElement('iframe');
    frame.src = '/frame.html';
    const framed = new Promise((resolve) => (frame.onload = () => resolve(frame.contentDocument.body.innerText)));
    document.documentElement.append(frame);
    const worker = new Worker('/worker.js', { type: 'module' });
    const worked = new Promise((resolve) => (worker.onmessage = ({ data }) => resolve(data)));
    await WebAssembly.instantiate(EMPTY);
    document.title = [await framed, await worked, 'WebAssembly in the page'].join(', ');`,
  'worker.js': `
    await WebAssembly.instantiate(Uint8Array.of(0, 97, 115, 109, 1, 0, 0, 0));
    postMessage('WebAssembly in a worker');`,
};

test('pages may do what the app needs, meet the faults, and none from elsewhere drives the desk', async () => {
  const pages = join(folder, 'pages');
  await mkdir(pages);
  for (const [name, text] of Object.entries(PAGES)) await writeFile(join(pages, name), text);
  // Declared outside the `try`, so that `finally` can close whichever of the two was started when
  // the other failed.
  let server: RunningServer | undefined;
  let browser: Browser | undefined;
  try {
    // The day is fixed, so the text for the following day is known in advance.
    server = await startServer({ data: join(folder, 'data'), pages, today: '2026-12-24' });
    browser = await launch();
    const page = await browser.newPage();
    await page.goto(server.address);
    // Ends at the first title that isn't empty. If the inline script were allowed to run, "inline"
    // could end the wait and fail the comparison.
    await page.waitForFunction(() => document.title);
    expect(await page.title()).toBe('A page of its own, WebAssembly in a worker, WebAssembly in the page');

    // If the server just closed the connection, the browser would repeat the request, and the app wouldn't see a fault.
    server.faults.put({ kind: 'refuse', path: '/frame.html', times: 1 });
    const outcome = await page.evaluate(() =>
      fetch('/frame.html').then(
        () => 'answered',
        () => 'no answer',
      ),
    );
    expect(outcome).toBe('no answer');

    await page.goto(`${server.address}/desk/today`);
    await page.getByRole('button', { name: 'One day on' }).click();
    await page.getByText('Friday, 25 December 2026').waitFor();

    // Another program's page on this machine: the same site, but not the same origin.
    await page.route('http://127.0.0.1:1/', (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: `<form method="post" action="${server!.address}/desk/today"><button name="day" value="2030-01-01">Win</button></form>`,
      }),
    );
    await page.goto('http://127.0.0.1:1/');
    // A browser sends a plain form to another origin without asking first, so it is the server
    // that has to turn it down.
    await page.getByRole('button').click();
    await page.getByText('Only the desk itself').waitFor();
    // The refusal on the page isn't proof enough: the clock must still show the day that the
    // desk's own button set.
    expect(server.clock.today()).toBe('2026-12-25');
  } finally {
    // The browser goes first, so that it no longer holds connections when the server closes.
    await browser?.close();
    await server?.close();
  }
});
