import { mkdir, mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { get, type OutgoingHttpHeaders } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from './backend/index.ts';
import type { CardService } from './catalog/index.ts';
import { senderAt } from './http/sender.ts';
import { whileStarting } from './http/starting.ts';
import type { Service } from './service.ts';
import { CannotStart } from './settings.js';
import { startServer, type RunningServer, type ServerOptions } from './start.ts';

const PIKACHU = { id: 7, name: '<b>Pikachu</b>', set: 'Base', number: '58', price: 12.5, picture: null };

const changes: unknown[] = [];
const closed: string[] = [];

const service = (name: string): Service => ({
  handle: async (request) => Response.json({ name, path: new URL(request.url).pathname }),
  close: async () => void closed.push(name),
});

const cards: CardService = {
  ...service('cards'),
  find: async () => [PIKACHU],
  change: async (id, to) => void changes.push({ id, ...to }),
  worthByDay: async () => ({ points: [], truncated: false }),
  appraise: async () => [],
  collectibles: async () => [],
  placesOf: async () => [],
  portrait: async () => undefined,
  quotes: async () => [],
  movers: async () => [],
};

/** A stand-in for the community without reports or made-up collectors. */
const community = { moderation: { reports: async () => [], madeUp: async () => [] } };

let folder: string;
let server: RunningServer;

const start = (options: Partial<ServerOptions> = {}) =>
  startServer(
    { data: join(folder, 'data'), pages: join(folder, 'pages'), ...options },
    {
      openCards: async () => cards,
      openAccounts: async ({ sendMail }) => {
        await sendMail({ to: 'misty@example.org', subject: 'Your code', text: 'Enter 402931 <now>.' });
        return { ...service('backend'), community } as unknown as Backend;
      },
    },
  );

const post = (path: string, body: unknown, headers = {}) =>
  fetch(server.address + path, { method: 'POST', body: JSON.stringify(body), headers });

const data = async (path: string): Promise<unknown> =>
  (await fetch(server.address + path, { headers: { accept: 'application/json' } })).json();

/** Sends headers that fetch doesn't allow. */
const statusOf = (path: string, headers: OutgoingHttpHeaders, at = server.address) =>
  new Promise((resolve) => get(at + path, { headers }, (answer) => resolve(answer.resume().statusCode)));

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-server-'));
  await mkdir(join(folder, 'pages'));
  await writeFile(join(folder, 'pages', 'index.html'), 'the app');
  server = await start({ today: '2026-12-24' });
});

afterAll(async () => {
  await server.close();
  await rm(folder, { recursive: true });
});

test('whoever opens the app while the server starts sees a page that looks again by itself', async () => {
  const answer = whileStarting(async () => new Response('the icon'));
  const ask = (path: string, accept: string) =>
    answer(new Request(`http://127.0.0.1${path}`, { headers: { accept } }), senderAt(''));
  const page = await ask('/set/2', 'text/html,*/*;q=0.8');
  expect([page.status, page.headers.get('content-type')]).toEqual([503, 'text/html; charset=utf-8']);
  expect(await page.text()).toContain('http-equiv="refresh"');
  expect(await (await ask('/icon.svg', 'image/*')).text()).toBe('the icon');
  expect(await (await ask('/rest/v1/lists', '*/*')).json()).toHaveProperty('message');
});

test('each path goes to the service that answers it, and any page may ask', async () => {
  for (const [path, name] of [
    ['/stravo/rest/v1/item_maps', 'cards'],
    ['/auth/v1/token', 'backend'],
    ['/storage/v1/object/public/avatars/a.svg', 'backend'],
  ]) {
    const answer = await fetch(server.address + path, { headers: { origin: 'https://elsewhere.example' } });
    expect(await answer.json()).toEqual({ name, path });
    expect(answer.headers.get('access-control-allow-origin')).toBe('*');
    // An uploaded file that contains a script must not run it.
    expect(answer.headers.get('content-security-policy')).toContain('sandbox');
  }
  expect(await (await fetch(`${server.address}/set/2`)).text()).toBe('the app');
  const question = await fetch(`${server.address}/rest/v1/lists`, {
    method: 'OPTIONS',
    headers: { 'access-control-request-method': 'POST', 'access-control-request-headers': 'apikey,prefer' },
  });
  expect([question.status, question.headers.get('access-control-allow-headers')]).toEqual([
    204,
    'apikey,prefer',
  ]);
});

test('the desk serves the person at it, and nobody who comes by the port of the app', async () => {
  const own = new URL(server.address).host;
  // A proxy on this machine that doesn't say for whom it asks looks like a local request, so the app's port must only
  // redirect.
  const way = await fetch(`${server.address}/desk/mail?all`, { redirect: 'manual' });
  expect([way.status, await way.text()]).toEqual([307, '']);
  expect(way.headers.get('location')).toBe(`${server.deskAddress}/desk/mail?all`);
  for (const [at, found] of [
    [server.address, 307],
    [server.deskAddress, 200],
  ] as const) {
    expect(await statusOf('/desk/mail', { host: own }, at)).toBe(found);
    expect(await statusOf('/desk/mail', { host: own.replace('127.0.0.1', 'localhost') }, at)).toBe(found);
    expect(await statusOf('/desk/mail', { host: own.replace('127.0.0.1', 'rebound.example') }, at)).toBe(403);
    expect(await statusOf('/desk/mail', { host: own, 'x-forwarded-for': '192.0.2.1' }, at)).toBe(403);
  }

  const move = (headers: Record<string, string>) => post('/desk/today', { day: '2027-01-02' }, headers);
  expect((await move({ origin: 'https://elsewhere.example' })).status).toBe(403);
  expect((await move({ 'sec-fetch-site': 'same-site', origin: 'http://localhost:3000' })).status).toBe(403);
  expect(server.clock.today()).toBe('2026-12-24');
  expect((await move({ 'sec-fetch-site': 'same-origin' })).status).toBe(204);
  expect(server.clock.today()).toBe('2027-01-02');
});

