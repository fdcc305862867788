/*
 * Puts the row ids of the scan list into the order that the user picked, and leaves the rows
 * themselves as they are.
 */
import { peekItem } from '@app/lib/catalog/itemCache';
import { sortByKey } from '@app/utils/sortByKey';
import { getScanRowValue } from './rowValue';
import { scanRowQuantity, type ScanRows } from './scanRow';

/** The first is the list's own order, newest first. */
export const SCAN_LIST_SORTS = ['recent', 'value', 'qty', 'name'] as const;
export type ScanListSort = (typeof SCAN_LIST_SORTS)[number];

export function sortScanListIds(
  ids: readonly number[],
  rows: ScanRows,
  sort: ScanListSort,
): readonly number[] {
  if (sort === 'recent') return ids;
  const keys = {
    value: getScanRowValue,
    qty: scanRowQuantity,
    name: ({ cardId }: { cardId: string }) => peekItem(cardId)?.name,
  };
  const keyOf = keys[sort];
  // An id without a row has no key. Names run from A up, values and copies from the highest down.
  return sortByKey(ids, (id) => rows[id] && keyOf(rows[id]), sort === 'name' ? 'asc' : 'desc');
}
