import { deriveSupertype, pickPrice, priceColumn } from '@app/lib/catalog/categories';
import { asCategory, strings } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { speciesNumbers } from '@app/lib/pokedex/dexIds';
import { finite } from '../valuation';
import { productTypeOf, rarityBucketOf, type GroupRow } from './groups';
import { PCT_WINDOWS, type AnalyticsItemFields, type WindowPcts } from './types';

type Source = 'tcgp' | 'pc';
type WindowColumn = `${Source}_${(typeof PCT_WINDOWS)[number]}`;

export type WindowRow = Record<WindowColumn, number | null>;

export const WINDOW_COLS = (['tcgp', 'pc'] as const)
  .flatMap((source) => PCT_WINDOWS.map((window) => `vs.${source}_${window}`))
  .join(', ');

/** Without an own printing's prices: what is said of the item alone. */
export type ItemRow = Omit<WindowRow, never> &
  Pick<
    GroupRow,
    'present' | 'category_id' | 'rarity' | 'product_type' | 'has_printings' | 'h_tcgp' | 'h_pc'
  > & {
    set_id: number | null;
    types: string | null;
    subtypes: string | null;
    supertype: string | null;
    dex_number: string | null;
    artist: string | null;
  };

export function analyticsItemFields(row: ItemRow): AnalyticsItemFields {
  const inCatalog = row.present !== null;
  const categoryId = inCatalog ? asCategory(row.category_id) : null;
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

export function windowPctsOf(categoryId: CategoryId | null, row: WindowRow): WindowPcts {
  const source: Source = priceColumn(categoryId) === 'pc_market' ? 'pc' : 'tcgp';
  const pctOf = (window: keyof WindowPcts) => {
    const change = row[`${source}_${window}`];
    // That source writes 0 where it knows nothing.
    const known = categoryId !== null && finite(change) && !(source === 'pc' && change === 0);
    return known ? change : null;
  };
  return Object.fromEntries(PCT_WINDOWS.map((window) => [window, pctOf(window)])) as WindowPcts;
}
