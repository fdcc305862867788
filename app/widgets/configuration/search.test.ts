/*
 * Runs `searchWidgetItems` against two small databases: a catalogue, and user data that belongs to
 * `ann`. Both are filled once and only read afterwards, so no case depends on another. The table
 * checks which ids are found and in what order, and the last test checks the texts that a found
 * card carries.
 */
import '@app/testing/browser';
import { openDatabase } from '@platform/sqlite';
import { beforeAll, expect, test, vi } from 'vitest';
import { fillCatalog } from '@app/testing/catalog';
import { getWriterDb } from '@app/lib/catalog/db';
import { searchWidgetItems, type WidgetSearch } from './search';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
// The search opens its databases through this module, so it meets the ones filled below.
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));

const ASKED: WidgetSearch = {
  ...{ query: '', region: 'en', scope: 'all', preferLocalNames: false, ownerUserId: 'ann' },
};
const item = { category_id: 3, set_id: 1, product_type: 1 };

beforeAll(async () => {
  // Items 4 and 5 are there to be left out: one is inactive, the other of another category.
  // `otter` and `Otter` are equal when case is ignored, so their numbers decide the order, 7/20
  // before 7/30.
  await fillCatalog(await getWriterDb(), {
    sets: [
      { id: 1, category_id: 3, name: 'Tidepool', code: 'TP' },
      { id: 2, category_id: 3, name: 'Red Cliffs', code: 'RC' },
    ],
    items: [
      { ...item, id: 1, name: 'otter', number: '7/20' },
      { ...item, id: 2, name: 'Otter', number: '7/30', set_id: 2, name_local: 'カワウソ' },
      { ...item, id: 3, name: 'Heron', number: null, name_local: '' },
      { ...item, id: 4, name: 'Otter', number: '9/20', active: 0 },
      { ...item, id: 5, name: 'Otter', number: '8/20', category_id: 85 },
    ],
  });
  // Card 2 is collected twice and has to be found once. Cards 4 and 5 are collected too, but the
  // catalogue's conditions still keep them out.
  const owned = await openDatabase('userdata.db');
  await owned.script(`
    CREATE TABLE sync_state (id INTEGER, owner_user_id TEXT);
    CREATE TABLE collection_items (item_id INTEGER);
    CREATE TABLE watchlist_items (item_id INTEGER);
    INSERT INTO sync_state VALUES (1, 'ann');
    INSERT INTO collection_items VALUES (3), (2), (2), (1), (4), (5);`);
});

// `found` holds the ids in their expected order. `undefined` expects an unavailable catalogue,
// which `zh` gives because no item here is of its category.
test.each<[what: string, asked: Partial<WidgetSearch>, found: number[] | undefined]>([
  ['everything, without a word', {}, []],
  ['by a word, as a card and as the beginning of one', { query: ' ott' }, [1, 2]],
  ['by card and set', { query: 'otter cliffs' }, [2]],
  ['by signs alone', { query: '!!', scope: 'collected' }, []],
  ['their own cards, by name and number', { scope: 'collected' }, [3, 1, 2]],
  ['their own cards by a word', { scope: 'collected', query: 'heron' }, [3]],
  ['what nobody watches', { scope: 'watched' }, []],
  ["somebody else's cards", { scope: 'collected', ownerUserId: 'ben' }, []],
  ['cards while nobody is signed in', { scope: 'collected', ownerUserId: null }, []],
  ['a catalogue that is not there', { region: 'zh', query: 'otter' }, undefined],
])('looks for %s', async (_, asked, found) => {
  const result = await searchWidgetItems({ ...ASKED, ...asked });
  expect(result.state === 'ok' ? result.items.map(({ itemId }) => itemId) : undefined).toEqual(found);
});

test('a card has the name that its user reads, and no more than is known of it', async () => {
  const names = async (query: string) => {
    const result = await searchWidgetItems({ ...ASKED, query, preferLocalNames: true });
    return result.state === 'ok' && result.items;
  };
  // The word matched the name `Otter`, yet the card is shown by its local name.
  expect(await names('otter cliffs')).toEqual([
    { itemId: 2, name: 'カワウソ', setName: 'Red Cliffs', number: '7/30' },
  ]);
  // An empty local name counts as none, and a `null` number becomes an empty text.
  expect(await names('heron')).toEqual([{ itemId: 3, name: 'Heron', setName: 'Tidepool', number: '' }]);
});
