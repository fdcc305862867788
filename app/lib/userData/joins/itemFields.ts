/*
 * Turns a joined catalogue row into the item fields that analyses work with. ITEM and WINDOWS say
 * which SQL expressions to select, and analyticsItemFields reads the resulting row, taking the
 * rarity bucket and product type from groups.ts. The category decides whether headline and changes
 * come from the `tcgp` or the `pc` columns, so it is worked out first and handed on to
 * windowPctsOf. The queries for sets use WINDOWS and windowPctsOf by themselves.
 */
import { INDEX_WINDOWS, type IndexWindow } from '@formats/marketFiles';
import { deriveSupertype, pickPrice, priceColumn } from '@app/lib/catalog/categories';
import { asCategory, strings } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { speciesNumbers } from '@app/lib/pokedex/dexIds';
import { finite } from '../valuation';
import type { Columns } from './columns';
import { LISTED_ITEM, productTypeOf, rarityBucketOf, type ListedItem } from './groups';
import type { AnalyticsItemFields, WindowPcts } from './types';

type Source = 'tcgp' | 'pc';

/**
 * Keys such as `tcgp_7d` and `pc_30d`: one for each pair of source and window.
 */
export type WindowRow = Record<`${Source}_${IndexWindow}`, number | null>;

export interface ItemRow extends ListedItem, WindowRow {
  set_id: number | null;
  types: string | null;
  subtypes: string | null;
  supertype: string | null;
  dex_number: string | null;
  artist: string | null;
}

/**
 * Built from INDEX_WINDOWS, so a new window is selected without a change here, provided that
 * `values_summary` has its columns. The cast is needed because Object.fromEntries forgets the
 * keys.
 */
export const WINDOWS = Object.fromEntries(
  (['tcgp', 'pc'] as const).flatMap((source) =>
    INDEX_WINDOWS.map((window) => [`${source}_${window}`, `vs.${source}_${window}`]),
  ),
) as Columns<WindowRow>;

export const ITEM: Columns<ItemRow> = {
  ...LISTED_ITEM,
  ...WINDOWS,
  set_id: 'i.set_id',
  types: 'i.types',
  subtypes: 'i.subtypes',
  supertype: 'i.supertype',
  dex_number: 'i.dex_number',
  artist: 'i.artist',
};

export function analyticsItemFields(row: ItemRow): AnalyticsItemFields {
  const inCatalog = row.present !== null;
  const categoryId = inCatalog ? asCategory(row.category_id) : null;
  // The names on the left must keep the order of the columns on the right.
  const [dexIds, types, subtypes] = [row.dex_number, row.types, row.subtypes].map(strings);
  return {
    inCatalog,
    categoryId,
    productType: productTypeOf(row.product_type),
    hasPrintings: row.has_printings === 1,
    setId: inCatalog ? row.set_id : null,
    rarityBucket: rarityBucketOf(row),
    types: types!,
    supertype: inCatalog ? deriveSupertype(dexIds!, types!, subtypes!, row.supertype) : 'Not Set',
    species: speciesNumbers(dexIds!),
    artist: inCatalog ? row.artist : null,
    headlineUsd: categoryId === null ? null : pickPrice(categoryId, row.h_tcgp, row.h_pc),
    pct: windowPctsOf(categoryId, row),
  };
}

/**
 * The change in each window, from the source that prices the category. In the tests a `pc` item
 * with 0 for 7d and 5 for 30d gives null and 5, while a `tcgp` item keeps its 0.
 */
export function windowPctsOf(categoryId: CategoryId | null, row: WindowRow): WindowPcts {
  // Without a category the source chosen here has no effect, as pctOf then answers null for each
  // window.
  const source: Source = priceColumn(categoryId) === 'pc_market' ? 'pc' : 'tcgp';
  const pctOf = (window: keyof WindowPcts) => {
    const change = row[`${source}_${window}`];
    // PriceCharting writes a change that it doesn't know as 0.
    const known = categoryId !== null && finite(change) && !(source === 'pc' && change === 0);
    return known ? change : null;
  };
  return Object.fromEntries(INDEX_WINDOWS.map((window) => [window, pctOf(window)])) as WindowPcts;
}
