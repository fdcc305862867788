/*
 * Drives the scan list through its public actions and checks rows, totals, notices, storage and
 * telemetry. The platform, the catalogue cache and the app's store are mocked with collections
 * that the tests fill and fire by hand, so idle work and leaving the app happen only when a test
 * says so. Reloading is played by calling createScanList again on the same storage. Sticky
 * choices, seen cards and provenance live outside the list and are reset before each test. Row ids
 * start at 1 in each test, which is why they appear as plain numbers.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import { keyValueStore } from '@platform/keyValue';
import { defaultSettings, SCANNER_MODE, type ScannerSettings } from '@app/config/scannerSettings';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { notify } from '@app/lib/notices';
import { track } from '@app/lib/toolTelemetry';
import { recordErrorOnce } from '@app/utils/logs';
import { getCombineSummary } from './combine';
import { setStickyCondition, setStickyGrade, setStickyLanguage } from './defaults';
import { idCache } from './idCache';
import { sortScanListIds } from './order';
import { forgetScanRows } from './provenance';
import { createScanList, type ScanList } from './scanList';
import type { ScanRow } from './scanRow';

/**
 * Vitest lifts the vi.mock calls above the imports, so what their factories use has to be created
 * by vi.hoisted.
 */
const { items, pinned, settings, idle, leaving } = vi.hoisted(() => ({
  items: new Map<string, CatalogItem>(),
  pinned: new Map<string, readonly unknown[]>(),
  settings: { current: {} as ScannerSettings },
  idle: new Set<() => void>(),
  leaving: new Set<() => void>(),
}));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/appState', () => ({
  appState: { current: 'background', watch: (watcher: () => void) => leaving.add(watcher) },
}));
// Collects the work instead of running it, so a test can look at storage before and after the idle
// write.
vi.mock('@platform/idle', () => ({
  whenIdle(work: () => void) {
    idle.add(work);
    return () => idle.delete(work);
  },
}));
// Knows just the cards in `items` and never loads or announces others. Ids may be numbers or
// strings, as both end up as the same key.
vi.mock('@app/lib/catalog/itemCache', () => ({
  peekItem: (id: unknown) => items.get(String(id)),
  ensureItems: async () => {},
  pin: (owner: string, ids: readonly unknown[]) => pinned.set(owner, ids),
  subscribeItemCache() {},
}));
vi.mock('@app/store/handle', () => ({
  store: {
    // Reads the settings at each call, so a test can change them halfway.
    getState: () => ({
      cardScannerReducer: { settings: settings.current },
      loginReducer: { currency: { code: 'USD', symbol: '$', rate: 1 } },
    }),
    subscribe() {},
  },
}));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/lib/toolTelemetry', () => ({ track: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

/**
 * The prices differ by card and printing, so that a total shows what was counted: card 2 is worth
 * 2 as n and 20 as rh.
 */
const card = (id: number, fields: Partial<CatalogItem> = {}) =>
  items.set(String(id), {
    id,
    categoryId: 3,
    productType: 1,
    name: `Card ${id}`,
    variants: ['n', 'rh'],
    prices: { n: id, rh: 10 * id },
    conditionPrices: {},
    gradedPrices: {},
    active: true,
    ...fields,
  } as CatalogItem);

const stored = keyValueStore();
const KEYS = ['cardScanner.scanListIds', 'cardScanner.scanListData', 'cardScanner.scannedCount'] as const;
const runIdle = () => idle.forEach((work) => work());
const leaveApp = () => leaving.forEach((watcher) => watcher());

let list: ScanList;
const rowsOf = ({ data }: ScanList) => data.scanListIds.map((id) => data.scanListData[id]!);
const cardsOf = (from: ScanList) => rowsOf(from).map(({ cardId }) => Number(cardId));
const row = (id: number): ScanRow => list.data.scanListData[id]!;
/**
 * Relies on messageKey being the first property of each notice.
 */
const messages = () => vi.mocked(notify).mock.calls.map(([message]) => Object.values(message)[0]);

beforeEach(() => {
  // Date.now stands still until a test advances it, which the time limits of provenance and
  // idCache need.
  vi.useFakeTimers({ now: 1_000_000 });
  vi.clearAllMocks();
  idle.clear();
  leaving.clear();
  for (const key of KEYS) stored.remove(key);
  settings.current = defaultSettings;
  // Also drops a grade that an earlier test left sticky, since choosing a condition replaces it.
  setStickyCondition('NM');
  idCache.clear();
  // Provenance is kept by row id, and the next list hands out the same ids again.
  forgetScanRows([1, 2, 3, 4]);
  for (const id of [1, 2, 3, 4]) card(id);
  // Card 5 has no printings and is worth 50 as a whole. Card 6 differs from the others in its
  // category, and so in its languages.
  card(5, { productType: 2, variants: [], prices: {}, headline: 50 });
  card(6, { categoryId: 85 });
  // Comes last, because the list reads storage and settings that the lines above have just reset.
  list = createScanList();
});

