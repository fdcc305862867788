/*
 * Deletes the copies, watchlist entries and sales that have no backend id, unless the caller's
 * predicates keep them. Everything runs in one write, and each deletion is recorded in the change
 * builder beside it. Copies and entries share one routine, while sales, which belong to no
 * container here, are handled apart.
 */
import { write } from '@app/lib/userData/db';
import type { ContainerKind } from '../keys';

/** Tells which rows must stay although the backend doesn't have them. */
interface Protected {
  row(kind: ContainerKind, containerId: string, clientId: string): boolean;
  sale(clientId: string): boolean;
}

interface Unconfirmed {
  local_id: number;
  client_id: string;
  /**
   * The list or watchlist id, under one alias for both tables.
   */
  container: number;
  item_id: number;
}

/** Removes what the backend never confirmed and no change stands for any more: remnants of writes that were lost. */
export function removeUnconfirmed(keep: Protected): void {
  write((database, changes) => {
    const clear = (
      kind: ContainerKind,
      table: string,
      column: string,
      touch: (containerId: string, itemId: string) => void,
    ) => {
      // A null id marks a row that has none from the backend. Table and column come only from the
      // two fixed calls below.
      const rows = database.all<Unconfirmed>(
        `SELECT local_id, client_id, ${column} AS container, item_id FROM ${table} WHERE id IS NULL`,
      );
      for (const row of rows) {
        const containerId = String(row.container);
        if (keep.row(kind, containerId, row.client_id)) continue;
        database.run(`DELETE FROM ${table} WHERE local_id = ?`, [row.local_id]);
        touch(containerId, String(row.item_id));
      }
    };
    clear('c', 'collection_items', 'collection_id', (list, item) => changes.touchCell(list, item, true));
    clear('w', 'watchlist_items', 'watchlist_id', (list, item) => changes.touchEntry(list, item, true));

    const sales = database.all<{ local_id: number; client_id: string }>(
      'SELECT local_id, client_id FROM sales WHERE id IS NULL',
    );
    for (const { local_id } of sales.filter(({ client_id }) => !keep.sale(client_id))) {
      database.run('DELETE FROM sales WHERE local_id = ?', [local_id]);
      changes.touchSales();
    }
  });
}
