/*
 * Checks how wanted writes to copies are reduced to real changes, put into the backend's columns,
 * and merged when plain copies are added. The functions under test get their rows as arguments, so
 * no case has to fill a database first.
 */
import { expect, test, vi } from 'vitest';
import { COPY } from '@app/lib/userData/details';
import type { CollectionRow, RowWrite } from '@app/lib/userData/records';
import { aRow } from '@app/lib/userData/testing/collection';
import { plainAddWrites, raisesAny, rowChange, rowInputs } from './collectionRows';

// Vitest hoists these calls above the imports, so the modules under test already load with the
// replacements.
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@platform/reports', () => import('@app/lib/userData/testing/reports'));

const PSA_9 = { company: 'psa', name: 'MINT', number: 9 };

/**
 * A row that the backend has numbered. Apart from its quantity of 2 it matches what `aRow('a')`
 * names, so a case differs only in the fields it gives.
 */
const stored = (fields: Partial<CollectionRow> = {}): CollectionRow => ({
  clientId: 'a',
  listId: '1',
  itemId: '100',
  ...COPY.read({}),
  variant: 'n',
  condition: 'NM',
  quantity: 2,
  id: 5,
  createdAt: '2026-01-01T00:00:00Z',
  updatedAt: '2026-01-01T00:00:00Z',
  ...fields,
});

interface Case {
  name: string;
  row?: CollectionRow;
  writes: RowWrite[];
  sent: Partial<RowWrite>[];
  /**
   * Left out when nothing may change; null when the row must be gone.
   */
  after?: Partial<CollectionRow> | null;
  raises?: boolean;
}

test.each<Case>([
  { name: 'a new row', writes: [aRow('a')], sent: [{ quantity: 1 }], after: { id: null }, raises: true },
  { name: 'no copies of a row that never was', writes: [aRow('a', { quantity: 0 })], sent: [] },
  { name: 'what is stored already', row: stored(), writes: [aRow('a', { quantity: 2 })], sent: [] },
  {
    name: 'a row that has moved',
    row: stored({ listId: '2' }),
    writes: [aRow('a', { quantity: 9 })],
    sent: [],
  },
  {
    name: 'two writes of one row, the second on top of the first',
    row: stored(),
    writes: [aRow('a', { quantity: 5, notes: 'signed' }), aRow('a', { quantity: 1 })],
    sent: [{ quantity: 5 }, { quantity: 1 }],
    after: { quantity: 1, notes: 'signed', createdAt: '2026-01-01T00:00:00Z' },
  },
  {
    name: 'the last copies',
    row: stored(),
    writes: [aRow('a', { quantity: 0 })],
    sent: [{ quantity: 0 }],
    after: null,
  },
  {
    name: 'a graded copy, which has no condition',
    row: stored(),
    writes: [aRow('a', { quantity: 3, grade: { ...PSA_9, cert: null } })],
    sent: [{ condition: null }],
    after: { condition: null },
    raises: true,
  },
  {
    name: 'a row that the backend may not have: it gets the details too',
    row: stored({ id: null, language: 'fr', notes: 'signed' }),
    writes: [aRow('a', { notes: null })],
    sent: [{ language: 'fr', notes: null }],
    after: { language: 'fr', notes: null },
  },
])('$name', ({ row, writes, sent, after, raises = false }) => {
  const change = rowChange('1', writes, () => row);
  expect(change.writes).toEqual(sent.map((fields) => expect.objectContaining(fields)));
  // Holds the row from before the first write, even when a second one builds on it.
  expect([...change.before]).toEqual(sent.length ? [['a', row ?? null]] : []);
  if (after === undefined) expect(change.after.size).toBe(0);
  else expect(change.after.get('a')).toEqual(after && expect.objectContaining(after));
  // Compares the final count with the first: 2 to 5 to 1 raises nothing, 2 to 3 does.
  expect(raisesAny(change)).toBe(raises);
});

// A count of -2 is sent as 0, with the stored 2 as the former one. An empty variant becomes null,
// and a price named without a currency sends null for it. Row `b` isn't in the map, so its former
// count is 0.
test('the backend hears only of what the write names', () => {
  const [named, bare] = rowInputs(
    [aRow('a', { variant: '', quantity: -2, purchasePrice: 4, language: null }), aRow('b')],
    new Map([['a', stored()]]),
  );
  expect(named).toEqual({
    client_id: 'a',
    item_id: 100,
    variant: null,
    condition: 'NM',
    quantity: 0,
    former_quantity: 2,
    language: null,
    purchase_price: 4,
    purchase_price_currency: null,
  });
  expect(bare).toEqual({
    client_id: 'b',
    item_id: 100,
    variant: 'n',
    condition: 'NM',
    quantity: 1,
    former_quantity: 0,
  });
});

// No condition counts as NM, so the first two additions merge into 4 and raise the plain row from
// 2 to 6. A row with a certificate takes no other graded copies, so PSA 9 gets a new row, as does
// French. Adding 0 yields no write.
test('added copies join the rows that have nothing of their own to say', () => {
  const rows = new Map([
    [
      '100',
      [
        stored({ clientId: 'valued', customValue: 3 }),
        stored({ clientId: 'plain', condition: null }),
        stored({ clientId: 'certified', grade: { ...PSA_9, cert: '77' }, condition: null }),
      ],
    ],
  ]);
  const add = { itemId: '100', variant: 'n', add: 2 };
  const writes = plainAddWrites(rows, [
    add,
    { ...add, condition: 'NM' },
    { ...add, grade: PSA_9 },
    { ...add, language: 'fr' },
    { ...add, add: 0, variant: 'h' },
  ]);
  expect(writes).toEqual([
    { clientId: 'plain', itemId: '100', variant: 'n', condition: null, quantity: 6, isCountedOn: true },
    expect.objectContaining({ condition: null, grade: { ...PSA_9, cert: null }, quantity: 2 }),
    expect.objectContaining({ language: 'fr', quantity: 2 }),
  ]);
  expect(new Set(writes.map(({ clientId }) => clientId)).size).toBe(3);
});