test('the app of this machine asks the desk to vouch for somebody, and no other page can', async () => {
  const { port } = new URL(server.address);
  const allowed = async (path: string, origin: string) => {
    const answer = await fetch(server.address + path, { headers: { accept: 'application/json', origin } });
    return [answer.status, answer.headers.get('access-control-allow-origin')];
  };
  for (const own of [server.address, `http://localhost:${port}`]) {
    expect(await allowed('/desk/sign-in', own)).toEqual([200, own]);
    expect(await allowed('/desk/mail', own)).toEqual([200, null]);
  }
  for (const other of ['http://localhost:3000', 'https://elsewhere.example', 'null']) {
    expect(await allowed('/desk/sign-in', other)).toEqual([200, null]);
  }
});

test('mails and cards are shown escaped, and a correction holds only what was changed', async () => {
  const mail = await (await fetch(`${server.address}/desk/mail`)).text();
  expect(mail).toContain('<p class="code">402931</p>');
  expect(mail).toContain('&lt;now&gt;');
  expect(await data('/desk/mail')).toMatchObject([{ to: 'misty@example.org' }]);

  const found = await (await fetch(`${server.address}/desk/cards?find="><script>`)).text();
  expect(found).toContain('&lt;b&gt;Pikachu');
  expect(found).not.toContain('<script>');
  const form = { id: '7', find: 'pika', oldName: 'Pikachu', name: 'Raichu', oldPrice: '12.5' };
  const save = (price: string) =>
    fetch(`${server.deskAddress}/desk/cards`, {
      method: 'POST',
      body: new URLSearchParams({ ...form, price }),
      redirect: 'manual',
    });
  expect((await save('12.5')).headers.get('location')).toBe('/desk/cards?find=pika#card-7');
  expect((await save('much')).status).toBe(400);
  expect(changes).toEqual([{ id: 7, name: 'Raichu' }]);
});

test('a fault is put from outside and strikes once', async () => {
  expect((await post('/desk/faults', { kind: 'broken', path: '/' })).status).toBe(400);
  await post('/desk/faults', { kind: 503, path: '/rest/v1/lists?id=*', times: 1 });
  const ask = async (query: string) => (await fetch(`${server.address}/rest/v1/lists${query}`)).status;
  expect([await ask(''), await ask('?id=1'), await ask('?id=1')]).toEqual([200, 503, 200]);
});

test('reports outlive the server, newest first, and old ones make room', async () => {
  const report = {
    kind: 'error',
    at: '2026-12-24T18:00:00.000Z',
    session: 'one',
    name: 'crash',
    details: { text: '' },
  };
  expect((await post('/reports', [report, { ...report, kind: 'log', name: 'later' }])).status).toBe(204);
  expect((await post('/reports', [{ ...report, kind: 'rumour' }])).status).toBe(400);
  expect((await post('/reports', [{ ...report, at: { toString: 1 } }])).status).toBe(400);
  const nested = `${'['.repeat(60_000)}${']'.repeat(60_000)}`;
  const deep = JSON.stringify([{ ...report, details: 0 }]).replace(':0', `:${nested}`);
  expect((await fetch(`${server.address}/reports`, { method: 'POST', body: deep })).status).toBe(400);
  expect((await post('/reports', [report], { origin: 'https://elsewhere.example' })).status).toBe(403);
  await server.close();
  expect(closed.sort()).toEqual(['backend', 'cards']);
  // A line that was cut off because the server was killed while writing.
  await writeFile(join(folder, 'data/desk/reports.jsonl'), '\n{"kind":"err', { flag: 'a' });
  server = await start();
  await post('/reports', [{ ...report, name: 'last' }]);
  expect(await data('/desk/reports')).toMatchObject([{ name: 'last' }, { name: 'later' }, { name: 'crash' }]);
  expect(await data('/desk/reports?kind=log')).toMatchObject([{ name: 'later' }]);

  const large = { ...report, name: 'large', details: 'x'.repeat(700_000) };
  for (let times = 0; times < 5; times++) await post('/reports', [large]);
  const files = await readdir(join(folder, 'data/desk'));
  const sizes = await Promise.all(
    files.map(async (name) => (await stat(join(folder, 'data/desk', name))).size),
  );
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(3_000_000);
  expect(((await data('/desk/reports')) as unknown[]).length).toBeGreaterThan(1);
});

test('a folder or a port that is not free is left as it was', async () => {
  await expect(start()).rejects.toThrow(/in use by another/);
  const free = join(folder, 'free');
  const port = Number(new URL(server.address).port);
  await expect(start({ data: free, port })).rejects.toThrow(`Port ${port} is taken`);
  // The failed start has released the folder, so the next one can use it.
  await (await start({ data: free })).close();

  await writeFile(join(free, 'version'), '99\n');
  await expect(start({ data: free })).rejects.toThrow(/newer Varnelle/);
  await expect(start({ data: join(folder, 'pages') })).rejects.toThrow(/other things/);
  expect(await readdir(join(folder, 'pages'))).toEqual(['index.html']);
  await expect(start({ data: join(folder, 'pages/index.html') })).rejects.toThrow(CannotStart);
});
