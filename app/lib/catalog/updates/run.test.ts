/*
 * Runs whole checks with the real job and notice code, while the service, the delta runs, the
 * installs and the display of notices are mocked. Before each test both categories are put at the
 * floor of the deltas, so that a check asks for changes and by default hears of nothing new to
 * show. A test then changes some of the mocks and compares the result, the notices or the noted
 * times.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { StorageFullError } from '@platform/storage';
import { bootstrapCategory } from '../bootstrap';
import { readLocalSyncState, syncCatalog, syncValues } from './deltas';
import { SCHEMA_VERSION } from '../db/schema';
import { getLastCheckAt, getPricedAt } from '../status';
import { fetchWithTimeout } from '../service/transport';
import { startOrJoinRun } from './run';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));
vi.mock('../bootstrap');
vi.mock('./deltas');
vi.mock('../service/transport');
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));
vi.mock('@app/lib/notices', () => {
  // The null that takes a background notice away isn't recorded, so `told` holds only what the
  // user gets to read.
  const tell = (notice: { messageKey: string } | null) =>
    notice && told.push(notice.messageKey.replace('toasts:catalog.', ''));
  return { notify: tell, setBackgroundNotice: tell };
});

const FLOOR = '2026-12-01T00:00:00Z';
const NEWEST = '2026-12-24T00:00:00Z';
const DONE = { hitMaxPages: false };
let told: string[];

/** Every category is complete up to that time. */
const standAt = (cursor: string) =>
  vi.mocked(readLocalSyncState).mockResolvedValue({
    bootstrappedSchema: SCHEMA_VERSION,
    catalogCursor: cursor,
    valuesCursor: cursor,
    lastRepairAt: null,
    valuesSnapshotPending: false,
    hashLabel: null,
    hasHashBlob: false,
  });

beforeEach(() => {
  vi.useFakeTimers();
  told = [];
  const range = { watermark: NEWEST, deltaFloor: FLOOR };
  const categories = [3, 85].map((categoryId) => ({ categoryId, catalog: range, values: range, files: [] }));
  // A response body can be read only once, so each call makes a new one.
  vi.mocked(fetchWithTimeout).mockImplementation(async () => Response.json({ format: 1, categories }));
  standAt(FLOOR);
  vi.mocked(syncCatalog).mockResolvedValue(DONE);
  vi.mocked(syncValues).mockResolvedValue(DONE);
});
afterEach(() => void vi.useRealTimers());

/**
 * Calls the hooks as a run that brings cards does. Both categories do so, yet one run shows a
 * single notice.
 */
const bringCards = () =>
  vi.mocked(syncCatalog).mockImplementation(async (_category, _since, _until, { onChanges } = {}) => {
    onChanges?.start();
    onChanges?.applied();
    return DONE;
  });
const FULL = new StorageFullError();

// The columns are the case, its preparation, the expected result and the expected notices. A job
// that throws counts as done, so of these cases only the aborted run gives false.
test.each<[string, () => unknown, boolean, string[]]>([
  ['prices alone', () => {}, true, []],
  ['new cards', bringCards, true, ['updating', 'updated']],
  [
    'a service that is out of order',
    () => vi.mocked(syncCatalog).mockRejectedValue({ status: 503 }),
    true,
    [],
  ],
  [
    'changes that lead nowhere',
    () => vi.mocked(syncValues).mockResolvedValue({ ...DONE, aborted: true }),
    false,
    [],
  ],
  [
    'no room for prices',
    () => [bringCards(), vi.mocked(syncValues).mockRejectedValue(FULL)],
    true,
    ['updating', 'noSpace'],
  ],
  [
    'no room for a whole catalogue',
    () => [standAt('2026-01-01T00:00:00Z'), vi.mocked(bootstrapCategory).mockRejectedValue(FULL)],
    true,
    ['noSpace'],
  ],
])(
  'whether a check is through, and what the user hears of it: %s',
  async (_, prepare, isThrough, notices) => {
    prepare();
    const outcome = await startOrJoinRun({ isRetry: false });
    // The closing notice comes from a timer, so comparing right after the run would miss it.
    await vi.runAllTimersAsync();
    expect([outcome, told.toSorted()]).toEqual([isThrough, notices.toSorted()]);
  },
);

test('a check whose price job has failed is one, but leaves the prices as old as they were', async () => {
  vi.mocked(syncValues).mockRejectedValue({ status: 503 });
  await startOrJoinRun({ isRetry: false });
  // The fake clock isn't advanced here, so the times match exactly. The cursors still stand at the
  // floor, so deciding anew finds prices left to fetch.
  expect([getLastCheckAt(), getPricedAt()]).toEqual([Date.now(), null]);
  vi.mocked(syncValues).mockImplementation(async () => {
    // Moves the cursors as a finished run would, which is what makes the prices count as complete.
    standAt(NEWEST);
    return DONE;
  });
  await startOrJoinRun({ isRetry: false });
  expect(getPricedAt()).toBe(Date.now());
});
