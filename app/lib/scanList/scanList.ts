/**
 * The cards that were scanned or added by hand, until the user takes them into the collection, newest first. One list
 * serves the whole app. It lives outside React: every action reads and replaces `data` at once, so that several of them
 * in one step see each other's results, and a component renders only for the part that it reads.
 */
import { announce } from '@platform/announce';
import { createSignal } from '@platform/signal';
import { scanListLimit } from '@app/config/scannerSettings';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { peekItem } from '@app/lib/catalog/itemCache';
import { preferredLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { resolveV3Variants } from '@app/lib/catalog/v3Variants';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { createBinderPage } from './binderPage';
import { createChoices } from './choices';
import { combineDuplicateRows } from './combine';
import { createCorrections } from './corrections';
import { getScanDefaults, pendingScanRow, scanAddOptions, stickyLanguageOf } from './defaults';
import { idCache } from './idCache';
import { keepListedCards } from './listedCards';
import { createListedRows, difference, type ScanListStats } from './listedRows';
import type { MatchGroup, MatchSelection, ScanSource } from './matches';
import { forgetScanRows, reportAdded, reportDeleted, reportRescanned } from './provenance';
import type { ScanRow, ScanRows } from './scanRow';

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

/** Reads the stored list; large texts must be loaded by then, and older cards have today's ids. */
export function createScanList() {
  const changed = createSignal();
  const list = createListedRows();
  const page = createBinderPage();
  const choices = createChoices(publish);
  const corrections = createCorrections(list, publish);
  const followCards = keepListedCards({
    onLoaded() {
      const rows = resolveV3Variants(list.rows, peekItem);
      if (rows) list.change({ rows });
      if (list.sumUpAgain() || rows) publish();
    },
    onChanged: recomputeStats,
  });

  const read = (): ScanListData => ({
    scanListIds: list.ids,
    scanListData: list.rows,
    scanListStats: list.stats,
    matchesRequireSelection: choices.queue,
    pauseScanner: choices.stopScanner,
    lastBatchIds: page.listedIds,
  });
  let data = read();
  const cardIds = () => list.ids.map((id) => list.rows[id]!.cardId);
  followCards(cardIds());

  function publish() {
    const { scanListData: before } = data;
    data = read();
    changed.emit();
    if (list.rows !== before) followCards(cardIds());
  }

  function recomputeStats() {
    if (list.sumUpAgain()) publish();
  }

  function endBatch() {
    const wasShown = page.listedIds.length > 0;
    page.end();
    if (wasShown) publish();
  }

  function newRow(cardId: string, item: CatalogItem, rescannable: boolean | undefined): ScanRow {
    const sticky = stickyLanguageOf(item.categoryId);
    const language = preferredLanguage(item, categoryLanguages(item.categoryId), sticky);
    return {
      id: list.newId(),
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

    const newIds = added.map(({ id }) => id);
    const ids = page.add(origin.batch, newIds, orders, list.ids);
    const rows: Record<string, ScanRow> = { ...list.rows };
    for (const row of added) rows[row.id] = row;
    const cut = ids.splice(scanListLimit).flatMap((id) => rows[id] ?? []);
    for (const { id } of cut) delete rows[id];
    if (cut.length > 0) notify({ messageKey: 'components.scanList.scanListMaxed' });
    else if (ids.length > scanListLimit * NEARLY_FULL && ids.length % 10 === 0)
      notify({
        messageKey: 'components.scanList.scanListAlmostMaxed',
        params: { limit: scanListLimit },
      });

    list.change({ ids, rows, by: difference(cut, added) });
    page.follow(ids);
    publish();
    if (!origin.manual) reportAdded(added, origin.source ?? 'live');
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
    if (open.length > 0) choices.change((queue) => [...queue, ...open]);
    return added;
  }

  function deleteMany(rowIds: readonly number[]) {
    if (rowIds.length === 0) return;
    reportDeleted(rowIds);
    const gone = new Set(rowIds);
    const removed = [...gone].flatMap((id) => list.rows[id] ?? []);
    const rows: Record<string, ScanRow> = { ...list.rows };
    for (const { id } of removed) delete rows[id];
    const ids = list.ids.filter((id) => !gone.has(id));
    list.change({ ids, rows, by: difference(removed, []), atOnce: true });
    page.remove(gone);
    page.follow(ids);
    publish();
  }

  return {
    get data() {
      return data;
    },
    subscribe: changed.subscribe,
    recomputeStats,
    /** Writes pending changes now. To be called before anything reads the stored list. */
    flushPendingWrites: list.flush,

    /** One new row for each card that the catalogue has, the first on top. */
    addCardIds,
    /** Sure cards become rows, the others wait for the user's choice. */
    handleNewMatches,
    setMatchesRequireSelection: choices.change,
    setMenuHold: choices.holdMenu,
    ...corrections,

    /** A page of a binder begins. It lasts until something else is added. */
    beginBatch(): number {
      endBatch();
      return page.begin();
    },
    endBatch,
    rescanLastBatch(onDone?: () => void) {
      const { rowIds } = page;
      if (rowIds.length === 0) return;
      reportRescanned(rowIds);
      deleteMany(rowIds);
      onDone?.();
    },

    deleteMany,
    deleteById(rowId: number) {
      const name = peekItem(list.rows[rowId]?.cardId)?.name;
      deleteMany([rowId]);
      if (name) announce(i18n.t('components.bottomSheetCards.deletedAnnounce', { name }));
    },
    /** Takes the row back, so that the camera can look at its card again. */
    rescanById(rowId: number, onDone?: () => void) {
      const row = list.rows[rowId];
      reportRescanned([rowId]);
      deleteMany([rowId]);
      if (row) idCache.removeIDs([row.cardId]);
      onDone?.();
    },
    clearList() {
      forgetScanRows(list.ids);
      list.change({ ids: [], rows: {}, atOnce: true });
      list.sumUpAgain();
      page.end();
      publish();
    },
    combineDuplicates() {
      const { ids, data: rows, changed: merged, removedRows } = combineDuplicateRows(list.ids, list.rows);
      if (removedRows === 0) return;
      if (page.rowIds.some((id) => merged.has(id))) page.end();
      list.change({ ids, rows, atOnce: true });
      publish();
    },
  };
}

export type ScanList = ReturnType<typeof createScanList>;
