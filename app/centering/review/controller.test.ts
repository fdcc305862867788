/*
 * Runs the review controller through taking, saving, reopening, correcting and rescanning a card,
 * with storage, recognition and the catalogue replaced by small fakes. The controller, its state,
 * the face model and the auto-save queue are the real ones. Saved entries land in `stored.rows`,
 * which the tests read back as if it were the disk. The rows, the save hook and the controller are
 * renewed before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { CenteringLock } from '@app/lib/centering/faces';
import type { CenteringEntry } from '@app/lib/centering/storage';

const EDGE = { width: 3, widthStart: 3, widthEnd: 3, angle: 0, snr: 9, reasons: 0, firstDoubt: 0 };

/** The stored results, and a save that tests can let fail. */
const stored = vi.hoisted(() => ({ rows: [] as unknown[], save: async () => {} }));

// Vitest lifts these mocks above the imports, so a factory can only use what `vi.hoisted` has made
// ready, such as `stored`.
vi.mock('@app/lib/centering/storage', () => ({
  newEntryId: () => 'a1',
  newFaceFileNames: (id: string, face: string) => ({ imagePath: `${id}-${face}`, thumbPath: '' }),
  async saveEntry(entry: unknown) {
    // The row is added after the hook has resolved: a save that hangs or rejects leaves `rows` as
    // it was.
    await stored.save();
    stored.rows.push(entry);
  },
  findEntry: () => stored.rows.at(-1),
  deleteEntries: async () => {},
}));
vi.mock('@app/lib/centering/storedPictures', () => ({ storedPicture: async () => new Blob() }));
vi.mock('@app/lib/centering/identify', () => ({ identify: async () => [{ id: '7', name: 'Snom' }] }));
// No item is ever known here, yet `recognise` doesn't try to load any: `candidateIds` gives an
// empty list, for which `every` is true.
vi.mock('@app/lib/catalog/itemCache', () => ({ ensureItems: async () => {}, peekItem: () => undefined }));
vi.mock('@app/lib/centering/match', async () => ({
  buildMatch: ([best]: { id: string }[]) => best,
  candidateIds: () => [],
  matchCandidateIds: () => [],
}));
vi.mock('@app/lib/scannerSettings', () => ({ getScannerSettings: () => ({}) }));
vi.mock('@platform/announce', () => ({ announce: () => {} }));
vi.mock('@app/lib/i18n', () => ({ i18n: { t: String } }));
vi.mock('@app/lib/notices', () => ({ notify: () => {} }));
vi.mock('@app/lib/toolTelemetry', () => ({ track: () => {} }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

const { createReviewController } = await import('./controller');
const { committed } = await import('./face');
const { shownMatch } = await import('./state');

const lock = (face: 'front' | 'back'): CenteringLock => ({
  face,
  design: null,
  layout: 'standard',
  source: 'live',
  result: { clean: true, edges: Array.from({ length: 4 }, () => ({ ...EDGE, unstable: false })) },
  card: { hashes: [], jpeg: new Blob(), thumb: new Blob() },
});

let controller: ReturnType<typeof createReviewController>;
const rescan = vi.fn();
const now = () => controller.state.value;
beforeEach(() => {
  stored.rows = [];
  stored.save = async () => {};
  controller = createReviewController({ sweep: async () => {}, rescan });
});

test('while a card is being stored, nothing takes it away, and it is stored once', async () => {
  let end = () => {};
  stored.save = () => new Promise((resolve) => (end = resolve));
  void controller.take(lock('front'));
  const saving = controller.save();
  controller.scan(1);
  controller.rescan('front');
  controller.discard();
  expect(await controller.save()).toBe(false);
  expect(now()).toMatchObject({ isLive: false, isSaving: true });
  // `saveNew` awaits the sweep before it writes, so `end` may still be the empty function on the
  // first try. Calling it inside `waitFor` repeats it until the row is there.
  await vi.waitFor(() => {
    end();
    expect(stored.rows).toHaveLength(1);
  });
  await saving;
  expect(now()).toMatchObject({ isLive: true, isSaving: false, front: null });
});

test('a save that fails keeps the card for another try', async () => {
  stored.save = () => Promise.reject(new Error('full'));
  void controller.take(lock('front'));
  expect(await controller.save()).toBe(false);
  expect(now()).toMatchObject({ isLive: false, isSaving: false, front: { meta: { face: 'front' } } });
});

test('an opened result is stored after every change, and undo is one', async () => {
  // Awaited so that the match is known before the save; otherwise the entry could be stored
  // without one.
  await controller.take(lock('front'));
  expect(shownMatch(now())).toMatchObject({ name: 'Snom' });
  await controller.save();
  await controller.openEntry('a1');
  const { lines, flags, layout } = committed(now().front!);
  // Setting `live` alone is like a drag in progress. Only `edited` adds the state to the history
  // and hands the entry to the queue.
  now().front!.live.set({ lines: { ...lines, inner_left: { a: 4, b: 4 } }, flags, layout });
  controller.edited('front');
  const last = () => stored.rows.at(-1) as CenteringEntry;
  await vi.waitFor(() => expect(last().front!.lines.inner_left.a).toBe(4));
  controller.undo();
  await vi.waitFor(() => expect(last().front!.lines.inner_left.a).toBe(3));
  // Opening clears `recognised`, so the name now comes from the stored entry and has to survive
  // each rewrite.
  expect(last()).toMatchObject({ id: 'a1', match: { name: 'Snom' } });
  expect(await controller.done()).toBe(true);
});

test('a card that comes while nobody waits for one is refused', () => {
  void controller.take(lock('front'));
  // The first `take` has already set `isLive` to false, before its recognition is done.
  expect(controller.take(lock('back'))).toBe(false);
  controller.scan(1);
  expect(controller.take(lock('back'))).not.toBe(false);
  expect(now()).toMatchObject({ selected: 'back', front: {}, back: {} });
});
