/*
 * Loads price files into a test database while the transport is mocked, and compares the tables
 * before and after. `beforeEach` stores items 1 and 2 in category 3 and item 3 in category 85, and
 * sets a manifest that points to the address `old`. `serve` decides which addresses answer, and
 * `state` reads back what a load may change. A load has to replace the prices of category 3
 * completely or leave the tables as they were.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { parseManifestDocument, setManifest } from '../dataManifest';
import { getWriterDb } from '../db';
import { downloadToFile, fetchWithTimeout, readText } from '../service/transport';
import { loadValuesSnapshot } from './valuesSnapshot';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));
vi.mock('../service/transport');

/**
 * A manifest with one price file, whose `builtAt` is the cursor expected after a load.
 */
const listing = (publicUrl: string) => ({
  format: 1,
  categories: [
    {
      categoryId: 3,
      files: [
        {
          fileType: 'values',
          schemaVersion: 1,
          versionLabel: 'b',
          publicUrl,
          builtAt: '2026-12-24T10:00:00Z',
        },
      ],
    },
  ],
});

/** Files by their addresses; any other is missing. */
function serve(files: Record<string, string>) {
  // Nothing is written to disk: `readText` returns the body of the latest download whatever path
  // it is given, so a test can only follow one download at a time.
  let last = '';
  vi.mocked(downloadToFile).mockImplementation(async (address, uri) => {
    last = files[address] ?? 'Object not found';
    return { uri, status: address in files ? 200 : 404, headers: {} };
  });
  vi.mocked(readText).mockImplementation(async () => last);
}

const state = async () => {
  const writer = await getWriterDb();
  return {
    prices: await writer.all('SELECT item_id AS id, tcgp_market AS price FROM values_summary ORDER BY id'),
    printings: await writer.all('SELECT item_id AS id, variant_code AS code, pc_graded FROM values_variants'),
    sync: await writer.all('SELECT resource, last_synced_at AS value FROM sync_state ORDER BY resource'),
  };
};

beforeEach(async () => {
  const writer = await getWriterDb();
  // Emptied first, so that no rows of an earlier test remain. The `catalog_delta` row is needed,
  // since without it the load refuses the category as not imported.
  await writer.script(`DELETE FROM items; DELETE FROM values_summary; DELETE FROM values_variants;
    DELETE FROM sync_state;
    INSERT INTO items (id, category_id, name) VALUES (1, 3, 'One'), (2, 3, 'Two'), (3, 85, 'Other');
    INSERT INTO values_summary (item_id, tcgp_market) VALUES (1, 1), (2, 2), (3, 3);
    INSERT INTO values_variants (item_id, variant_code) VALUES (1, 'n');
    INSERT INTO sync_state VALUES (3, 'catalog_delta', 'then'), (3, 'values_delta', 'then');`);
  // Set for each test, because the first one ends with the manifest that points to `new`.
  setManifest(parseManifestDocument(listing('old'))!);
});

const PRICES = {
  categoryId: 3,
  summary: [{ item_id: 1, tcgp_market: 10 }],
  variants: [{ item_id: 1, variant_code: 'h', pc_graded: { psa10: 99 } }],
};

test('a file that has moved on the server is found, and takes the place of all prices of its category', async () => {
  // `old` is not served, so the first attempt gets a 404; the manifest fetched next names `new`,
  // and the second attempt succeeds.
  serve({ new: JSON.stringify(PRICES) });
  vi.mocked(fetchWithTimeout).mockImplementation(async () => Response.json(listing('new')));
  // One row, because only the summary counts and not the printing. Item 2 loses its price since
  // the file lacks it, and item 3 keeps its own as part of another category.
  expect(await loadValuesSnapshot(3)).toEqual({ ok: true, rows: 1, cursor: '2026-12-24T10:00:00Z' });
  expect(await state()).toEqual({
    prices: [
      { id: 1, price: 10 },
      { id: 3, price: 3 },
    ],
    printings: [{ id: 1, code: 'h', pc_graded: '{"psa10":99}' }],
    sync: [
      { resource: 'catalog_delta', value: 'then' },
      { resource: 'values_delta', value: '2026-12-24T10:00:00Z' },
      { resource: 'values_snapshot', value: 'b' },
      { resource: 'values_snapshot_pending', value: '0' },
    ],
  });
});

// These faults show only while the file is being copied, after the old rows were deleted, so the
// test also proves the rollback. `JSON.stringify` drops a key that is undefined, so the second
// file has no `variants` at all.
test.each([
  ['another category’s', 'categoryId mismatch in payload', JSON.stringify({ ...PRICES, categoryId: 85 })],
  ['half a', 'malformed payload (summary/variants)', JSON.stringify({ ...PRICES, variants: undefined })],
  ['a cut-off', expect.stringMatching(/^parse failed: /), JSON.stringify(PRICES).slice(0, -9)],
])('%s file leaves the old prices', async (_, reason, text) => {
  const before = await state();
  serve({ old: text });
  expect(await loadValuesSnapshot(3)).toEqual({ ok: false, reason });
  expect(await state()).toEqual(before);
});
