/**
 * The outbox: changes that the backend hasn't answered yet. Each is stored in the same transaction as what it changes on
 * the device, so that a page that dies takes none of them along.
 */
import type { ResidentDatabase } from '@platform/sqlite';
import { write, openUserDataDb } from '../db';

interface OutboxEntry {
  seq: number;
  /** What to send and what it changes, as JSON. */
  body: string;
  /** The list or watchlist that it created: it is kept as long as later changes name that by its temporary id. */
  serverId: string | null;
  /** Whether the device's data has the change. A database that was emptied since has it no more. */
  isApplied: boolean;
}

// A number is never given twice while the page lives: what ends late must not remove a newer change.
let last = 0;

export const addToOutbox = (userId: string, body: string): number =>
  write((database) => {
    const { newest } = database.first<{ newest: number | null }>('SELECT max(seq) AS newest FROM outbox')!;
    last = Math.max(last, newest ?? 0) + 1;
    database.run('INSERT INTO outbox (seq, user_id, body) VALUES (?, ?, ?)', [last, userId, body]);
    return last;
  });

/** To be called when the backend has answered, or the change was rolled back. */
export const removeFromOutbox = (seq: number): void =>
  write((database) => {
    database.run('DELETE FROM outbox WHERE seq = ?', [seq]);
    forgetCreations(database);
  });

/** Notes the id under which the backend has created the change's list or watchlist. */
export const noteCreation = (seq: number, serverId: string): void =>
  write((database) => {
    database.run('UPDATE outbox SET server_id = ? WHERE seq = ?', [serverId, seq]);
    forgetCreations(database);
  });

/** Drops the created ones once no other change is left, since nothing needs the temporary ids then. */
function forgetCreations(database: ResidentDatabase): void {
  database.run('DELETE FROM outbox WHERE NOT EXISTS (SELECT 1 FROM outbox WHERE server_id IS NULL)');
}

export const clearOutbox = (userId: string): void =>
  write((database) => void database.run('DELETE FROM outbox WHERE user_id = ?', [userId]));

/** In the order in which the user made them. */
export const getOutbox = (userId: string): OutboxEntry[] =>
  (
    openUserDataDb()?.all<{ seq: number; body: string; server_id: string | null; is_applied: number }>(
      'SELECT seq, body, server_id, is_applied FROM outbox WHERE user_id = ? ORDER BY seq',
      [userId],
    ) ?? []
  ).map(({ seq, body, server_id, is_applied }) => ({
    seq,
    body,
    serverId: server_id,
    isApplied: is_applied === 1,
  }));

export const markChangesApplied = (userId: string): void =>
  write((database) => void database.run('UPDATE outbox SET is_applied = 1 WHERE user_id = ?', [userId]));
