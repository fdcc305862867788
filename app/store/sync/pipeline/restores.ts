/** The rollback of a change that failed: what each unit held before, as steps for the user's database. */
import {
  getList,
  getRow,
  getWatchlist,
  type CollectionRow,
  type WatchlistEntry,
} from '@app/lib/userData/reads';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import { applyRestoreBatch, type EntryWrites, type RestoreOp } from '@app/lib/userData/writes';
import { parseItemKey, parseListTimeKey, WATCHLIST_DEFAULT_KEY } from '../keys';
import { aliasOf, type KeyRestore } from '../pending';
import type { ListMeta, WatchlistFields } from './values';

/**
 * In these, null stands for a unit that didn't exist before the change, so that restoring it means
 * removing it. Undefined is skipped for lists, watchlists and the default, but counts as null for
 * sales, entries and copies.
 */
type Restores = readonly KeyRestore[];

/** Restores all units in one transaction. Returns the ids of the lists that this deleted. */
export function applyRestores(restores: Restores, extra: readonly RestoreOp[] = []): string[] {
  // The lookups run while this array is built, so they see the database as it was before the first
  // step, those of `extra` included.
  const steps = [
    ...extra,
    ...listRestoreOps(restores, (id) => getList(id) !== undefined),
    ...watchlistRestoreOps(restores, (id) => getWatchlist(id) !== undefined),
    ...itemRestoreOps(restores, (clientId) => getRow(clientId)?.listId),
    ...listTimeRestoreOps(restores),
  ];
  applyRestoreBatch(steps);
  // The ids are read off the steps, so a removal that came in through `extra` counts too. The
  // caller in write.ts passes them to `clearSelectionIf`.
  return steps.flatMap((step) => (step.kind === 'removeList' ? [step.listId] : []));
}

/** Picks what concerns the lists or watchlists themselves, not the copies and entries in them. */
const ofContainers = (kind: 'c' | 'w', restores: Restores) =>
  restores
    .filter(
      ({ key, value }) =>
        key.startsWith(`${kind}:`) &&
        !key.includes('|') &&
        key !== WATCHLIST_DEFAULT_KEY &&
        value !== undefined,
    )
    .map(({ key, value }) => ({ id: key.slice(2), value }));

/**
 * Four outcomes, for the key `c:12`: null removes list 12 if it is there and does nothing if it
 * isn't; a value edits list 12 if it is there and otherwise brings back the whole record.
 */
export const listRestoreOps = (restores: Restores, exists: (id: string) => boolean): RestoreOp[] =>
  ofContainers('c', restores).flatMap(({ id: listId, value }): RestoreOp[] => {
    const list = value as ListMeta | null;
    if (!list) return exists(listId) ? [{ kind: 'removeList', listId }] : [];
    // An existing list gets just these fields back. Its time is a unit of its own, see
    // `listTimeRestoreOps`.
    const { name, description, image, isPrivate } = list;
    return exists(listId)
      ? [{ kind: 'editList', listId, changes: { name, description, image, isPrivate } }]
      : [{ kind: 'restoreList', list: { ...list, id: listId } }];
  });

