/** What an entry form or a bulk edit needs to know of items: their printings, languages and prices. */
import type { CardLanguage } from '../languages';
import { conditionApplies, toItemId } from '../regions';
import { sortVariantCodes, type VariantCode } from '../variantTypes';
import { pickPrice } from '../categories';
import { asCategory, idsParam, languagesOf } from './columns';
import { readAll } from './reading';
import { ensureVariantTypes, variantsOf } from './variants';

/** By the ids' texts. Ids that the catalogue doesn't know are left out. */
export interface ItemPrintings {
  variantsById: Map<string, readonly VariantCode[]>;
  /** As stored, also when it is none of ours. */
  categoryById: Map<string, number>;
  /**
   * The item's own list, or else its set's.
   */
  languagesById: Map<string, readonly CardLanguage[] | null>;
  /** Items whose copies have a condition and may be graded. */
  conditionIds: Set<string>;
}

interface PrintingsRow {
  id: number;
  category_id: number;
  product_type: number | null;
  variants: string | null;
  languages: string | null;
}

/**
 * One statement reads all the items, and one pass over its rows fills the four collections.
 * Without a valid id they come back empty and the database isn't asked.
 */
export async function getItemPrintingsByIds(values: Iterable<unknown>): Promise<ItemPrintings> {
  const found: ItemPrintings = {
    variantsById: new Map(),
    categoryById: new Map(),
    languagesById: new Map(),
    conditionIds: new Set(),
  };
  const { ids, json } = idsParam(values);
  if (!ids.length) return found;
  await ensureVariantTypes();
  const rows = await readAll<PrintingsRow>(
    `SELECT i.id, i.category_id, i.product_type, i.variants, coalesce(i.languages, s.languages) AS languages
      FROM items i LEFT JOIN sets s ON s.id = i.set_id WHERE i.id IN (SELECT value FROM json_each(?))`,
    [json],
  );
  for (const row of rows) {
    // The id as text, so that item 6 is found under '6' whether it was asked for as 6 or as '6'.
    const id = String(row.id);
    const variants = variantsOf(row.variants);
    found.variantsById.set(id, variants);
    found.categoryById.set(id, row.category_id);
    found.languagesById.set(id, languagesOf(row.languages));
    // A missing product type counts as a single card, as it does in mapKey.
    if (conditionApplies({ productType: row.product_type ?? 1, variants })) found.conditionIds.add(id);
  }
  return found;
}

export const getItemVariantsByIds = async (
  ids: Iterable<unknown>,
): Promise<Map<string, readonly VariantCode[]>> => (await getItemPrintingsByIds(ids)).variantsById;

export interface VariantPrice {
  variant: VariantCode;
  /** In US dollars. */
  market: number | null;
}

interface PriceRow {
  variant_code: VariantCode;
  category_id: number;
  tcgp_market: number | null;
  pc_market: number | null;
}

/** In printing order. */
export async function getItemPrices(id: unknown): Promise<VariantPrice[]> {
  const itemId = toItemId(id);
  // What is no valid id simply has no prices; it raises no error.
  if (itemId === null) return [];
  await ensureVariantTypes();
  // The printings come from the price rows, not from the item's own list: one that is listed but
  // has no row in values_variants is left out.
  const rows = await readAll<PriceRow>(
    `SELECT v.variant_code, i.category_id, v.tcgp_market, v.pc_market
      FROM values_variants v JOIN items i ON i.id = v.item_id WHERE v.item_id = ?`,
    [itemId],
  );
  // Keyed by code, because sortVariantCodes works on bare codes; the prices are looked up again
  // after sorting.
  const prices = new Map(
    rows.map((row) => [
      row.variant_code,
      pickPrice(asCategory(row.category_id), row.tcgp_market, row.pc_market),
    ]),
  );
  // The codes come from this same map, so each lookup finds its entry. The exclamation mark only
  // settles the type, and a null price stays null.
  return sortVariantCodes([...prices.keys()]).map((variant) => ({ variant, market: prices.get(variant)! }));
}
