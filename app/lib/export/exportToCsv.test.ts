/*
 * Runs exports from entries or stored scans through to CSV text, with the real row building and
 * CSV writing over a small catalogue. The modules for files, notices and the share sheet are
 * replaced by functions that work on one `phone` object, where the tests read the outcome. The
 * catalogue is filled once for all tests. Only the notices are emptied before each test, so files,
 * stored keys and `phone.shared` carry over to later steps.
 */
import '@app/testing/browser';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { getWriterDb } from '@app/lib/catalog/db';
import type { DisplayCurrency } from '@app/lib/currency';
import { fillCatalog } from '@app/testing/catalog';
import { jsonToCsv, saveCsvToFile } from './csvFiles';
import { exportScanList } from './exportToCsv';
import { buildExportRows, saleCells, type ExportEntry } from './rows';

/**
 * Vitest lifts vi.mock calls above the other code, so what their factories use has to be hoisted
 * with them.
 */
const phone = vi.hoisted(() => ({ files: new Map<string, string>(), notices: [] as string[], shared: true }));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));
vi.mock('@platform/files', () => ({
  CACHE_FOLDER: 'cache/',
  // The text is stored only once `produce` has finished, so a write that throws halfway leaves no
  // file in the map.
  writeInPieces: async (
    path: string,
    produce: (write: (piece: string) => Promise<void>) => Promise<void>,
  ) => {
    let text = '';
    await produce(async (piece) => void (text += piece));
    phone.files.set(path, text);
  },
  deleteFile: async (path: string) => void phone.files.delete(path),
  // Cuts the folder's length off each path without comparing it, so it holds only while every
  // stored file lies in the folder asked for.
  listFolder: async (folder: string) => [...phone.files.keys()].map((path) => path.slice(folder.length)),
  readFile: async (path: string) => new Blob([phone.files.get(path)!]),
  readBytes: null,
}));
vi.mock('@platform/share', () => ({ share: async () => (phone.shared ? 'shared' : 'dismissed') }));
vi.mock('@app/lib/notices', () => ({
  notify: ({ messageKey }: { messageKey: string }) => phone.notices.push(messageKey),
}));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

/**
 * At a rate of 1 the expected cells are the dollar amounts themselves.
 */
const DOLLARS: DisplayCurrency = { code: 'USD', symbol: '$', name: '', symbol_native: '$', rate: 1 };
// DOLLARS needs no hoisting, since it is read only when an export asks for the state.
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: DOLLARS } }) },
}));

/**
 * The catalogue below has no item 999, so LOST takes the path for unknown cards.
 */
const [CARD, BOX, CHINESE, WITHDRAWN, LOST] = ['1', '2', '3', '4', '999'];

beforeAll(async () => {
  // What the items share. Each one below then departs from it in what its case needs: no variants,
  // category 1001, or no longer active.
  const item = { category_id: 3, set_id: 10, product_type: 1, active: 1, variants: ['n', 'rh'] };
  await fillCatalog(await getWriterDb(), {
    variant_types: [{ code: 'n', name: 'Normal', sort_order: 1 }],
    sets: [
      { id: 9, category_id: 3, name: 'Old Series', set_type: 'series' },
      { id: 10, category_id: 3, name: 'First, "Edition"', parent_set_id: 9 },
    ],
    items: [
      { ...item, id: 1, name: 'Pikachu é', dex_number: ['25', '26a', '26'], types: ['Fire', 'Water'] },
      { ...item, id: 2, name: 'Box', product_type: 2, variants: null },
      { ...item, id: 3, name: 'Far', category_id: 1001, variants: ['n'] },
      { ...item, id: 4, name: 'Gone', active: 0 },
    ],
    values_summary: [{ item_id: 2, tcgp_market: 80 }],
    values_variants: [
      { item_id: 1, variant_code: 'n', tcgp_market: 123.456, pc_graded: { psa10: 250.4 } },
      { item_id: 4, variant_code: 'n', tcgp_market: 7 },
    ],
  });
});

// The mocked notify looks up `phone.notices` at each call, so it pushes into the new array.
beforeEach(() => void (phone.notices = []));

const copy = (cardId: string, fields: Partial<ExportEntry> = {}): ExportEntry => ({
  cardId,
  variant: 'n',
  qty: 1,
  condition: null,
  language: null,
  grade: null,
  ...fields,
});
const grade = { company: 'psa', name: 'GEM-MT', number: 10, cert: '77' };