test('rows come back as they were, with ids that are never used again', () => {
  list.addCardIds(['1', '2', '2']);
  list.setQty(1, 4);
  // Four copies of card 1 and two rows of card 2 make 6 copies worth 4 + 2 + 2 = 8.
  expect([cardsOf(list), list.data.scanListStats]).toEqual([[1, 2, 2], { totalCount: 6, totalValue: 8 }]);
  runIdle();
  // Cleared so that the pin checked below can only come from the second list.
  pinned.clear();
  const again = createScanList();
  expect(again.data).toEqual(list.data);
  expect(pinned.get('scanList')).toEqual(['1', '2']);

  again.deleteById(2);
  again.addCardIds(['3']);
  again.flushPendingWrites();
  // Id 2 was deleted and isn't filled again: the new row gets 4. After clearing, the count goes on
  // with 5.
  expect(rowsOf(createScanList()).map(({ id }) => id)).toEqual([4, 1, 3]);
  again.clearList();
  again.addCardIds(['1']);
  expect(again.data.scanListIds).toEqual([5]);
});

test.each<[string, () => void]>([
  ['deleted', () => list.deleteMany([1, 3])],
  ['combined', () => list.combineDuplicates()],
  ['cleared', () => list.clearList()],
])('rows that were %s stay away, even if the app ends at once', (_, remove) => {
  list.addCardIds(['1', '1', '2']);
  // Storage now holds all three rows. Nothing idle runs after the removal, so it has to be written
  // at once to be seen by the next list.
  runIdle();
  remove();
  expect(list.data.scanListIds.length).toBeLessThan(3);
  expect(rowsOf(createScanList())).toEqual(rowsOf(list));
});

test('what was added or corrected last is stored when the user leaves the app', () => {
  const changes = [
    () => list.addCardIds(['1', '2']),
    () => list.setQty(1, 4),
    () => list.replaceCard(1, '3'),
    () => list.setQtyMany([1, 2], 7),
    () => list.setVariantMany([1, 2], 'rh'),
  ];
  for (const change of changes) {
    const before = list.data.scanListData;
    change();
    // Makes sure that the change did something, or the comparison with storage would prove
    // nothing.
    expect(list.data.scanListData).not.toEqual(before);
    leaveApp();
    expect(rowsOf(createScanList())).toEqual(rowsOf(list));
  }
});

test('what is left of a list that cannot be read is neither shown nor kept', () => {
  // The ids are cut off while the rows are still readable. Without ids the rows are dropped too,
  // and row 7 is gone after the next write.
  stored.set(KEYS[0], '[7,');
  stored.set(KEYS[1], JSON.stringify({ 7: { id: 7, cardId: '1' } }));
  const fresh = createScanList();
  expect(cardsOf(fresh)).toEqual([]);
  expect(recordErrorOnce).toHaveBeenCalledOnce();
  fresh.addCardIds(['2']);
  fresh.flushPendingWrites();
  expect(Object.keys(JSON.parse(stored.getText(KEYS[1])!) as object)).toEqual(['1']);
});

test('a stored copy is graded or has a condition, and never what it cannot be', () => {
  const rows = [
    { id: 1, cardId: '1', condition: 'LP', grade: { company: 'psa', name: 'GEM-MT', number: 10 } },
    { id: 2, cardId: '1', condition: 'LP', grade: { company: 'nobody', name: 'X', number: 10 }, language: 7 },
  ];
  // Id 9 has no row and is left out. Row 1 has both a grade and a condition, and the grade wins.
  // Row 2 loses its unknown company and the language that isn't text, and so keeps its condition.
  stored.set(KEYS[0], '[1,2,9]');
  stored.set(KEYS[1], JSON.stringify({ 1: rows[0], 2: rows[1] }));
  expect(rowsOf(createScanList())).toEqual([
    { id: 1, cardId: '1', grade: rows[0]!.grade },
    { id: 2, cardId: '1', condition: 'LP' },
  ]);
});

test('cards that the catalogue lacks are left out, and told when there was no other', () => {
  list.addCardIds(['1', '99']);
  expect([cardsOf(list), messages()]).toEqual([[1], []]);
  list.addCardIds(['99']);
  expect([cardsOf(list), messages()]).toEqual([[1], ['screens:card.cardNotFound']]);
});

