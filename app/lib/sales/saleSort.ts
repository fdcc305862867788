/** In which order the user looks at their sales. */
import { keyValueStore } from '@platform/keyValue';
import type { SaleRow } from './saleRow';

export const SALE_SORTS = ['date', 'price', 'profit', 'name'] as const;
export type SaleSort = (typeof SALE_SORTS)[number];

export const SALE_SORT_KEY = 'sales.sort';

export function readSaleSort(): SaleSort {
  const stored = keyValueStore().getText(SALE_SORT_KEY) as SaleSort;
  return SALE_SORTS.includes(stored) ? stored : 'date';
}

export const writeSaleSort = (sort: SaleSort): void => keyValueStore().set(SALE_SORT_KEY, sort);

/** The rows come newest first, and equal ones stay so. What a row doesn't know puts it last. */
export function sortSales(rows: readonly SaleRow[], sort: SaleSort, language: string): SaleRow[] {
  const collator = new Intl.Collator(language, { sensitivity: 'base' });
  const highest = (a: number | null, b: number | null) => (b ?? -Infinity) - (a ?? -Infinity) || 0;
  const comparisons: Record<SaleSort, (a: SaleRow, b: SaleRow) => number> = {
    date: (a, b) => (a.sale.soldDate < b.sale.soldDate ? 1 : Number(a.sale.soldDate > b.sale.soldDate) * -1),
    price: (a, b) => highest(a.revenueUsd, b.revenueUsd),
    profit: (a, b) => highest(a.profitUsd, b.profitUsd),
    name: (a, b) =>
      a.name === null || b.name === null
        ? Number(a.name === null) - Number(b.name === null)
        : collator.compare(a.name, b.name),
  };
  return rows.toSorted(comparisons[sort]);
}
