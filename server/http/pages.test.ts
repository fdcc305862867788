/*
 * Runs servePages on a small app in a temporary folder and checks the status, type, caching,
 * packing and memory use of its answers. The tests call the answer function directly through get,
 * with no server or socket between. They share that function and the folder, so files that one
 * test writes and pages that it loads stay there for the next.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliDecompressSync, gunzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { servePages } from './pages.ts';

let folder: string;
let answer: ReturnType<typeof servePages>;

const get = (path: string, headers: Record<string, string> = {}) =>
  answer(new Request(`http://localhost${path}`, { headers }));

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-pages-'));
  // The secret lies beside app, not in it: a path that climbed out of the served folder would find
  // a real file.
  const files = {
    'secret.txt': 'not for the web',
    'app/index.html': 'the app',
    'app/phone/index.html': 'the phone',
    'app/service-worker.js': 'worker',
    'app/assets/code-4f5a6b7c.js': 'code'.repeat(1000),
    'app/assets/engine-4f5a6b7c.wasm': 'engine',
  };
  for (const [name, text] of Object.entries(files)) {
    await mkdir(join(folder, name, '..'), { recursive: true });
    await writeFile(join(folder, name), text);
  }
  answer = servePages(join(folder, 'app'));
});

afterAll(() => rm(folder, { recursive: true }));

// For /phone, reading the folder itself fails with EISDIR, which counts as missing, so its
// index.html is tried next. The ending .smith is no known file type, so that path gets the app,
// while .png is one and gets a 404.
test.each([
  ['/', 200, 'text/html; charset=utf-8', 'the app'],
  ['/card/1', 200, 'text/html; charset=utf-8', 'the app'],
  ['/u/mr.smith?k=1', 200, 'text/html; charset=utf-8', 'the app'],
  ['/phone/', 200, 'text/html; charset=utf-8', 'the phone'],
  ['/phone', 200, 'text/html; charset=utf-8', 'the phone'],
  ['/assets/engine-4f5a6b7c.wasm', 200, 'application/wasm', 'engine'],
  ['/assets/gone-4f5a6b7c.js', 404, 'application/json', undefined],
  ['/assets/', 404, 'application/json', undefined],
  ['/missing.png', 404, 'application/json', undefined],
  ['/..%2fsecret.txt', 404, 'application/json', undefined],
  ['/%2e%2e%5csecret.txt', 404, 'application/json', undefined],
  ['/%', 404, 'application/json', undefined],
])('%s answers %i %s', async (path, status, type, text) => {
  const response = await get(path);
  expect([response.status, response.headers.get('content-type')]).toEqual([status, type]);
  if (text) expect(await response.text()).toBe(text);
});

test('files with a hash in their name are kept for good, others are asked for again', async () => {
  expect((await get('/assets/code-4f5a6b7c.js')).headers.get('cache-control')).toContain('immutable');
  const worker = await get('/service-worker.js');
  expect(worker.headers.get('cache-control')).toBe('no-cache');
  const again = { 'if-none-match': worker.headers.get('etag')! };
  expect((await get('/service-worker.js', again)).status).toBe(304);
  // The text grows from 6 to 12 bytes, so the page's stamp changes even if both writes get the
  // same modification time.
  await writeFile(join(folder, 'app/service-worker.js'), 'newer worker');
  const newer = await get('/service-worker.js', again);
  expect([newer.status, await newer.text()]).toEqual([200, 'newer worker']);
});

test.each([
  ['gzip, deflate, br', 'br', brotliDecompressSync],
  ['gzip', 'gzip', gunzipSync],
])('a browser that takes %s gets %s', async (accepted, encoding, unpack) => {
  const response = await get('/assets/code-4f5a6b7c.js', { 'accept-encoding': accepted });
  const packed = Buffer.from(await response.arrayBuffer());
  expect(response.headers.get('content-encoding')).toBe(encoding);
  // Nothing unpacks the body on the way here, so the length must be that of the packed bytes.
  expect(response.headers.get('content-length')).toBe(String(packed.length));
  expect(unpack(packed).toString()).toBe('code'.repeat(1000));
});

test('a hundred readers of a large file that take their time share one copy of it', async () => {
  const SIZE = 8 << 20;
  await writeFile(join(folder, 'app/assets/large-4f5a6b7c.png'), new Uint8Array(SIZE));
  const read = () => get('/assets/large-4f5a6b7c.png');
  // Loads the file into the cache first, so that the shared copy is already counted in the figure
  // before.
  await read();
  const before = process.memoryUsage().arrayBuffers;
  const answers = await Promise.all(Array.from({ length: 100 }, read));
  const readers = answers.map((answer) => answer.body!.getReader());
  await Promise.all(readers.map((reader) => reader.read()));
  // A copy for each reader would take 800 MiB, while the limit is 80 MiB. Pieces of 64 KiB for 100
  // readers come to about 6 MiB.
  expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(10 * SIZE);
  await Promise.all(readers.map((reader) => reader.cancel()));
});