test('a full list loses its oldest rows, and tells before', () => {
  const add = (count: number) => list.addCardIds(Array.from({ length: count }, () => '1'));
  // Exactly 3600 is nine tenths of 4000 and not yet past it, and 3609 is no tenth row. The
  // warnings come at 3610 and at 4000.
  add(3600);
  add(9);
  expect(messages()).toEqual([]);
  add(1);
  add(389);
  add(1);
  expect(messages()).toEqual(Array(2).fill('components.scanList.scanListAlmostMaxed'));
  add(2);
  expect(messages().at(-1)).toBe('components.scanList.scanListMaxed');
  expect(list.data.scanListStats).toEqual({ totalCount: 4000, totalValue: 4000 });
  // The first of an added group stands on top, so of the first 3600 rows the last ids are at the
  // bottom. Adding 2 to the full list cuts 3600 and 3599, and 3598 is the last one left.
  expect([list.data.scanListIds.length, row(3599), row(3598)?.id]).toEqual([4000, undefined, 3598]);
});

test('a binder page stands in reading order, also with what was chosen later', () => {
  const page = list.beginBatch();
  const group = (...ids: number[]) => ids.map((id) => ({ id: String(id) }));
  // A group that waits for the user's choice isn't added yet.
  expect(list.handleNewMatches([group(1), group(2, 3), group(4)], { batch: page })).toBe(2);
  expect(cardsOf(list)).toEqual([1, 4]);
  const [choice] = list.data.matchesRequireSelection;
  expect([choice?.order, pinned.get('scanChoices')]).toEqual([1, ['2', '3']]);
  // Place 1 was kept with the choice, so card 3 goes between cards 1 and 4.
  list.addCardIds(['3'], { batch: page, orders: [1] });
  expect([cardsOf(list), list.data.lastBatchIds.length]).toEqual([[1, 3, 4], 3]);
  // Adding a card outside the page ends it. What still arrives for that page goes on top like any
  // other card, whatever its place.
  list.addCardIds(['2']);
  list.addCardIds(['1'], { batch: page, orders: [0] });
  expect([cardsOf(list), list.data.lastBatchIds]).toEqual([[1, 2, 1, 3, 4], []]);
});

test('a page can be read again as a whole', () => {
  const done = vi.fn();
  // Without a page there is nothing to take back, and the callback isn't called either.
  list.rescanLastBatch(done);
  expect(done).not.toHaveBeenCalled();
  list.addCardIds(['3']);
  list.addCardIds(['1', '2'], { batch: list.beginBatch(), orders: [0, 1] });
  list.rescanLastBatch(done);
  expect([cardsOf(list), list.data.lastBatchIds, done.mock.calls.length]).toEqual([[3], [], 1]);
});

test.each([
  ['the user wants it to', {}, true],
  ['a binder page is open', { pauseForMultiMatch: false, mode: SCANNER_MODE.binder }, true],
  ['nothing asks for it', { pauseForMultiMatch: false }, false],
])('the scanner waits for a choice when %s', (_, chosen, waits) => {
  settings.current = { ...defaultSettings, ...chosen };
  list.handleNewMatches([[{ id: '1' }, { id: '2' }]]);
  expect(list.data.pauseScanner).toBe(waits);
  // An open menu holds the scanner by itself, even when no choice is waiting or the settings ask
  // for no pause.
  list.setMenuHold(true);
  list.setMatchesRequireSelection(() => []);
  expect(list.data.pauseScanner).toBe(true);
  list.setMenuHold(false);
  expect(list.data.pauseScanner).toBe(false);
});

test('what was chosen for one scan holds for the next, as far as the card can have it', () => {
  const psa10 = { company: 'psa', name: 'GEM-MT', number: 10 };
  setStickyLanguage(3, 'fr');
  setStickyGrade(psa10);
  list.addCardIds(['5', '1']);
  setStickyCondition('LP');
  list.addCardIds(['1', '6']);
  settings.current = { ...defaultSettings, mode: SCANNER_MODE.binder, defaultVariant: 'rh' };
  setStickyGrade(psa10);
  list.addCardIds(['1']);
  const seen = rowsOf(list).map(({ grade, condition, language, variant }) =>
    [variant, grade?.company, condition, language].join(),
  );
  // Newest first. In binder mode the sticky grade isn't used and LP still holds. Card 6 takes no
  // French, as that was chosen for category 3, and card 5 can have neither printing, condition nor
  // grade.
  expect(seen).toEqual(['rh,,LP,fr', 'n,,LP,fr', 'n,,LP,', ',,,fr', 'n,psa,,fr']);
  // beforeEach doesn't reset the language, so it would leak into the tests below.
  setStickyLanguage(3, 'en');
});

