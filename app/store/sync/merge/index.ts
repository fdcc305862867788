/**
 * Merges the backend's data into the device's database. Each call is one transaction, and leaves alone a database that
 * belongs to another user by now.
 */
import type { ChangeBuilder } from '@app/lib/userData/changes';
import { write } from '@app/lib/userData/db';
import { getSyncState } from '@app/lib/userData/reads';
import { mergeSalesTx } from '@app/lib/userData/salesTable';
import type { ItemTable, ItemTableRows } from '@app/services/userData';
import type { ResidentDatabase } from '@platform/sqlite';
import type { WriteKey } from '../keys';
import { mergeEntriesTx } from './entries';
import { mergeRowsTx } from './rows';
import { NEVER, type Collided, type IsBlocked } from './types';

export { applyContainers } from './containers';
export { removeUnconfirmed } from './unconfirmed';
export type { IsBlocked } from './types';

/** Returns the rows that can't be merged yet, each with the key of the unconfirmed change that is in their way. */
export function mergeItemPage<Table extends ItemTable>(
  ownerId: string,
  table: Table,
  rows: readonly ItemTableRows[Table][],
  isBlocked: IsBlocked = NEVER,
): { collided: Collided<Table>[] } {
  if (rows.length === 0) return { collided: [] };
  const merge = MERGES[table] as Merge<Table>;
  return write((...tx) => ({
    collided: getSyncState().userId === ownerId ? merge(...tx, rows, isBlocked) : [],
  }));
}

type Merge<Table extends ItemTable> = (
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ItemTableRows[Table][],
  isBlocked: (key: WriteKey) => boolean,
) => Collided<Table>[];

const MERGES: { [Table in ItemTable]: Merge<Table> } = {
  collection_items: mergeRowsTx,
  watchlist: mergeEntriesTx,
  collection_sales: (database, changes, rows) => {
    mergeSalesTx(database, changes, rows);
    return [];
  },
};
