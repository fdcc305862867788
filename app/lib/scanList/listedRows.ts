/** The rows of the scan list, newest first, and what they come to. Every change of them is stored. */
import { scanRowQuantity, type ScanRow, type ScanRows } from './scanRow';
import { getScanRowValue } from './rowValue';
import {
  createScanRowsWriter,
  readScannedCount,
  readStoredScanRows,
  writeScannedCount,
  type StoredRows,
} from './storedList';

export interface ScanListStats {
  /** Copies. */
  readonly totalCount: number;
  /** US dollars, of the rows that have a price. */
  readonly totalValue: number;
}

interface Change extends Partial<StoredRows> {
  /** By how much the totals differ now. */
  readonly by?: ScanListStats;
  /** Stores the rows at once: what was taken out of the list mustn't come back, even if the app ends now. */
  readonly atOnce?: boolean;
}

export type ListedRows = ReturnType<typeof createListedRows>;

/** Reads the stored rows. Ids are distinct and have a row; rows are never changed but replaced. */
export function createListedRows() {
  let { ids, rows }: StoredRows = readStoredScanRows();
  let stats = sumUp(ids, rows);
  let lastId = Math.max(readScannedCount(), ...ids);
  const writer = createScanRowsWriter(() => ({ ids, rows }));

  return {
    get ids() {
      return ids;
    },
    get rows() {
      return rows;
    },
    get stats() {
      return stats;
    },

    /** No id is ever used again. */
    newId: () => ++lastId,

    change({ by, atOnce, ...next }: Change) {
      ({ ids, rows } = { ids, rows, ...next });
      if (by)
        stats = {
          totalCount: stats.totalCount + by.totalCount,
          totalValue: stats.totalValue + by.totalValue,
        };
      if (readScannedCount() !== lastId) writeScannedCount(lastId);
      if (atOnce) writer.saveNow();
      else writer.saveSoon();
    },

    /** Returns whether the totals have changed, as they do with the cards' prices. */
    sumUpAgain(): boolean {
      const { totalCount, totalValue } = stats;
      stats = sumUp(ids, rows);
      return stats.totalCount !== totalCount || stats.totalValue !== totalValue;
    },

    /** Stores what still waits. */
    flush: writer.flush,
  };
}

const copies = (rows: readonly ScanRow[]): number => rows.reduce((sum, row) => sum + scanRowQuantity(row), 0);

/** US dollars. */
const worth = (rows: readonly ScanRow[]): number =>
  rows.reduce((sum, row) => sum + scanRowQuantity(row) * (getScanRowValue(row) ?? 0), 0);

const sumUp = (ids: readonly number[], rows: ScanRows): ScanListStats =>
  difference(
    [],
    ids.flatMap((id) => rows[id] ?? []),
  );

/** By how much the totals change when some rows give way to others. */
export const difference = (gone: readonly ScanRow[], come: readonly ScanRow[]): ScanListStats => ({
  totalCount: copies(come) - copies(gone),
  totalValue: worth(come) - worth(gone),
});