test('corrections keep the totals right', () => {
  list.addCardIds(['2', '5']);
  const total = () => list.data.scanListStats.totalValue;
  expect(total()).toBe(52);
  list.incrementVariant(1);
  expect([row(1).variant, total()]).toEqual(['rh', 70]);
  list.setCondition(1, 'LP');
  // An LP copy of the 20 dollar printing counts as 15, next to the 50 of card 5.
  expect([row(1).condition, total()]).toEqual(['LP', 65]);
  // Five taps lead round to one copy again.
  for (let tap = 0; tap < 5; tap++) list.incrementQty(1);
  expect([row(1).qty, total()]).toEqual([1, 65]);
  list.setGrade(1, { company: 'psa', name: 'MINT', number: 9 });
  // A grade removes the condition. Card 2 has no graded prices, so the row adds nothing and 50
  // remains.
  expect([row(1).condition, row(1).grade?.number, total()]).toEqual([undefined, 9, 50]);
  list.setGrade(2, { company: 'psa', name: 'MINT', number: 9 });
  expect(row(2).grade).toBeUndefined();
  list.setLanguage(1, 'fr');
  list.setLanguage(1, 'ja');
  // The card can't be had in the second language, so the first one stays.
  expect(row(1).language).toBe('fr');
  list.replaceCard(1, '6');
  expect(row(1)).toMatchObject({ id: 1, cardId: '6', variant: 'n', grade: { number: 9 } });
  expect(row(1).language).toBeUndefined();
  // Sums up from scratch, which has to agree with the differences that the edits added one by one.
  list.recomputeStats();
  expect(total()).toBe(50);
});

test('rows of one version become as few as hold their copies', () => {
  list.addCardIds(['1', '1', '1', '2']);
  [60, 50, 10].forEach((qty, at) => list.setQty(at + 1, qty));
  const { scanListIds: ids, scanListData: data, scanListStats } = list.data;
  expect(getCombineSummary(ids, data)).toEqual({
    ...{ combos: 1, duplicateRows: 3, removedRows: 1, listRows: 4 },
  });
  list.combineDuplicates();
  // The 120 copies of card 1 need two rows, as one holds at most 99. That is why a summary finds
  // nothing more to combine afterwards.
  expect(rowsOf(list).map(({ qty }) => qty)).toEqual([99, 21, 1]);
  expect(list.data.scanListStats).toEqual(scanListStats);
  expect(getCombineSummary(list.data.scanListIds, list.data.scanListData)).toBeNull();
});

test('sorted by name, value or copies; what has none comes last', () => {
  card(1, { name: 'Fox 10' });
  card(2, { name: 'fox 2' });
  list.addCardIds(['1', '2', '3']);
  // Removed only now, since a card that the catalogue lacks couldn't have been added. Its row has
  // neither name nor value.
  items.delete('3');
  list.setQty(2, 7);
  const order = (sort: 'recent' | 'value' | 'qty' | 'name') =>
    sortScanListIds(list.data.scanListIds, list.data.scanListData, sort).join('');
  // Fox 2 comes before Fox 10, so case is ignored and numbers are compared as numbers. Rows 1 and
  // 3 both have one copy and keep their order.
  expect((['recent', 'value', 'qty', 'name'] as const).map(order)).toEqual(['123', '213', '213', '213']);
});

test('telemetry hears of scans that were soon deleted, once', () => {
  list.addCardIds(['1', '2', '3']);
  list.addCardIds(['4'], { manual: true });
  vi.advanceTimersByTime(9000);
  // Row 1 is 9 seconds old and counts as a correction. Row 4 was added by hand, so nothing is
  // known of its origin and nothing is reported.
  list.deleteMany([1, 4]);
  // Reported as rescanned only, because its origin is forgotten before the row is deleted.
  list.rescanById(2);
  vi.advanceTimersByTime(2000);
  // At 11 seconds the row is past the 10 second limit.
  list.deleteById(3);
  const kinds = vi.mocked(track).mock.calls.map(([fact]) => ('kind' in fact ? fact.kind : fact.k));
  expect(kinds).toEqual(['added', 'quick_deleted', 'rescanned']);
});

test('a card that stays in view is scanned once', () => {
  const sees = (...ids: string[]) => !idCache.checkInGroup(ids);
  const wait = (ms: number) => vi.advanceTimersByTime(ms);
  // A group is seen as one card, so either of its ids makes it known.
  expect([sees('1', '2'), sees('2')]).toEqual([true, false]);
  wait(1900);
  expect(sees('1')).toBe(false);
  wait(2100);
  // Card 1 is new again after 2.1 seconds without being seen, and also as soon as another card
  // came in between.
  expect([sees('1'), sees('3'), sees('1')]).toEqual([true, true, true]);
  idCache.rest();
  wait(60_000);
  idCache.resume();
  // The minute between rest and resume doesn't count towards forgetting.
  expect(sees('1')).toBe(false);
  idCache.removeIDs(['1']);
  expect(sees('1', '2')).toBe(true);
  // Taken back, whichever of the two it was taken for.
  idCache.removeIDs(['1']);
  expect(sees('1', '2')).toBe(true);
});
