/** Which user's data the device holds, and up to when it has been synced. */
import type { ResidentDatabase } from '@platform/sqlite';
import type { ChangeBuilder } from '../changes';
import { write } from '../db';

/**
 * Makes the data this user's. Anybody else's goes in the same transaction, so that nobody ever sees it as theirs: when
 * that fails, the former owner stays. A caller that doesn't know the import time never clears a known one.
 */
export function setSyncUser(userId: string, v3MigratedAt: string | null): void {
  write((database, changes) => {
    const stored = database.first<{ owner_user_id: string | null; v3_migrated_at: string | null }>(
      'SELECT owner_user_id, v3_migrated_at FROM sync_state WHERE id = 1',
    );
    const sameOwner = stored?.owner_user_id === userId;
    if (sameOwner && (v3MigratedAt === null || v3MigratedAt === stored.v3_migrated_at)) return;
    if (!sameOwner) wipeTx(database, changes);
    // An import may have changed anything, so the next sync reads everything in both cases.
    database.run(
      `UPDATE sync_state SET owner_user_id = ?, v3_migrated_at = ?, cursor = NULL, last_synced_at = NULL
       WHERE id = 1`,
      [userId, v3MigratedAt],
    );
    changes.touchSync();
  });
}

export function commitSync(cursor: string | null, lastSyncedAt: number): void {
  write((database, changes) => {
    database.run('UPDATE sync_state SET cursor = ?, last_synced_at = ? WHERE id = 1', [cursor, lastSyncedAt]);
    changes.touchSync();
  });
}

let requests = 0;

/** How often a full sync was asked for; a sync that sees it move doesn't commit its cursor. */
export const fullSyncRequests = (): number => requests;

/** The next sync reads everything, and so does the one after a sync that is under way. */
export function requireFullSync(): void {
  requests++;
  write((database, changes) => {
    database.run('UPDATE sync_state SET cursor = NULL WHERE id = 1');
    changes.touchSync();
  });
}

/**
 * Deletes all user data from the device, except the outbox: changes that the backend doesn't have yet wait there until
 * their user signs in again.
 */
export const wipe = (): void => write(wipeTx);

function wipeTx(database: ResidentDatabase, changes: ChangeBuilder): void {
  database.script(`
    DELETE FROM collection_items;
    DELETE FROM sales;
    DELETE FROM collections;
    DELETE FROM watchlist_items;
    DELETE FROM watchlists;
    UPDATE outbox SET is_applied = 0;
    UPDATE sync_state SET owner_user_id = NULL, cursor = NULL, last_synced_at = NULL, v3_migrated_at = NULL
    WHERE id = 1;`);
  changes.markWiped();
}
