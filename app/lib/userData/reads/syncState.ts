import { EMPTY_SYNC } from '../fields';
import type { SyncState } from '../records';
import { all, first } from './query';

interface StoredSyncState {
  owner_user_id: string | null;
  cursor: string | null;
  last_synced_at: number | null;
  v3_migrated_at: string | null;
}

export function getSyncState(): SyncState {
  const state = first<StoredSyncState>(
    'SELECT owner_user_id, cursor, last_synced_at, v3_migrated_at FROM sync_state WHERE id = 1',
  );
  if (!state) return EMPTY_SYNC;
  return {
    userId: state.owner_user_id,
    cursor: state.cursor,
    lastSyncedAt: state.last_synced_at,
    v3MigratedAt: state.v3_migrated_at,
  };
}

/** The lists, or the watchlists, that rows of that backend table can go to. */
export const knownContainerIds = (table: string): Set<string> =>
  new Set(ids(`SELECT id FROM ${table === 'collection_items' ? 'collections' : 'watchlists'}`));

/** Finds temporary ids in the JSON of unsent changes, where they are values of their own or begin a key. */
const TEMP_ID = /(?<="(?:[cw]:)?)-\d+(?=["|])/g;

/**
 * The ids of lists and watchlists that still wait for the backend's, also those that only an unsent change names: given
 * once more, they would take that change to another list.
 */
export const getTempIds = (): string[] => [
  ...ids('SELECT id FROM collections WHERE id < 0 UNION ALL SELECT id FROM watchlists WHERE id < 0'),
  ...all<{ body: string }>('SELECT body FROM outbox').flatMap(({ body }) => body.match(TEMP_ID) ?? []),
];

const ids = (sql: string): string[] => all<{ id: number }>(sql).map(({ id }) => String(id));
