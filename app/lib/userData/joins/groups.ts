/** Owned copies grouped by everything that bears on their value, with the prices that value them. */
import { parseGradedTiers } from '@app/lib/catalog/grading';
import { pickPrice } from '@app/lib/catalog/categories';
import { asCategory, conditionPricesOf, type ProductType } from '@app/lib/catalog/queries';
import { getRarityData } from '@app/lib/catalog/rarity';
import { toUsd } from '@app/lib/currency';
import { gradeOfColumns } from '../fields';
import { rowUnitValueUsd } from '../valuation';
import type { Columns } from './columns';

/**
 * The catalogue's side of a joined row. Since the item is joined with LEFT JOIN, a copy whose item
 * isn't listed still has a row, with null in the columns read from `i`.
 */
export interface ListedItem {
  /** The item's id; null when the catalogue doesn't list it. */
  present: number | null;
  category_id: number | null;
  rarity: string | null;
  product_type: number | null;
  /**
   * 1 or 0 as SQLite writes a comparison. Null, malformed JSON and an empty array all give 0, so
   * readers compare with 1.
   */
  has_printings: number;
  h_tcgp: number | null;
  h_pc: number | null;
}

/**
 * Prices of the one printing that the copy names; all null when the catalogue has no row for that
 * item and variant.
 */
export interface PrintingPrices {
  v_tcgp: number | null;
  v_pc: number | null;
  pc_graded: string | null;
  tcgp_lp: number | null;
  tcgp_mp: number | null;
  tcgp_hp: number | null;
  tcgp_dmg: number | null;
}

export interface GroupRow extends ListedItem, PrintingPrices {
  qty: number;
  condition: string | null;
  custom_value: number | null;
  custom_value_currency: string | null;
  value_modifier_percent: number | null;
  grading_company: string | null;
  grade_name: string | null;
  grade_number: number | null;
}

/**
 * These expressions count on the aliases `i` and `vs`, so a query that selects them must join its
 * tables under those names.
 */
export const LISTED_ITEM: Columns<ListedItem> = {
  present: 'i.id',
  category_id: 'i.category_id',
  rarity: 'i.rarity',
  product_type: 'i.product_type',
  has_printings: 'CASE WHEN json_valid(i.variants) THEN json_array_length(i.variants) > 0 ELSE 0 END',
  h_tcgp: 'vs.tcgp_market',
  h_pc: 'vs.pc_market',
};

export const PRINTING_PRICES: Columns<PrintingPrices> = {
  v_tcgp: 'vv.tcgp_market',
  v_pc: 'vv.pc_market',
  pc_graded: 'vv.pc_graded',
  tcgp_lp: 'vv.tcgp_lp',
  tcgp_mp: 'vv.tcgp_mp',
  tcgp_hp: 'vv.tcgp_hp',
  tcgp_dmg: 'vv.tcgp_dmg',
};

/**
 * `pc_graded` has to follow the spread of PRINTING_PRICES, which it replaces: ungraded groups get
 * null and don't carry the JSON of tiers along.
 */
export const GROUP: Columns<GroupRow> = {
  ...LISTED_ITEM,
  ...PRINTING_PRICES,
  pc_graded: 'CASE WHEN ci.grading_company IS NOT NULL THEN vv.pc_graded END',
  qty: 'SUM(ci.quantity)',
  condition: 'ci.condition',
  custom_value: 'ci.custom_value',
  custom_value_currency: 'ci.custom_value_currency',
  value_modifier_percent: 'ci.value_modifier_percent',
  grading_company: 'ci.grading_company',
  grade_name: 'ci.grade_name',
  grade_number: 'ci.grade_number',
};

/**
 * `i.active = 1` stands in the join and not in a WHERE, so that copies of a delisted item stay,
 * with a null `i.id`. Their price rows are joined by `ci.item_id` and may still be found, which is
 * why unitUsdOfGroupRow looks at `present` first.
 */
export const FROM_COPIES = `FROM main.collection_items ci
  LEFT JOIN cat.items i ON i.id = ci.item_id AND i.active = 1
  LEFT JOIN cat.values_summary vs ON vs.item_id = ci.item_id
  LEFT JOIN cat.values_variants vv ON vv.item_id = ci.item_id AND vv.variant_code = ci.variant`;

/**
 * Holds each copy column that GROUP selects bare; one left out would take its value from an
 * arbitrary copy of the group. The text ends in the list of columns so that a caller can append
 * more, as listValues.ts does with the list.
 */
export const BY_VALUE = `GROUP BY ci.item_id, ci.variant, ci.condition, ci.custom_value,
  ci.custom_value_currency, ci.value_modifier_percent, ci.grading_company, ci.grade_name, ci.grade_number`;

const AS_NEAR_MINT = {
  condition: null,
  customValue: null,
  customValueCurrency: null,
  modifierPercent: null,
  grade: null,
};

/** The value of one copy of the group; null when unpriced. */
export function unitUsdOfGroupRow(row: GroupRow, { asNm = false } = {}): number | null {
  // As near-mint, the user's own value is dropped too: a delisted copy with a custom value of 5
  // USD is worth 5, but null with `asNm`.
  const copy = asNm
    ? AS_NEAR_MINT
    : {
        condition: row.condition,
        customValue: row.custom_value,
        customValueCurrency: row.custom_value_currency,
        modifierPercent: row.value_modifier_percent,
        grade: gradeOfColumns(row),
      };
  // Prices of an item that is no longer listed are out of date; what the user says of a copy still holds.
  if (row.present === null)
    return copy.customValue === null ? null : toUsd(copy.customValue, copy.customValueCurrency);

  // From here on the item is listed, so its category can decide which source's prices count.
  const categoryId = asCategory(row.category_id);
  return rowUnitValueUsd(
    copy,
    {
      categoryId,
      productType: productTypeOf(row.product_type),
      hasPrintings: row.has_printings === 1,
      headline: pickPrice(categoryId, row.h_tcgp, row.h_pc),
      variantPrice: pickPrice(categoryId, row.v_tcgp, row.v_pc),
      variantConditions: conditionPricesOf(row),
      variantGraded: copy.grade ? parseGradedTiers(row.pc_graded) : null,
    },
    toUsd,
  );
}

/** Null for a sealed product, and for what the catalogue doesn't list. */
export const rarityBucketOf = (row: ListedItem): string | null =>
  row.present === null || row.product_type === 2 ? null : getRarityData(row.rarity).id;

/**
 * Whatever isn't 2, null included, counts as 1.
 */
export const productTypeOf = (stored: number | null): ProductType => (stored === 2 ? 2 : 1);
