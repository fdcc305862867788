/**
 * Remembers until the app is closed where rows came from, and reports to the camera tools' statistics which scans the user
 * has corrected.
 */
import { track } from '@app/lib/toolTelemetry';
import type { ScanSource } from './matches';
import type { ScanRow } from './scanRow';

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

export function reportAdded(added: readonly ScanRow[], source: ScanSource): void {
  const now = Date.now();
  noteScanRows(
    added.map(({ id }) => id),
    added.map(({ cardId }) => cardId),
    source,
    now,
  );
  track({ k: 'added', count: added.length, source }, now);
}

export function reportDeleted(rowIds: readonly number[]): void {
  const now = Date.now();
  for (const id of new Set(rowIds)) {
    const info = scanRowInfo(id);
    if (info && now - info.addedAt <= QUICK_DELETE_MS)
      track({ k: 'correction', kind: 'quick_deleted', source: info.source }, now);
  }
  forgetScanRows(rowIds);
}

/** To be called before the rows are deleted, or they would count as deleted too. */
export function reportRescanned(rowIds: readonly number[]): void {
  const info = rowIds.map(scanRowInfo).find((known) => known !== undefined);
  if (info) track({ k: 'correction', kind: 'rescanned', source: info.source });
  forgetScanRows(rowIds);
}

export function reportReplaced({ id, cardId }: ScanRow, newCardId: string): void {
  const info = scanRowInfo(id);
  if (!info) return;
  const now = Date.now();
  track({ k: 'correction', kind: 'replaced', source: info.source }, now);
  if (info.source !== 'photo') track({ k: 'confusion', from: cardId, to: newCardId, via: 'replace' }, now);
  forgetScanRows([id]);
}
