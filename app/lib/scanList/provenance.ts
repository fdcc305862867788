/** Remembers until the app is closed where rows came from, for statistics of how often a scan was corrected. */
import type { ScanSource } from './matches';

/** Deleting a row this soon after its scan counts as correcting the scanner. */
export const QUICK_DELETE_MS = 10_000;

export interface ScanRowProvenance {
  readonly cardId: string;
  readonly addedAt: number;
  readonly source: ScanSource;
}

const rows = new Map<number, ScanRowProvenance>();

export function noteScanRows(
  rowIds: readonly number[],
  cardIds: readonly string[],
  source: ScanSource,
  addedAt: number,
): void {
  rowIds.forEach((id, at) => rows.set(id, { cardId: cardIds[at]!, addedAt, source }));
}

export const scanRowInfo = (rowId: number): ScanRowProvenance | undefined => rows.get(rowId);

export function forgetScanRows(rowIds: readonly number[]): void {
  for (const id of rowIds) rows.delete(id);
}