test('a file says of each copy what its card is and what it is worth', async () => {
  const worth = { customValue: 3, customValueCurrency: 'USD', modifierPercent: null };
  const entries = [
    copy(CARD, { qty: 2 }),
    copy(CARD, { grade, condition: 'LP', language: 'fr' }),
    copy(BOX),
    copy(CHINESE),
    copy(WITHDRAWN),
    copy(LOST, { worth, qty: 2, variant: 'rh' }),
    copy(CARD, { variant: 'no', v3Variant: 'rh' }),
  ];
  // Compares just the cells that are named. The first card's price of 123.456 is shown as 123.46,
  // but a unit counts as 123.00, so two make 246.00 and not 246.91. The graded price of 250.4
  // becomes 250.00. The withdrawn card keeps its last price as `value` without counting for
  // anything, and the lost one is worth its custom 3 twice over.
  expect(await buildExportRows(entries, DOLLARS)).toMatchObject([
    {
      name: 'Pikachu é',
      pokedexNumber: '25/26',
      types: 'Fire/Water',
      series: 'Old Series',
      variant: 'Normal',
      condition: 'NM',
      language: 'English',
      tcgId: 1,
      value: '123.46',
      unitValue: '123.00',
      totalValue: '246.00',
    },
    {
      gradingCompany: 'PSA',
      grade: 10,
      certNumber: '77',
      condition: null,
      language: 'French',
      value: '250.00',
    },
    { condition: null, value: '80.00', unitValue: '80.00' },
    { tcgId: null, language: null, value: null },
    { value: '7.00', unitValue: null },
    { id: LOST, variant: 'rh', condition: null, language: null, unitValue: '3.00', totalValue: '6.00' },
    { variant: 'rh' },
  ]);
  // Without a rate nothing can be converted, so the cells stay empty rather than show dollars
  // under another currency's code.
  const { rate: _, ...unpriced } = DOLLARS;
  expect(await buildExportRows([copy(CARD)], unpriced)).toMatchObject([{ value: null, unitValue: null }]);
});

test('no cell runs as a formula, and none breaks its row', () => {
  const cells = ['=1+2', '+3', '@x', '-3.5', '-3.5%', 12, '\tx', 'say "hi",\nthen', null, undefined];
  // Takes off the byte order mark, then splits only at a line break followed by `"'`, which is how
  // the data row begins. The break inside the quoted "say" cell therefore doesn't split it.
  const [header, ...lines] = jsonToCsv([Object.fromEntries(cells.map((cell, at) => [`c${at}`, cell]))])
    .slice(1)
    .split(/\n(?="')/);
  expect(header).toBe('c0,c1,c2,c3,c4,c5,c6,c7,c8,c9');
  // -3.5 is a plain number and stays as it is, while -3.5% begins like a formula without being a
  // number and gets the apostrophe.
  expect(lines).toEqual([`"'=1+2","'+3","'@x","-3.5","'-3.5%","12","'\tx","say ""hi"",\nthen","",""`]);
  expect(jsonToCsv([{ a: 1, b: 2 }], ['b'])).toBe('\uFEFFb\n"2"');
  // Without rows there is no header either, even when columns are given.
  expect(jsonToCsv([], ['b'])).toBe('');
});

test('the chosen scanned cards go into the one file that is kept, and a sheet that is closed counts for nothing', async () => {
  const keyValues = keyValueStore();
  expect(await exportScanList()).toEqual({ success: false });
  keyValues.set('cardScanner.scanListIds', '[3,2,1]');
  // Id 2 is in the stored order but has no row, and "??" is no language code. Neither may stop the
  // export.
  const rows = { 1: { cardId: CARD, variant: 'n' }, 3: { cardId: BOX, qty: 4, language: '??' } };
  keyValues.set('cardScanner.scanListData', JSON.stringify(rows));
  const long = [{ a: 'old'.repeat(1e5) }, { a: 'older' }];
  // Writing in pieces must give the same text as jsonToCsv. The file also stays behind as an
  // earlier export for the next one to delete.
  expect(phone.files.get(await saveCsvToFile('older.csv', long, ['a']))).toBe(jsonToCsv(long));
  expect(await exportScanList(['1', 3])).toEqual({ success: true });
  const [[path, text], ...others] = [...phone.files] as [[string, string]];
  expect(others).toEqual([]);
  expect(path).toMatch(/^cache\/csv-exports\/scanlist_\d{8}_\d{6}\.csv$/);
  // Finds the first cell of each data row, which is the card's id. The order is that of the stored
  // ids 3, 2, 1: scan 3 is card 2 and scan 1 is card 1.
  expect(text.match(/\n"\d/g)).toEqual(['\n"2', '\n"1']);
  expect(text).toContain('"First, ""Edition"""');

  phone.shared = false;
  expect(await exportScanList([1])).toEqual({ success: false });
  keyValues.set('cardScanner.scanListData', '{');
  expect(await exportScanList()).toEqual({ success: false });
  // Four exports leave three notices, because closing the sheet gives none.
  expect(phone.notices).toEqual(['noData', 'success', 'failed'].map((name) => `toasts:export.${name}`));
});

test('a sale names its venue, also one that this version doesn’t know', () => {
  const sale = { soldPrice: 5, soldPriceCurrency: 'EUR' };
  // The cast lets a sale through that has only the fields saleCells is tested on.
  const cellsOf = (venue: string, profitUsd: number) =>
    saleCells({ profitUsd, sale: { ...sale, venue } } as never, DOLLARS);
  // -0.001 is rounded to "-0.00", which loses its sign. The sold price stays a number in its own
  // currency.
  expect(cellsOf('in_person', -0.001)).toMatchObject({ venue: 'In person', profit: '0.00', soldPrice: 5 });
  expect(cellsOf('Fair', -3)).toMatchObject({ venue: 'Fair', profit: '-3.00' });
});
