/*
 * Runs the one-time rewrite of scanned and measured cards on a store in memory and compares the
 * lists that it leaves behind and the counts that it returns. A small card map made here drives
 * those runs, so their results don't depend on the bundled map. The last two tests call the map's
 * parser and resolver directly, one of them with the bundled map.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { createV3Resolver, parseCardMap } from './cardMap';
import { runV3DeviceRemap } from './deviceRemap';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));

/**
 * Values are kept as JSON text, as the code reads them. `set` takes text that is already encoded
 * and must not encode it again; `read` is for keys that exist.
 */
function storeWith(lists: Record<string, unknown>) {
  const values = new Map(Object.entries(lists).map(([key, value]) => [key, JSON.stringify(value)]));
  return {
    getText: (key: string) => values.get(key) ?? null,
    set: (key: string, value: unknown) => void values.set(key, String(value)),
    read: (key: string) => JSON.parse(values.get(key)!) as unknown,
  };
}

const CARDS = [
  ['141250', 141250, 'ch'],
  ['247469', 260710, 'ch'],
  ['566378', 566378, 'n', { mb: 'mb', pb: 'pb', rh: 'pb' }],
];
const run = (store: ReturnType<typeof storeWith>) =>
  runV3DeviceRemap(store, async () => createV3Resolver({ format: 2, cards: CARDS }));

test('scanned cards take the ids and printings of today, once', async () => {
  // Each pair holds a stored row and what must become of it. An unlisted printing falls back to
  // the card's own ("rh" to "ch"), a listed one is translated ("rh" to "pb"), and a row without a
  // printing gets none. Card 999999 isn't in the map and keeps its printing aside, '0123' stays
  // untouched, and undefined means that the row is dropped.
  const rows = [
    [
      { cardId: '141250', variant: 'rh' },
      { cardId: '141250', variant: 'ch' },
    ],
    [{ cardId: '141250' }, { cardId: '141250' }],
    [
      { cardId: '566378', variant: 'rh' },
      { cardId: '566378', variant: 'pb' },
    ],
    [
      { cardId: '247469', variant: 'no' },
      { cardId: '260710', variant: 'ch' },
    ],
    [
      { cardId: '999999', variant: 'rh' },
      { cardId: '999999', v3Variant: 'rh' },
    ],
    [
      { cardId: '0123', variant: 'rh' },
      { cardId: '0123', variant: 'rh' },
    ],
    [{ cardId: 'xy-7', variant: 'rh' }, undefined],
  ];
  const ids = rows.map((_, index) => index + 1);
  const store = storeWith({
    'cardScanner.scanListIds': ids,
    'cardScanner.scanListData': Object.fromEntries(rows.map(([older], index) => [index + 1, older])),
  });
  expect(await run(store)).toEqual({ dropped: 1, cleared: 0 });
  expect(store.read('cardScanner.scanListIds')).toEqual(ids.slice(0, -1));
  expect(store.read('cardScanner.scanListData')).toEqual(
    Object.fromEntries(rows.slice(0, -1).map(([, now], index) => [index + 1, now])),
  );
  // An older id is put back after the run. It would become 260710 if the list were rewritten
  // again, so its survival shows that the stored mark is respected.
  store.set('cardScanner.scanListData', '{"1":{"cardId":"247469"}}');
  expect(await run(store)).toEqual({ dropped: 0, cleared: 0 });
  expect(store.read('cardScanner.scanListData')).toEqual({ 1: { cardId: '247469' } });
});

test('a measured card that nobody knows any more keeps its measures', async () => {
  const list = [{ id: 1, match: { id: 'xy-7' } }, { id: 2, match: { id: '247469' } }, { id: 3 }];
  const store = storeWith({ 'centering.list': list });
  // The first entry loses only its match and counts as cleared. The third never had one and
  // doesn't count.
  expect(await run(store)).toEqual({ dropped: 0, cleared: 1 });
  expect(store.read('centering.list')).toEqual([{ id: 1 }, { id: 2, match: { id: '260710' } }, { id: 3 }]);
});

test('the map knows cards of the catalogue', () => {
  const resolve = createV3Resolver();
  expect(resolve('FL01-6', 'sh')).toEqual({ itemId: 604006, variant: 'sh' });
  expect(resolve('FL01-6', 'no')).toEqual({ itemId: 604006, variant: 'n' });
});

test('a printing can be a card of its own, and a prefix the language', () => {
  // The second card has the item id 0, which the parser passes over without an error, so one card
  // is left. The language comes from "mcd13", the part before the last hyphen.
  const cards = [
    ['mcd13-1', 5, 'n', { rh: [6, 'h'] }],
    ['broken', 0, 'n'],
  ];
  expect(parseCardMap({ format: 2, cards }).size).toBe(1);
  const resolve = createV3Resolver({ format: 2, cards });
  expect(resolve('mcd13-1', 'rh')).toEqual({ itemId: 6, variant: 'h', language: 'fr' });
  expect(resolve('mcd13-1', 'no')).toEqual({ itemId: 5, variant: 'n', language: 'fr' });
  expect(resolve('other', 'no')).toBeNull();
  expect(() => parseCardMap({ format: 1, cards })).toThrow('unsupported format');
});
