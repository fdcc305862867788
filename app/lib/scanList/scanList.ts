/**
 * The cards that were scanned or added by hand, until the user takes them into the collection, newest first. One list
 * serves the whole app. It lives outside React: every action reads and replaces `data` at once, so that several of them
 * in one step see each other's results, and a component renders only for the part that it reads.
 *
 * Ids in the list are distinct and have a row; rows are never changed but replaced; an id is never used again.
 */
import { announce } from '@platform/announce';
import { createSignal } from '@platform/signal';
import { getPauseForMultiMatch, SCANNER_MODE, scanListLimit } from '@app/config/scannerSettings';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { ensureItems, peekItem, pin, subscribeItemCache } from '@app/lib/catalog/itemCache';
import { preferredLanguage, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { subscribeCatalogStatus, getCatalogStatus } from '@app/lib/catalog/status';
import { resolveV3Variants } from '@app/lib/catalog/v3Variants';
import { mapV3VariantSetting, type VariantCode } from '@app/lib/catalog/variantTypes';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { noteChoice } from '@app/lib/openChoices';
import type { Condition, WatchGrade } from '@app/lib/userData/fields';
import { followChanges } from '@app/store/follow';
import { store, type AppState } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { whenIdleOnce } from '@app/utils/whenIdleOnce';
import { BinderPage } from './binderPage';
import { combineDuplicateRows } from './combine';
import { getScanDefaults, pendingScanRow, stickyLanguageOf, type ScanAddOptions } from './defaults';
import * as edits from './edits';
import { idCache } from './idCache';
import type { MatchGroup, MatchSelection, ScanSource } from './matches';
import { forgetScanRows, reportAdded, reportDeleted, reportReplaced, reportRescanned } from './provenance';
import { getScanRowValue } from './rowValue';
import {
  applyConditionMany,
  applyLanguageMany,
  applyQtyMany,
  applyVariantMany,
  type ScanListBulkResult,
  type ScanListTotals,
} from './scanListBulkEdits';
import { scanRowQuantity, type ScanRow, type ScanRows } from './scanRow';
import { createScanRowsWriter, readScannedCount, readStoredScanRows, writeScannedCount } from './storedList';

export interface ScanListStats {
  /** Copies. */
  readonly totalCount: number;
  /** US dollars, of the rows that have a price. */
  readonly totalValue: number;
}

export interface ScanListData {
  readonly scanListIds: readonly number[];
  readonly scanListData: ScanRows;
  readonly scanListStats: ScanListStats;
  /** Detected cards that look like several, in the order in which they wait for the user's choice. */
  readonly matchesRequireSelection: readonly MatchSelection[];
  /** True while the scanner waits for the user's choice. */
  readonly pauseScanner: boolean;
  /** The rows of the binder page scanned last, in the order of the list. */
  readonly lastBatchIds: readonly number[];
}

interface ScanOrigin {
  rescannable?: boolean;
  /** The binder page that the cards belong to. */
  batch?: number;
  source?: ScanSource;
}

interface AddedCards extends ScanOrigin {
  /** The cards' places on that page, one for each. */
  orders?: readonly number[];
  /** The user found them by search. */
  manual?: boolean;
}

/** Past this share the user is warned at every tenth row that the list is getting full. */
const NEARLY_FULL = 0.9;
const COUNT_WITHIN_MS = 500;

const settingsOf = ({ cardScannerReducer }: AppState) => cardScannerReducer.settings;

/** Whether the scanner waits while cards wait for the user's choice. */
export const waitsForChoice = (state: AppState): boolean =>
  getPauseForMultiMatch(settingsOf(state)) || settingsOf(state).mode === SCANNER_MODE.binder;

export const scanAddOptions = (state: AppState): ScanAddOptions => ({
  binder: settingsOf(state).mode === SCANNER_MODE.binder,
  defaultVariant: mapV3VariantSetting(settingsOf(state).defaultVariant),
});

/** Reads the stored list; large texts must be loaded by then, and older cards have today's ids. */
export function createScanList() {
  const { ids, rows } = readStoredScanRows();
  let data: ScanListData = {
    scanListIds: ids,
    scanListData: rows,
    scanListStats: sumUp(ids, rows),
    matchesRequireSelection: [],
    pauseScanner: false,
    lastBatchIds: [],
  };
  let lastId = Math.max(readScannedCount(), ...ids);
  /** The binder page scanned last, until something else is added. */
  let page: BinderPage | undefined;
  let pages = 0;
  let holdsMenu = false;
  const changed = createSignal();

  // What is shown

  function publish(changes: Partial<Omit<ScanListData, 'pauseScanner'>>) {
    data = { ...data, ...changes };
    const hasChoices = data.matchesRequireSelection.length > 0;
    data = { ...data, pauseScanner: holdsMenu || (hasChoices && waitsForChoice(store.getState())) };
    noteChoice('scanner', hasChoices);
    changed.emit();
  }

  const movedStats = (count: number, value: number): ScanListStats => ({
    totalCount: data.scanListStats.totalCount + count,
    totalValue: data.scanListStats.totalValue + value,
  });

  function recomputeStats() {
    const stats = sumUp(data.scanListIds, data.scanListData);
    const { totalCount, totalValue } = data.scanListStats;
    if (stats.totalCount !== totalCount || stats.totalValue !== totalValue) publish({ scanListStats: stats });
  }

  const {
    flush: flushPendingWrites,
    saveSoon,
    saveNow,
  } = createScanRowsWriter(() => ({ ids: data.scanListIds, rows: data.scanListData }));

  // The listed cards stay in memory, so that every row has its name and value at once

  let cards: ReadonlySet<string> = new Set();
  const idleCount = whenIdleOnce(recomputeStats, COUNT_WITHIN_MS);
  const idleLoad = whenIdleOnce(() => void loadCards().catch(recordErrorOnce), COUNT_WITHIN_MS);

  async function loadCards() {
    await ensureItems([...cards]);
    const translated = resolveV3Variants(data.scanListData, peekItem);
    if (translated) {
      publish({ scanListData: translated });
      saveSoon();
    }
    recomputeStats();
  }

  function followCards() {
    const listed = new Set(data.scanListIds.map((id) => data.scanListData[id]!.cardId));
    if (listed.size === cards.size && [...listed].every((id) => cards.has(id))) return;
    cards = listed;
    pin('scanList', [...cards]);
    idleLoad.ask();
  }

  function endBatch() {
    page = undefined;
    if (data.lastBatchIds.length > 0) publish({ lastBatchIds: [] });
  }

  // Rows

  function newRow(cardId: string, item: CatalogItem, rescannable: boolean | undefined): ScanRow {
    const sticky = stickyLanguageOf(item.categoryId);
    const language = preferredLanguage(item, categoryLanguages(item.categoryId), sticky);
    return {
      id: ++lastId,
      ...pendingScanRow(cardId, item, getScanDefaults(), scanAddOptions(store.getState())),
      qty: 1,
      ...(rescannable !== undefined && { rescannable }),
      ...(language !== null && { language }),
    };
  }

  /** Returns how many of them are in the list now. */
  function addCardIds(cardIds: readonly string[], origin: AddedCards = {}): number {
    const added: ScanRow[] = [];
    const orders = new Map<number, number>();
    cardIds.forEach((cardId, at) => {
      const item = peekItem(cardId);
      if (!item) return;
      const row = newRow(cardId, item, origin.rescannable);
      added.push(row);
      if (origin.orders?.[at] !== undefined) orders.set(row.id, origin.orders[at]);
    });
    if (added.length === 0) {
      if (cardIds.length === 0) return 0;
      notify({ messageKey: 'screens:card.cardNotFound' });
      recordErrorOnce(new Error(`[ScanList] matched ids not in catalog: ${cardIds.join(',')}`));
      return 0;
    }

    if (page?.token !== origin.batch) page = undefined;
    const newIds = added.map(({ id }) => id);
    const ids = page?.add(newIds, orders, data.scanListIds) ?? [...newIds, ...data.scanListIds];
    const rows: Record<string, ScanRow> = { ...data.scanListData };
    for (const row of added) rows[row.id] = row;
    const cut = ids.splice(scanListLimit).flatMap((id) => rows[id] ?? []);
    for (const { id } of cut) delete rows[id];
    if (cut.length > 0) notify({ messageKey: 'components.scanList.scanListMaxed' });
    else if (ids.length > scanListLimit * NEARLY_FULL && ids.length % 10 === 0)
      notify({
        messageKey: 'components.scanList.scanListAlmostMaxed',
        params: { limit: scanListLimit },
      });

    writeScannedCount(lastId);
    publish({
      scanListIds: ids,
      scanListData: rows,
      scanListStats: movedStats(copies(added) - copies(cut), worth(added) - worth(cut)),
      lastBatchIds: page?.listedIn(ids) ?? [],
    });
    if (!origin.manual) reportAdded(added, origin.source ?? 'live');
    followCards();
    saveSoon();
    return added.length;
  }

  /** Returns how many cards were added at once; the others wait for the user's choice. */
  function handleNewMatches(groups: readonly MatchGroup[], origin: ScanOrigin = {}): number {
    const { rescannable = true, batch, source } = origin;
    const sure = groups.flatMap((group, order) => (group.length === 1 ? [{ id: group[0]!.id, order }] : []));
    const open = groups.flatMap((matches, order): MatchSelection[] =>
      matches.length > 1
        ? [
            {
              matches,
              rescannable,
              ...(batch !== undefined && { batch, order }),
              ...(source === 'photo' && { source }),
            },
          ]
        : [],
    );
    const added = addCardIds(
      sure.map(({ id }) => id),
      { ...origin, ...(batch !== undefined && { orders: sure.map(({ order }) => order) }) },
    );
    if (open.length > 0) setMatchesRequireSelection((queue) => [...queue, ...open]);
    return added;
  }

  function deleteMany(rowIds: readonly number[]) {
    if (rowIds.length === 0) return;
    reportDeleted(rowIds);
    const gone = new Set(rowIds);
    const removed = [...gone].flatMap((id) => data.scanListData[id] ?? []);
    const rows: Record<string, ScanRow> = { ...data.scanListData };
    for (const { id } of removed) delete rows[id];
    const ids = data.scanListIds.filter((id) => !gone.has(id));
    page?.remove(gone);
    if (page?.rowIds.length === 0) page = undefined;
    publish({
      scanListIds: ids,
      scanListData: rows,
      scanListStats: movedStats(-copies(removed), -worth(removed)),
      lastBatchIds: page?.listedIn(ids) ?? [],
    });
    followCards();
    saveNow();
  }

  /** Takes the row back, so that the camera can look at its card again. */
  function rescanById(rowId: number, onDone?: () => void) {
    const row = data.scanListData[rowId];
    reportRescanned([rowId]);
    deleteMany([rowId]);
    if (row) idCache.removeIDs([row.cardId]);
    onDone?.();
  }

  function rescanLastBatch(onDone?: () => void) {
    const rowIds = page?.rowIds ?? [];
    if (rowIds.length === 0) return;
    reportRescanned(rowIds);
    deleteMany(rowIds);
    onDone?.();
  }

  // Corrections

  function edit(rowId: number, change: (row: ScanRow) => ScanRow) {
    const row = data.scanListData[rowId];
    const changed = row && change(row);
    if (!changed || changed === row) return;
    publish({
      scanListData: { ...data.scanListData, [rowId]: changed },
      scanListStats: movedStats(copies([changed]) - copies([row]), worth([changed]) - worth([row])),
    });
    saveSoon();
  }

  /** Only while the card is in memory. */
  const editCard = (rowId: number, change: (row: ScanRow, item: CatalogItem) => ScanRow) =>
    edit(rowId, (row) => {
      const item = peekItem(row.cardId);
      return item ? change(row, item) : row;
    });

  function replaceCard(rowId: number, cardId: string) {
    const item = peekItem(cardId);
    const row = data.scanListData[rowId];
    if (!item || !row || row.cardId === cardId) return;
    reportReplaced(row, cardId);
    const { defaultVariant } = scanAddOptions(store.getState());
    edit(rowId, () => edits.withCard(row, item, { old: peekItem(row.cardId), defaultVariant }));
    followCards();
  }

  function apply({ data: rows, countDelta, valueDelta }: ScanListTotals) {
    publish({ scanListData: rows, scanListStats: movedStats(countDelta, valueDelta) });
    saveSoon();
  }

  function applyChanged(result: ScanListBulkResult) {
    if (result.changed > 0) apply(result);
    return { changed: result.changed, skipped: result.skipped };
  }

  function combineDuplicates() {
    const {
      ids,
      data: rows,
      changed,
      removedRows,
    } = combineDuplicateRows(data.scanListIds, data.scanListData);
    if (removedRows === 0) return;
    if (page?.rowIds.some((id) => changed.has(id))) endBatch();
    publish({ scanListIds: ids, scanListData: rows });
    saveNow();
  }

  function clearList() {
    page = undefined;
    forgetScanRows(data.scanListIds);
    publish({
      scanListIds: [],
      scanListData: {},
      scanListStats: { totalCount: 0, totalValue: 0 },
      lastBatchIds: [],
    });
    followCards();
    saveNow();
  }

  function setMatchesRequireSelection(
    change: (queue: readonly MatchSelection[]) => readonly MatchSelection[],
  ) {
    const queue = change(data.matchesRequireSelection);
    if (queue === data.matchesRequireSelection) return;
    // A catalogue that changes meanwhile would empty the choice, and the scanner would wait for it for ever.
    pin(
      'scanChoices',
      queue.flatMap(({ matches }) => matches.map(({ id }) => id)),
    );
    publish({ matchesRequireSelection: queue });
  }

  followChanges(waitsForChoice, () => publish({}));
  subscribeItemCache(idleCount.ask);
  let catalog = getCatalogStatus().catalogVersion;
  subscribeCatalogStatus(() => {
    const { catalogVersion } = getCatalogStatus();
    if (catalogVersion === catalog) return;
    catalog = catalogVersion;
    idleLoad.ask();
  });
  followCards();

  return {
    get data() {
      return data;
    },
    subscribe: changed.subscribe,
    recomputeStats,
    /** Writes pending changes now. To be called before anything reads the stored list. */
    flushPendingWrites,

    /** One new row for each card that the catalogue has, the first on top. */
    addCardIds,
    /** Sure cards become rows, the others wait for the user's choice. */
    handleNewMatches,
    setMatchesRequireSelection,
    /** A menu that stays open keeps the scanner waiting. */
    setMenuHold(hold: boolean) {
      holdsMenu = hold;
      publish({});
    },

    /** A page of a binder begins. It lasts until something else is added. */
    beginBatch(): number {
      endBatch();
      page = new BinderPage(++pages);
      return page.token;
    },
    endBatch,
    rescanLastBatch,

    deleteById(rowId: number) {
      const name = peekItem(data.scanListData[rowId]?.cardId)?.name;
      deleteMany([rowId]);
      if (name) announce(i18n.t('components.bottomSheetCards.deletedAnnounce', { name }));
    },
    deleteMany,
    rescanById,
    clearList,
    combineDuplicates,

    incrementQty: (rowId: number) => edit(rowId, edits.withNextQty),
    setQty: (rowId: number, quantity: number) => edit(rowId, (row) => edits.withQty(row, quantity)),
    incrementVariant: (rowId: number) => editCard(rowId, edits.withNextVariant),
    setCondition: (rowId: number, condition: Condition) =>
      editCard(rowId, (row, item) => edits.withCondition(row, item, condition)),
    setGrade: (rowId: number, grade: WatchGrade) =>
      editCard(rowId, (row, item) => edits.withGrade(row, item, grade)),
    /** Null for the category's own language. */
    setLanguage: (rowId: number, code: CardLanguage | null) =>
      editCard(rowId, (row, item) => edits.withLanguage(row, item, code)),
    replaceCard,

    setQtyMany(rowIds: readonly number[], quantity: number) {
      if (rowIds.length > 0) apply(applyQtyMany(data.scanListData, rowIds, quantity, getScanRowValue));
    },
    setVariantMany: (rowIds: readonly number[], variant: VariantCode) =>
      applyChanged(applyVariantMany(data.scanListData, rowIds, variant, peekItem, getScanRowValue)),
    setConditionMany: (rowIds: readonly number[], condition: Condition) =>
      applyChanged(applyConditionMany(data.scanListData, rowIds, condition, peekItem, getScanRowValue)),
    setLanguageMany: (rowIds: readonly number[], code: CardLanguage) =>
      applyChanged(applyLanguageMany(data.scanListData, rowIds, code, peekItem)),
  };
}

export type ScanList = ReturnType<typeof createScanList>;

const copies = (rows: readonly ScanRow[]): number => rows.reduce((sum, row) => sum + scanRowQuantity(row), 0);

/** US dollars. */
const worth = (rows: readonly ScanRow[]): number =>
  rows.reduce((sum, row) => sum + scanRowQuantity(row) * (getScanRowValue(row) ?? 0), 0);

function sumUp(ids: readonly number[], rows: ScanRows): ScanListStats {
  const listed = ids.flatMap((id) => rows[id] ?? []);
  return { totalCount: copies(listed), totalValue: worth(listed) };
}
