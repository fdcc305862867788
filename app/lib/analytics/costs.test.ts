/*
 * Checks the cost analyses and the sales analyses on small hand-made rows. Each test builds rows
 * that differ only in the fields that matter to it, then compares whole results, so order and null
 * are checked as well as sums. The return buckets are fed from one function into the next, as are
 * the ranked buys, so those expectations hold for the chain and not only for single steps.
 */
import { expect, test } from 'vitest';
import { analyticsRow as row } from '@app/testing/analyticsRow';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { bestAndWorstBuys, costSummary, foldReturnBuckets, rankBuys, returnBy } from './costs';
import { bestAndWorstSales, salesByMonth, salesByVenue, scopeSales } from './soldSales';

test('profit compares only copies that have both a cost and a value', () => {
  const rows = [row({ costUsd: 10, unitUsd: 15 }), row({ costUsd: 5 }), row({ qty: 2, unitUsd: 1 })];
  expect(costSummary(rows)).toEqual({
    investedUsd: 15,
    costedQty: 2,
    totalQty: 4,
    profitUsd: 5,
    profitPct: 50,
  });
  // Without any cost there is nothing to add up, so the sums are null and not 0. A cost of 0 is a
  // known cost: it gives a profit of 3 but no percentage, as nothing can be divided by it.
  expect(costSummary([row({ unitUsd: 3 })])).toMatchObject({ investedUsd: null, profitUsd: null });
  expect(costSummary([row({ costUsd: 0, unitUsd: 3 })])).toMatchObject({ profitUsd: 3, profitPct: null });
});

test('buys rank by their return, and half a cent decides between gain and loss', () => {
  const buy = (itemId: number, costUsd: number, profit: number, listId = '1') =>
    row({ itemId, listId, costUsd, unitUsd: costUsd + profit });
  // Items 3 and 2 both return 100%, so the larger profit of 8 goes first; the two buys of item 2
  // then differ only by list. Items 1 and 5 both lose 50%, and the smaller loss ranks higher. Item
  // 6 cost nothing and drops out.
  const ranked = rankBuys([
    buy(1, 8, -4),
    buy(2, 4, 4, '2'),
    buy(2, 4, 4, '1'),
    buy(3, 8, 8),
    buy(4, 1, 0.004),
    buy(5, 16, -8),
    buy(6, 0, 3),
  ]);
  expect(ranked.map(({ key, listId }) => `${key} ${listId}`)).toEqual([
    '3#0 1',
    '2#1 1',
    '2#2 2',
    '4#3 1',
    '1#4 1',
    '5#5 1',
  ]);
  const { best, worst } = bestAndWorstBuys(ranked, 2);
  expect([best, worst].map((buys) => buys.map(({ itemId }) => itemId))).toEqual([[3, 2], [5, 1]]); // prettier-ignore
});

test('buckets that read alike become one, with the return of what was paid for all of them', () => {
  const rows = [
    row({ setId: 9, costUsd: 10, unitUsd: 20 }),
    row({ setId: 10, costUsd: 10, unitUsd: 10 }),
    row({ setId: 11, costUsd: 30, unitUsd: 15 }),
  ];
  const buckets = returnBy(rows, ({ setId }) => String(setId));
  // The buckets of 10 each tie on investment and are ordered as text, which puts '10' before '9'.
  expect(buckets.map(({ key, returnPct }) => [key, returnPct])).toEqual([['11', -50], ['10', 0], ['9', 100]]); // prettier-ignore
  const folded = foldReturnBuckets(buckets, (key) => (key === '9' ? '11' : key));
  // Invested 10 + 30 = 40 and worth 20 + 15 = 35 makes -5, or -12.5%. Averaging the two
  // percentages would give 25 instead.
  expect(folded[0]).toMatchObject({ key: '11', investedUsd: 40, profitUsd: -5, returnPct: -12.5, qty: 2 });
});

const sale = (clientId: string, soldDate: string, money: Partial<SaleRow>, venue: string | null = null) =>
  ({
    ...{ productType: 1, categoryId: 3, revenueUsd: null, profitUsd: null },
    ...money,
    sale: { clientId, soldDate, venue },
  }) as SaleRow;

test('sales by month, by venue and by profit', () => {
  const now = new Date(2024, 2, 15).getTime();
  const rows = [
    sale('a', '2024-03-31', { revenueUsd: 5, profitUsd: 1 }, 'ebay'),
    sale('b', '2024-03-01', {}, 'a new marketplace'),
    sale('c', '2024-01-31', { revenueUsd: 7, profitUsd: 1, categoryId: 85 }, ''),
    sale('d', '2023-12-31', { revenueUsd: 7, profitUsd: -3, productType: 2 }, 'cardmarket'),
    sale('e', '2024-04-01', { profitUsd: 0.004 }, 'ebay'),
  ];
  // Object.values makes this depend on the order of the properties too. Sale d lies before the
  // three months and e after the current one; b counts as a sale in March though its revenue is
  // null.
  expect(salesByMonth(rows, now, 3).map((month) => Object.values(month))).toEqual([
    ['2024-01', 1, 7, 1],
    ['2024-02', 0, null, null],
    ['2024-03', 2, 5, 1],
  ]);
  expect(salesByVenue(rows).map(({ venue }) => venue)).toEqual(['ebay', 'cardmarket', null, 'other']);
  const { best, worst } = bestAndWorstSales(rows);
  // The profit of 0.004 is neither a gain nor a loss, so e is in neither list, and b has no profit
  // to rank.
  expect([best, worst].map((sales) => sales.map(({ sale }) => sale.clientId))).toEqual([['a', 'c'], ['d']]);
  const ids = (...scope: [3 | 85 | null, 'all' | 'cards' | 'sealed']) =>
    scopeSales(rows, ...scope).map(({ sale }) => sale.clientId);
  expect([ids(85, 'all'), ids(null, 'sealed'), ids(3, 'cards')]).toEqual([['c'], ['d'], ['a', 'b', 'e']]);
});
