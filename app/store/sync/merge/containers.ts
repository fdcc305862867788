/*
 * Brings the device's lists and watchlists in line with the backend's rows, in a single write.
 * Both kinds take the same path: rows held by an unconfirmed change are skipped, the others are
 * converted to the device's form and written only if a field differs, and after a complete answer
 * whatever it lacks is removed. Lists also take the time of their newest copy into account. The
 * ids of removed lists go back to the caller, those of watchlists do not.
 */
import type { ChangeBuilder } from '@app/lib/userData/changes';
import { write } from '@app/lib/userData/db';
import { getListRecords, getSyncState, getWatchlists } from '@app/lib/userData/reads';
import {
  editWatchlistTx,
  removeListTx,
  removeWatchlistTx,
  upsertListTx,
  upsertWatchlistTx,
} from '@app/lib/userData/writes';
import type { ServerCollectionRow, ServerWatchlistRow } from '@app/services/userData';
import type { ResidentDatabase } from '@platform/sqlite';
import { containerKey, listTimeKey, type WriteKey } from '../keys';
import { NEVER, type IsBlocked } from './types';

interface ServerContainers {
  collections: readonly ServerCollectionRow[];
  watchlists: readonly ServerWatchlistRow[];
  /** Lists and watchlists that unconfirmed changes hold. */
  blockedKeys: readonly WriteKey[];
  /** The answer is complete: what it lacks has been removed on another device. */
  dropAbsent: boolean;
  /** When the newest of the copies that the sync has read was changed, by list. */
  copyTimes?: ReadonlyMap<string, number>;
  /**
   * Asked only about the key of a list's time; whole lists and watchlists are held back through
   * blockedKeys.
   */
  isBlocked?: IsBlocked;
}

interface Incoming extends Required<Pick<ServerContainers, 'dropAbsent' | 'copyTimes' | 'isBlocked'>> {
  blocked: ReadonlySet<WriteKey>;
}

/** Takes over all lists and watchlists of the backend. */
export function applyContainers(
  ownerId: string,
  {
    collections,
    watchlists,
    blockedKeys,
    dropAbsent,
    copyTimes = new Map(),
    isBlocked = NEVER,
  }: ServerContainers,
): { droppedListIds: string[] } {
  const incoming = { blocked: new Set(blockedKeys), dropAbsent, copyTimes, isBlocked };
  return write((...tx) => {
    // Checked inside the write, so that an answer fetched for one user is not merged into the data
    // of another after a switch.
    if (getSyncState().userId !== ownerId) return { droppedListIds: [] };
    const droppedListIds = applyLists(...tx, collections, incoming);
    applyWatchlists(...tx, watchlists, incoming);
    return { droppedListIds };
  });
}

function applyLists(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerCollectionRow[],
  { blocked, dropAbsent, copyTimes, isBlocked }: Incoming,
): string[] {
  // Taken before any row is written, so the search for absent lists below covers just those the
  // device already had.
  const local = new Map(getListRecords().map((list) => [list.id, list]));
  for (const row of rows) {
    const id = String(row.id);
    if (blocked.has(containerKey('c', id))) continue;
    const known = local.get(id);
    const copyTime = copyTimes.get(id);
    // The device's clock may be ahead, so its own time holds only while it is changing the list, or without another.
    const ownTime = copyTime === undefined || isBlocked(listTimeKey(id)) ? known?.updatedAt : 0;
    // With a row changed at 1000, its newest copy at 5000 and a device time of 9000, the list gets
    // 5000. It gets 9000 if the key of its time is blocked or no copy time is known.
    const list = {
      id,
      name: row.name,
      description: row.description ?? '',
      image: row.image ?? '',
      isPrivate: !row.is_public,
      createdAt: Date.parse(row.created_at),
      updatedAt: Math.max(Date.parse(row.updated_at), copyTime ?? 0, ownTime ?? 0),
    };
    if (!known || !sameFields(known, list)) upsertListTx(database, changes, list);
  }
  if (!dropAbsent) return [];
  // An absent list stays while a change holds it, as its creation may not have reached the backend
  // yet.
  const dropped = absent([...local.keys()], rows, (id) => blocked.has(containerKey('c', id)));
  for (const id of dropped) removeListTx(database, changes, id);
  return dropped;
}

function applyWatchlists(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerWatchlistRow[],
  { blocked, dropAbsent }: Incoming,
): void {
  const local = getWatchlists();
  for (const row of rows) {
    const id = String(row.id);
    if (blocked.has(containerKey('w', id))) continue;
    const known = local.get(id);
    // An unknown visibility stays null; plain negation would turn it into private.
    const watchlist = {
      id,
      name: row.name,
      isDefault: row.is_default,
      isPrivate: row.is_public === null ? null : !row.is_public,
      linkKey: row.link_key,
      createdAt: Date.parse(row.created_at),
      updatedAt: Date.parse(row.updated_at),
    };
    if (!known) upsertWatchlistTx(database, changes, watchlist);
    // Writes every field, so that those which the backend no longer returns are cleared as well.
    else if (!sameFields(known, watchlist)) editWatchlistTx(database, changes, id, watchlist);
  }
  if (!dropAbsent) return;
  const dropped = absent([...local.keys()], rows, (id) => blocked.has(containerKey('w', id)));
  for (const id of dropped) removeWatchlistTx(database, changes, id);
}

function absent(
  localIds: readonly string[],
  rows: readonly { id: number }[],
  isBlocked: (id: string) => boolean,
): string[] {
  // Backend ids are numbers and device ids strings, so 7 has to become '7' before they can match.
  const seen = new Set(rows.map(({ id }) => String(id)));
  return localIds.filter((id) => !seen.has(id) && !isBlocked(id));
}

/**
 * Looks only at the fields of the second object, with strict equality. A field holding an object
 * or array would count as changed on every sync.
 */
const sameFields = <Fields extends object>(a: Fields, b: Fields): boolean =>
  (Object.keys(b) as (keyof Fields)[]).every((field) => a[field] === b[field]);
