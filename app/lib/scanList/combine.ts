/** Combines rows of the same version of a card into as few as can hold its copies. */
import { MAX_SCAN_QUANTITY, scanRowQuantity, type ScanRow, type ScanRows } from './scanRow';

export interface CombineSummary {
  /** The number of versions that have rows to combine. */
  readonly combos: number;
  readonly duplicateRows: number;
  readonly removedRows: number;
  readonly listRows: number;
}

function versionKey({ cardId, variant, condition = 'NM', language, grade, v3Variant }: ScanRow): string {
  const graded = grade && `${grade.company}|${grade.name}|${grade.number}`;
  return [cardId, variant, condition, language, graded, v3Variant].join('\0');
}

interface Group {
  rows: ScanRow[];
  copies: number;
  /** How many rows its copies need. */
  needed: number;
}

function combinable(ids: readonly number[], rows: ScanRows): Group[] {
  const versions = new Map<string, ScanRow[]>();
  for (const row of ids.flatMap((id) => rows[id] ?? [])) {
    const key = versionKey(row);
    versions.set(key, [...(versions.get(key) ?? []), row]);
  }
  return [...versions.values()].flatMap((same) => {
    const copies = same.reduce((sum, row) => sum + scanRowQuantity(row), 0);
    const needed = Math.ceil(copies / MAX_SCAN_QUANTITY);
    return needed < same.length ? [{ rows: same, copies, needed }] : [];
  });
}

/** Null when there is nothing to combine. */
export function getCombineSummary(ids: readonly number[], rows: ScanRows): CombineSummary | null {
  const groups = combinable(ids, rows);
  if (groups.length === 0) return null;
  const duplicateRows = groups.reduce((sum, group) => sum + group.rows.length, 0);
  return {
    combos: groups.length,
    duplicateRows,
    removedRows: duplicateRows - groups.reduce((sum, { needed }) => sum + needed, 0),
    listRows: ids.filter((id) => rows[id]).length,
  };
}

/** The newest rows of each version stay, at their places. */
export function combineDuplicateRows(
  ids: readonly number[],
  rows: ScanRows,
): { ids: number[]; data: ScanRows; changed: Set<number>; removedRows: number } {
  const data: Record<string, ScanRow> = { ...rows };
  const changed = new Set<number>();
  let removedRows = 0;
  for (const group of combinable(ids, rows)) {
    let left = group.copies;
    group.rows.forEach((row, nth) => {
      const qty = Math.min(MAX_SCAN_QUANTITY, left);
      left -= qty;
      if (nth < group.needed && qty === scanRowQuantity(row)) return;
      changed.add(row.id);
      if (nth < group.needed) data[row.id] = { ...row, qty };
      else {
        delete data[row.id];
        removedRows++;
      }
    });
  }
  return { ids: ids.filter((id) => data[id]), data, changed, removedRows };
}
