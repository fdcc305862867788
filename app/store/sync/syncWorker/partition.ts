import type { ItemTable, ItemTableRows } from '@app/services/userData';
import { rowContainerId, rowItemKey } from '../keys';
import type { IsBlocked } from '../merge';

interface Partition<Row> {
  /** To be merged now. */
  apply: Row[];
  /** Their list or watchlist isn't on the device yet. */
  hold: Row[];
  /** An unconfirmed change is in their way. */
  skipped: Row[];
}

export function partitionRows<Table extends ItemTable>(
  table: Table,
  rows: readonly ItemTableRows[Table][],
  knownContainerIds: ReadonlySet<string>,
  isBlocked: IsBlocked,
): Partition<ItemTableRows[Table]> {
  const parts: Partition<ItemTableRows[Table]> = { apply: [], hold: [], skipped: [] };
  for (const row of rows) {
    if (isBlocked(rowItemKey(table, row))) parts.skipped.push(row);
    else if (table === 'collection_sales' || knownContainerIds.has(rowContainerId(row)))
      parts.apply.push(row);
    else if (row.deleted_at === null) parts.hold.push(row);
    // A deleted copy is merged all the same, since the device may have it in another list. A deleted entry is gone with
    // its watchlist.
    else if (table === 'collection_items') parts.apply.push(row);
  }
  return parts;
}
