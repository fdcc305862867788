/*
 * Checks `decideSync` with a table of local states, and the time functions it builds on with the
 * text forms of times. `CATEGORY`, `LOCAL` and `OPTIONS` together describe a category with nothing
 * to do; a case overrides only what it is about, and `kinds` reduces the decision to four words.
 * The times are days of one month: changes reach back to day 10, the newest state is of day 20,
 * and it is day 21 now.
 */
import '@app/testing/browser';
import type { ManifestCategory, ManifestFileEntry } from '@formats/cardData';
import { expect, test, vi } from 'vitest';
import { decideSync, type LocalSyncState, type SyncOptions } from './syncDecision';
import { compareTimestamps, toEpochMs } from '../service/timestamps';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

/**
 * Padded, because a day of one digit would not be a valid ISO date.
 */
const day = (number: number) => `2026-12-${String(number).padStart(2, '0')}T00:00:00Z`;
const file = (changes: Partial<ManifestFileEntry>): ManifestFileEntry => ({
  fileType: 'catalog',
  schemaVersion: 6,
  generated: true,
  versionLabel: 'new',
  publicUrl: 'https://cards.example/file',
  byteSize: null,
  builtAt: day(9),
  sourceMaxUpdatedAt: null,
  meta: null,
  ...changes,
});

/**
 * The file of day 19 has schema 7, above the 6 in `OPTIONS`, so the newest usable one is that of
 * day 9. It counts only where `deltaFloor` is null.
 */
const CATEGORY: ManifestCategory = {
  categoryId: 3,
  categoryName: '',
  catalog: { watermark: day(20), deltaFloor: day(10) },
  values: { watermark: day(20), deltaFloor: day(10) },
  files: [file({}), file({ schemaVersion: 7, builtAt: day(19) })],
};
const LOCAL: LocalSyncState = {
  bootstrappedSchema: 6,
  catalogCursor: day(20),
  valuesCursor: day(20),
  lastRepairAt: null,
  valuesSnapshotPending: false,
  hashLabel: 'new',
  hasHashBlob: true,
};
const OPTIONS: SyncOptions = {
  now: Date.parse(day(21)),
  repairSince: null,
  hashFile: file({ fileType: 'hash' }),
  schemaVersion: 6,
  deferRebootstrap: false,
};

/** "catalogue, prices, repair, hashes" */
function kinds(local: Partial<LocalSyncState>, options: Partial<SyncOptions> = {}, category = {}) {
  // The spreads are shallow: an override of `catalog` replaces the whole range, which is why
  // `noFloor` repeats the watermark.
  const decision = decideSync(
    { ...CATEGORY, ...category },
    { ...LOCAL, ...local },
    { ...OPTIONS, ...options },
  );
  return [decision.catalog, decision.values, decision.repair, decision.hash]
    .map(({ kind }) => kind)
    .join(', ');
}

/**
 * Without a floor the file of day 9 sets the limit: a cursor of day 12 still gets a delta, one of
 * day 8 a rebootstrap.
 */
const noFloor = { catalog: { watermark: day(20), deltaFloor: null } };

/**
 * Name, expected kinds in the order of `kinds`, then overrides of local state, options and
 * category. A bootstrap is decided before the hashes are looked at, so an old `hashLabel` gives no
 * download there, while a rebootstrap does allow one. A deferred rebootstrap holds back the repair
 * as well, but not the price changes. From 18:00 on day 20 to now is exactly the repair interval
 * of six hours, so a repair is due; one second later it is not.
 */
const CASES: [string, string, Partial<LocalSyncState>, Partial<SyncOptions>?, object?][] = [
  ['up to date', 'none, none, none, none', {}],
  ['never installed', 'bootstrap, none, none, none', { bootstrappedSchema: null, hashLabel: 'old' }],
  ['of an older schema', 'bootstrap, none, none, none', { bootstrappedSchema: 5 }],
  ['somewhat behind', 'delta, delta, none, none', { catalogCursor: day(12), valuesCursor: day(12) }],
  ['far behind', 'rebootstrap, none, none, download', { catalogCursor: day(2), hashLabel: 'old' }],
  [
    'far behind after a failed install',
    'none, delta, none, none',
    { catalogCursor: day(2), valuesCursor: day(12) },
    { deferRebootstrap: true, repairSince: day(15) },
  ],
  ['without a cursor', 'rebootstrap, none, none, none', { catalogCursor: null }],
  ['with a cursor that is a day only', 'delta, none, none, none', { catalogCursor: '2026-12-12' }],
  [
    'newer than the newest file it could read',
    'delta, none, none, none',
    { catalogCursor: day(12) },
    {},
    noFloor,
  ],
  [
    'older than the newest file it could read',
    'rebootstrap, none, none, none',
    { catalogCursor: day(8) },
    {},
    noFloor,
  ],
  ['far behind with its prices', 'none, snapshotThenDelta, none, none', { valuesCursor: day(2) }],
  ['waiting for all prices', 'none, snapshotThenDelta, none, none', { valuesSnapshotPending: true }],
  ['without the hashes that it should have', 'none, none, none, download', { hasHashBlob: false }],
  ['to be repaired', 'none, none, repair, none', {}, { repairSince: day(15) }],
  [
    'repaired six hours ago',
    'none, none, repair, none',
    { lastRepairAt: '2026-12-20T18:00:00Z' },
    { repairSince: day(15) },
  ],
  [
    'repaired a little later',
    'none, none, none, none',
    { lastRepairAt: '2026-12-20T18:00:01Z' },
    { repairSince: day(15) },
  ],
];

test.each(CASES)('a category %s: %s', (_, expected, local, options, category) => {
  expect(kinds(local, options, category)).toBe(expected);
});

test('reads the forms that times come in, and orders them to the microsecond', () => {
  const moment = Date.UTC(2026, 11, 24, 10, 30, 15, 123);
  // All four are the same millisecond: further digits are cut and not rounded (.1239 gives 123), a
  // time without a zone is UTC, and 12:00 at +0130 is 10:30.
  for (const text of [
    '2026-12-24T10:30:15.123Z',
    ' 2026-12-24 10:30:15.123456+00 ',
    '2026-12-24 10:30:15.123456',
    '2026-12-24T12:00:15.1239+0130',
  ])
    expect(toEpochMs(text)).toBe(moment);
  // The last one has the right form but no such month; it has to give null, not NaN.
  for (const text of [null, '', 'yesterday', '2026-13-45T00:00:00Z']) expect(toEpochMs(text)).toBeNull();

  // 123400 and 123401 microseconds share the millisecond 123, so `toEpochMs` alone could not order
  // them.
  const [early, late] = ['2026-12-24 10:30:15.1234+00', '2026-12-24T10:30:15.123401Z'];
  expect(compareTimestamps(early, late)).toBeLessThan(0);
  expect(compareTimestamps(early, '2026-12-24T10:30:15.123400Z')).toBe(0);
  // Null and not 0, which would mean that the two are equal.
  expect(compareTimestamps(early, 'soon')).toBeNull();
});
