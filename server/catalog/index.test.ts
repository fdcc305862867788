/*
 * Runs the card service on a temporary folder and questions it through `handle`, as a client would
 * over HTTP. The setup first fills the folder with tiny downloads and then opens the service on
 * it. All tests share this service, its clock and one card. The correction test renames and
 * reprices that card for good, so the test after it can't look for the old name.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { FILE_SCHEMA_VERSIONS, type DataManifest, type ValuesDeltaPage } from '@formats/cardData';
import { setsOf } from './cards/catalogue.ts';
import { openCardService, type CardService } from './index.ts';
import { Downloads, EDITION, type Contents } from './updates/downloads.ts';

const HOST = 'http://cards.test:8123';
let now = Date.parse('2026-12-24T12:00:00Z');
/**
 * Each look at the clock moves it on by a millisecond, so time passes but the day stays the same,
 * which the expected dates below rely on.
 */
const clock = { now: () => now++ };
/**
 * Needs a worth, so that there are prices to compare, and a picture for the last test. If the
 * catalogue has no such set, the file fails while loading.
 */
const card = setsOf(1001)
  .find(({ name }) => name === 'Paper Bridge')!
  .items()
  .find(({ worth, hasPicture }) => worth && worth > 5 && hasPicture)!;

let folder: string;
let service: CardService;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-cards-'));
  // Replaces the real files, which take some seconds to build, by small ones.
  const small: Contents['catalog'] = ({ now }) => ({
    upTo: now,
    valuesUpTo: now,
    // The manifest test compares sizes and moments, not what the files say, so one short text will
    // do for all types.
    async *write() {
      yield 'a file';
    },
  });
  const contents = { catalog: small, values: small, hash: small, 'market-index': small, 'set-index': small };
  const files = await Downloads.open(join(folder, 'downloads'), { clock, contents }, () => {});
  // Asks for every file of every category in turn, so that they exist before the service opens the
  // same folder.
  for (const id of [3, 85, 1001] as const) for (const { name } of files.files(id)) await files.path(name);
  await files.close();
  service = await openCardService({ data: folder, clock, key: 'public-key', base: '/stravo', say: () => {} });
});
afterAll(async () => {
  // The service has to be closed first, as it works in the folder that is removed next.
  await service.close();
  await rm(folder, { recursive: true });
});

const ask = (path: string, init?: RequestInit) => service.handle(new Request(`${HOST}/stravo${path}`, init));
const manifest = async () =>
  (await (await ask('/storage/v1/object/public/data-manifest/v1/manifest.json')).json()) as DataManifest;

test('the manifest lists files at addresses of this very server, with their true size', async () => {
  const { categories, deltaBaseUrl } = await manifest();
  expect(deltaBaseUrl).toBe(`${HOST}/stravo/v1`);
  expect(categories.map(({ categoryId }) => categoryId)).toEqual([3, 85, 1001]);
  for (const { files, catalog, values } of categories) {
    // Both sides are sorted because the order doesn't matter: each file type must be there exactly
    // once.
    expect(files.map(({ fileType }) => fileType).sort()).toEqual(Object.keys(FILE_SCHEMA_VERSIONS).sort());
    for (const { publicUrl, byteSize, sourceMaxUpdatedAt } of files) {
      // Uses the address just as the manifest gives it, which shows that it leads back to this
      // service.
      const response = await service.handle(new Request(publicUrl));
      expect(Number(response.headers.get('content-length'))).toBe(byteSize);
      expect((await response.arrayBuffer()).byteLength).toBe(byteSize);
      // Otherwise a freshly installed catalogue would already be too old to be updated.
      expect(sourceMaxUpdatedAt! >= catalog.deltaFloor! && sourceMaxUpdatedAt! >= values.deltaFloor!).toBe(
        true,
      );
    }
  }
});

const KEY = { apikey: 'public-key' };
const history = (body: string) => ({ method: 'POST', headers: KEY, body });
// Each row holds a path, the request's options, the status and a part of the body. `Request`
// itself resolves the `..` in one path, so the service sees `public/index.json`. `constructor` is
// a name that ordinary objects inherit, so a careless lookup of tables would find it. The bodies
// with `toString` set to 1 hold objects that throw when they are turned into text.
test.each([
  [
    '/storage/v1/object/public/data-files/catalog-3-1.sqlite',
    {},
    400,
    { statusCode: '404', error: 'not_found' },
  ],
  ['/storage/v1/object/public/data-files/../index.json', {}, 400, { error: 'not_found' }],
  ['/storage/v1/object/public/assets/cards/1.webp', {}, 400, { error: 'not_found' }],
  ['/rest/v1/exchange_rates', {}, 401, { message: 'No API key found in request' }],
  ['/rest/v1/exchange_rates', { headers: { apikey: 'guess' } }, 401, { message: 'Invalid API key' }],
  ['/rest/v1/constructor', { headers: KEY }, 404, { code: 'PGRST205' }],
  ['/functions/v1/get-price-history', { method: 'POST', body: '{}' }, 401, {}],
  ['/functions/v1/get-price-history', history('no json'), 400, { success: false }],
  ['/functions/v1/get-price-history', history('{"itemId":1,"timeframe":"2d"}'), 400, { success: false }],
  ['/functions/v1/get-price-history', history('{"itemId":1,"timeframe":{"toString":1}}'), 400, {}],
  [
    '/functions/v1/get-price-history',
    history('{"itemId":1,"timeframe":"7d","source":"graded","grade":{"toString":1}}'),
    400,
    {},
  ],
  ['/v1/get-values-delta?categoryId=4&since=2026-01-01T00:00:00Z&until=2026-01-02T00:00:00Z', {}, 400, {}],
  ['/v1/get-catalog-delta?categoryId=3&since=2026-01-01&until=2026-01-02T00:00:00Z', {}, 400, {}],
  ['/v1/get-everything', {}, 404, {}],
])('%s is refused as the hosted service would', async (path, init, status, body) => {
  const response = await ask(path, init);
  expect(response.status).toBe(status);
  // Parsing comes first, so even a row that expects `{}` demands a JSON body.
  expect(await response.json()).toMatchObject(body);
});