export function watchlistRestoreOps(restores: Restores, exists: (id: string) => boolean): RestoreOp[] {
  const steps = ofContainers('w', restores).flatMap(({ id, value }): RestoreOp[] => {
    // The unit may have been recorded under a temporary id that another has replaced since, and
    // `exists` has to be asked about the id in use now.
    const watchlistId = aliasOf(id);
    const watchlist = value as WatchlistFields | null;
    if (!watchlist) return exists(watchlistId) ? [{ kind: 'removeWatchlist', watchlistId }] : [];
    const { name, isPrivate, updatedAt } = watchlist;
    if (!exists(watchlistId)) {
      // `linkKey` comes after the spread and so overrides what was kept. `isDefault` is false
      // because the default is set by a step of its own below.
      const restored = { ...watchlist, linkKey: null, id: watchlistId, isDefault: false };
      return [{ kind: 'restoreWatchlist', watchlist: restored }];
    }
    // A null `isPrivate` is left out, so that the edit doesn't touch the value on the device.
    const changes = { name, updatedAt, ...(isPrivate !== null && { isPrivate }) };
    return [{ kind: 'editWatchlist', watchlistId, changes }];
  });
  // If several restores name a default, the last one counts. Its step comes after the others, so
  // that a watchlist that has to be brought back is there when it becomes the default. Null passes
  // through and means that there was none.
  const former = restores.findLast(({ key, value }) => key === WATCHLIST_DEFAULT_KEY && value !== undefined);
  if (!former) return steps;
  const watchlistId = former.value as string | null;
  return [...steps, { kind: 'setDefaultWatchlist', watchlistId: watchlistId && aliasOf(watchlistId) }];
}

/** A copy that has moved on to another list stays there. */
export function itemRestoreOps(
  restores: Restores,
  listOfRow: (clientId: string) => string | undefined,
): RestoreOp[] {
  // The maps merge several restores of one copy, sale or entry into one, in which the later value
  // replaces the earlier.
  const rows = new Map<string, CollectionRow | null>();
  const sales = new Map<string, SaleRecord | null>();
  const entries = new Map<string, Record<string, WatchlistEntry | null>>();
  for (const { key, value } of restores) {
    const item = parseItemKey(key);
    if (!item) continue;
    const { clientId } = item;
    if (item.kind === 's') {
      const sale = value as SaleRecord | undefined;
      sales.set(clientId, sale ? { ...sale, clientId, listId: sale.listId && aliasOf(sale.listId) } : null);
      continue;
    }
    const containerId = aliasOf(item.containerId);
    if (item.kind === 'w') {
      const entry = (value ?? null) as WatchlistEntry | null;
      // Entries are gathered by watchlist: two keys of watchlist 3 end in a single `setEntries`
      // step with two client ids.
      entries.set(containerId, { ...entries.get(containerId), [clientId]: entry });
    } else if (value) {
      rows.set(clientId, { ...(value as CollectionRow), clientId, listId: containerId });
    } else if (!rows.has(clientId) && listOfRow(clientId) === containerId) {
      rows.set(clientId, null);
    }
  }
  return [
    ...(rows.size ? [{ kind: 'restoreRows', ...split(rows) } as const] : []),
    ...(sales.size ? [{ kind: 'restoreSales', ...split(sales) } as const] : []),
    ...[...entries].map(([watchlistId, own]) => setEntries(watchlistId, own)),
  ];
}

const setEntries = (watchlistId: string, entries: EntryWrites): RestoreOp => ({
  kind: 'setEntries',
  watchlistId,
  entries,
});

/**
 * Null items become deletions by their client id, the others are written back whole.
 */
const split = <Item>(items: ReadonlyMap<string, Item | null>) => ({
  deletes: [...items].filter(([, item]) => !item).map(([clientId]) => clientId),
  upserts: [...items.values()].filter((item) => item !== null),
});

/** Whether the rollback restores something that the backend never confirmed, such as a remnant of a crashed page. */
export const restoresUnconfirmed = (restores: Restores): boolean =>
  restores.some(({ key, value }) => {
    // Removals don't count, and neither do lists, watchlists and times, whose keys aren't those of
    // items.
    if (!value || !parseItemKey(key)) return false;
    const { id, rowId } = value as Partial<CollectionRow & SaleRecord & WatchlistEntry>;
    return id === null || rowId === '';
  });

export const listTimeRestoreOps = (restores: Restores): RestoreOp[] =>
  restores.flatMap(({ key, value }): RestoreOp[] => {
    const listId = parseListTimeKey(key);
    // A time can be set back but not removed, so null and undefined give no step.
    return listId !== null && typeof value === 'number'
      ? [{ kind: 'listTime', listId: aliasOf(listId), updatedAt: value }]
      : [];
  });
