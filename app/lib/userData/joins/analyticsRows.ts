/*
 * Reads the user's copies together with the catalogue, in groups, and works out value, cost and
 * the basis of the value for each group. `fetchAnalyticsRows` builds the filter, streams the rows
 * part by part through `readGroups`, and hands each to `analyticsRowOf` with the item's fields
 * from a cache that lives for one answer. `toAnalyticsRow` does the same for a single row without
 * a cache.
 */
import type { Value } from '@platform/sqlite';
import { toUsd } from '@app/lib/currency';
import { gradeOfWatchColumns, purchaseOfColumns, type WatchGrade } from '../fields';
import { isConditionAdjusted } from '../valuation';
import { manyRows } from './columns';
import { BY_VALUE, FROM_COPIES, GROUP, unitUsdOfGroupRow, type GroupRow } from './groups';
import { analyticsItemFields, ITEM, type ItemRow } from './itemFields';
import { runJoin } from './run';
import type { AnalyticsItemFields, AnalyticsRow, ValueBasis } from './types';

/** A group of copies with all that the analyses want to know. */
export interface RawAnalyticsRow extends GroupRow, ItemRow {
  collection_id: number;
  item_id: number;
  variant: string;
  purchase_price: number | null;
  purchase_price_currency: string | null;
  nm_graded: string | null;
}

/**
 * `nm_graded` is filled only for ungraded copies whose condition is NM or not given; for others it
 * is null.
 */
const readGroups = manyRows<RawAnalyticsRow>({
  ...ITEM,
  ...GROUP,
  collection_id: 'ci.collection_id',
  item_id: 'ci.item_id',
  variant: 'ci.variant',
  purchase_price: 'ci.purchase_price',
  purchase_price_currency: 'ci.purchase_price_currency',
  nm_graded: `CASE WHEN ci.grading_company IS NULL AND (ci.condition IS NULL OR ci.condition = 'NM')
    THEN vv.pc_graded END`,
});

/** The copies of a list, or of all lists, valued; null while there is no catalogue. */
export function fetchAnalyticsRows(
  listId: string | null,
  { setId = null }: { setId?: number | null } = {},
): Promise<AnalyticsRow[] | null> {
  // Each condition is kept with its value, so that the placeholders and the parameters stay in the
  // same order.
  const conditions: [condition: string, value: Value][] = [];
  if (listId !== null) conditions.push(['ci.collection_id = ?', Number(listId)]);
  if (setId !== null) conditions.push(['i.set_id = ?', setId]);
  const where = conditions.length ? `WHERE ${conditions.map(([condition]) => condition).join(' AND ')}` : '';
  return runJoin<AnalyticsRow[] | null>(
    () => null,
    async (reader) => {
      // Price, currency and list are added to the terms of `BY_VALUE` because the cost is reckoned
      // as quantity times one price per row, and a row names one list.
      const parts = readGroups(
        reader,
        `${FROM_COPIES} ${where} ${BY_VALUE}, ci.purchase_price, ci.purchase_price_currency, ci.collection_id`,
        conditions.map(([, value]) => value),
      );
      const fieldsOf = itemFieldsCache();
      const found: AnalyticsRow[] = [];
      for await (const rows of parts)
        for (const row of rows) if (row.qty > 0) found.push(analyticsRowOf(row, fieldsOf(row)));
      return found;
    },
  );
}

export const toAnalyticsRow = (row: RawAnalyticsRow): AnalyticsRow =>
  analyticsRowOf(row, analyticsItemFields(row));

/** Works the fields of an item out once for all its rows in an answer. */
export function itemFieldsCache(): (row: RawAnalyticsRow) => AnalyticsItemFields {
  const known = new Map<number, AnalyticsItemFields>();
  return (row) => {
    // The first row of an item supplies the fields for all its later rows, so they must depend on
    // the item alone and not on the copy.
    const fields = known.get(row.item_id) ?? analyticsItemFields(row);
    known.set(row.item_id, fields);
    return fields;
  };
}

export function analyticsRowOf(row: RawAnalyticsRow, fields: AnalyticsItemFields): AnalyticsRow {
  const unitUsd = unitUsdOfGroupRow(row);
  const grade = gradeOfWatchColumns(row);
  // For 3 copies at a unit value of 4 that were bought at 2.5 each, in dollars, the value is 12
  // and the cost 7.5. Without a unit value the basis is 'none' and the value 0; without a purchase
  // price the cost is null, not 0.
  const basis = unitUsd === null ? 'none' : basisOf(row, grade, fields);
  const { purchasePrice, purchasePriceCurrency } = purchaseOfColumns(row);
  const paid = purchasePrice === null ? null : toUsd(purchasePrice, purchasePriceCurrency);
  // The columns are named one by one because rows from `manyRows` have them as getters on the
  // prototype, which a spread of `row` would not copy.
  return {
    listId: String(row.collection_id),
    itemId: row.item_id,
    variant: row.variant,
    condition: row.condition,
    grader: grade?.company ?? null,
    grade,
    gradedTiersJson: row.nm_graded,
    qty: row.qty,
    ...fields,
    unitUsd,
    valueUsd: row.qty * (unitUsd ?? 0),
    costUsd: paid === null ? null : row.qty * paid,
    nmUnitUsd: basis === 'condition' ? unitUsdOfGroupRow(row, { asNm: true }) : null,
    basis,
  };
}

/**
 * The first match decides: a graded copy with a custom value is 'fixed', not 'graded'.
 */
function basisOf(row: RawAnalyticsRow, grade: WatchGrade | null, fields: AnalyticsItemFields): ValueBasis {
  if (row.custom_value !== null) return 'fixed';
  if (row.value_modifier_percent !== null) return 'modifier';
  if (grade) return 'graded';
  // Custom value and modifier are known to be null by now, so only the condition can still move
  // the price off the market's.
  const copy = { condition: row.condition, customValue: null, modifierPercent: null, grade };
  return fields.inCatalog && isConditionAdjusted(copy, fields) ? 'condition' : 'market';
}
