/** What the user corrects in scanned rows, one by one or many at once. */
import { peekItem } from '@app/lib/catalog/itemCache';
import type { CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { Condition, WatchGrade } from '@app/lib/userData/fields';
import { store } from '@app/store/handle';
import { scanAddOptions } from './defaults';
import * as edits from './edits';
import { difference, type ListedRows } from './listedRows';
import { reportReplaced } from './provenance';
import { getScanRowValue } from './rowValue';
import {
  applyConditionMany,
  applyLanguageMany,
  applyQtyMany,
  applyVariantMany,
  type ScanListBulkResult,
  type ScanListTotals,
} from './scanListBulkEdits';
import type { ScanRow } from './scanRow';

/**
 * Every correction ends in list.change, which swaps in new rows, shifts the totals by a delta and
 * has the rows stored. onChange runs only after that, so whoever it notifies already finds the new
 * rows and totals in the list.
 */
export function createCorrections(list: ListedRows, onChange: () => void) {
  // Change signals "nothing to do" by returning the very row it was given, so the test is by
  // identity. An equal copy would count as a change and be stored and announced. An id without a
  // row is ignored.
  function edit(rowId: number, change: (row: ScanRow) => ScanRow) {
    const row = list.rows[rowId];
    const changed = row && change(row);
    if (!changed || changed === row) return;
    // The delta spares summing up the whole list: a card worth $2 that goes from 1 copy to 3 adds
    // 2 to the count and $4 to the value.
    list.change({ rows: { ...list.rows, [rowId]: changed }, by: difference([row], [changed]) });
    onChange();
  }

  /** Only while the card is in memory. */
  const editCard = (rowId: number, change: (row: ScanRow, item: CatalogItem) => ScanRow) =>
    edit(rowId, (row) => {
      // Without the card's data it can't be told what applies to it, so the row goes back as it
      // came and edit stops there.
      const item = peekItem(row.cardId);
      return item ? change(row, item) : row;
    });

  // The bulk functions have already worked out the whole map of rows and both deltas, so
  // difference isn't needed here.
  function apply({ data: rows, countDelta, valueDelta }: ScanListTotals) {
    list.change({ rows, by: { totalCount: countDelta, totalValue: valueDelta } });
    onChange();
  }

  // When no row has changed, nothing is stored or announced, but the caller still gets both
  // counts.
  function applyChanged(result: ScanListBulkResult) {
    if (result.changed > 0) apply(result);
    return { changed: result.changed, skipped: result.skipped };
  }

  return {
    incrementQty: (rowId: number) => edit(rowId, edits.withNextQty),
    setQty: (rowId: number, quantity: number) => edit(rowId, (row) => edits.withQty(row, quantity)),
    incrementVariant: (rowId: number) => editCard(rowId, edits.withNextVariant),
    setCondition: (rowId: number, condition: Condition) =>
      editCard(rowId, (row, item) => edits.withCondition(row, item, condition)),
    setGrade: (rowId: number, grade: WatchGrade) =>
      editCard(rowId, (row, item) => edits.withGrade(row, item, grade)),
    /** Null for the category's own language. */
    setLanguage: (rowId: number, code: CardLanguage | null) =>
      editCard(rowId, (row, item) => edits.withLanguage(row, item, code)),

    // Choosing the same card again must stop here, since withCard always builds a new row and
    // would set the variant back to the default.
    replaceCard(rowId: number, cardId: string) {
      const item = peekItem(cardId);
      const row = list.rows[rowId];
      if (!item || !row || row.cardId === cardId) return;
      reportReplaced(row, cardId);
      const { defaultVariant } = scanAddOptions(store.getState());
      // This uses edit rather than editCard, which would look up the card being replaced. The old
      // card may be gone from memory, and withCard accepts undefined for it.
      edit(rowId, () => edits.withCard(row, item, { old: peekItem(row.cardId), defaultVariant }));
    },

    setQtyMany(rowIds: readonly number[], quantity: number) {
      if (rowIds.length > 0) apply(applyQtyMany(list.rows, rowIds, quantity, getScanRowValue));
    },
    setVariantMany: (rowIds: readonly number[], variant: VariantCode) =>
      applyChanged(applyVariantMany(list.rows, rowIds, variant, peekItem, getScanRowValue)),
    setConditionMany: (rowIds: readonly number[], condition: Condition) =>
      applyChanged(applyConditionMany(list.rows, rowIds, condition, peekItem, getScanRowValue)),
    setLanguageMany: (rowIds: readonly number[], code: CardLanguage) =>
      applyChanged(applyLanguageMany(list.rows, rowIds, code, peekItem)),
  };
}