test('a correction by hand arrives with the next update, in histories too', async () => {
  // The manifest from before the change gives the start of the range, and the one after it the
  // end. Category 1001 is the third in the list.
  const before = (await manifest()).categories[2]!;
  await service.change(card.id, { price: 88.8, name: 'Renamed Card' });
  // Words from the new name and from the set's name find the card together.
  expect(await service.find('renamed paper bridge')).toMatchObject([{ id: card.id, price: 88.8 }]);

  const after = (await manifest()).categories[2]!;
  const changes = async (kind: 'catalog' | 'values') => {
    const range = { since: before[kind].watermark!, until: after[kind].watermark! };
    const query = new URLSearchParams({ categoryId: '1001', ...range });
    return (await ask(`/v1/get-${kind}-delta?${query}`)).json();
  };
  expect(await changes('catalog')).toMatchObject({ items: [{ id: card.id, name: 'Renamed Card' }] });
  const { valuesSummary, valuesVariants } = (await changes('values')) as ValuesDeltaPage;
  expect(valuesSummary).toMatchObject([{ item_id: card.id, pc_market: 88.8 }]);
  // One corrected price brings a row for each printing, in the card's own order.
  expect(valuesVariants.map((row) => row.variant_code)).toEqual(card.printings);

  const asked = { itemId: card.id, timeframe: '30d', market: 'pc', withOldest: true };
  const answer = await (await ask('/functions/v1/get-price-history', history(JSON.stringify(asked)))).json();
  expect(answer).toMatchObject({
    success: true,
    market: 'pc',
    oldestTime: expect.stringMatching(/ 00:00:00\+00$/),
  });
  // Both ends count: from 30 days ago up to today makes 31 points.
  expect(answer.dataPoints).toHaveLength(31);
  // Today's point is priced at the present moment and not at the day's end, and so already shows
  // the correction.
  expect(answer.dataPoints.at(-1)).toEqual({ time: '2026-12-24 00:00:00+00', pc_market: 88.8 });

  // Neither a name of mere blanks nor an id without a card may be stored.
  await expect(service.change(card.id, { name: ' ' })).rejects.toThrow();
  await expect(service.change(7, { price: 1 })).rejects.toThrow();
});

test('pictures are drawn, and tables read as the app reads them', async () => {
  // Searches by number and set, since the card has another name by now.
  const [found] = await service.find(`${card.number} paper bridge`);
  expect(found!.picture, 'a phone that keeps it must see the next edition all the same').toMatch(
    `${card.id}.webp?edition=${EDITION}`,
  );
  const picture = await service.handle(new Request(`${HOST}${found!.picture}`));
  expect(picture.headers.get('cache-control')).toContain('immutable');
  // A WebP file is a RIFF container, which names its format in bytes 8 to 11.
  expect(Buffer.from(await picture.arrayBuffer()).toString('latin1', 8, 12)).toBe('WEBP');

  const rates = await (
    await ask('/rest/v1/exchange_rates?select=currency,rate_from_usd', { headers: KEY })
  ).json();
  expect(rates).toHaveLength(37);
  expect(rates).toContainEqual({ currency: 'USD', rate_from_usd: 1 });

  // Promos with `sta` are printed as `h` too, so this card has two printings to map.
  const promo = setsOf(3)
    .find(({ name }) => name === 'Lost Atlas Promos')!
    .items()
    .find(({ printings }) => printings.includes('sta'))!;
  const query = `select=source_item_id,variant_id&item_id=eq.${promo.id}&source=eq.tcgp&variant_id=not.is.null`;
  // The row for `h` carries the card's own id. For `sta` any number will do, as the test only asks
  // that there is one.
  expect(await (await ask(`/rest/v1/item_maps?${query}`, { headers: KEY })).json()).toEqual([
    { source_item_id: promo.id, variant_id: 'h' },
    { source_item_id: expect.any(Number), variant_id: 'sta' },
  ]);
});
