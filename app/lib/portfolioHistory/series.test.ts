/*
 * Checks the path from stored points to what the chart shows: `seriesOf` sums them by day,
 * `withLivePoint` carries the line on to the present, and the timeframe helpers decide which
 * windows are open. The change figures at the end are worked out from such lines. Dates are built
 * and read in the device's own zone, as the code does, so the results don't hang on where the
 * tests run.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Vitest lifts these mocks above the imports, so the modules below already load with them.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: { code: 'USD' } } }) },
}));

import { meaningfulChangePct } from '@formats/valueChange';
import type { DisplayCurrency } from '@app/lib/currency';
import type { CategoryId } from '@app/lib/catalog/regions';
import { changeFigure, changeText, maskedFigure } from './changeFigures';
import { dayToMs, seriesOf, serverListId, withLivePoint } from './series';
import { fitPortfolioTimeframe, historyStartsAtMigration, portfolioDisabledTimeframes } from './timeframes';

const point = (day: string, cardsUsd: number, sealedUsd = 0, categoryId: CategoryId = 3) => ({
  day,
  categoryId,
  cardsUsd,
  sealedUsd,
  cards: 1,
  sealed: 0,
  unpriced: 0,
});
const days = (series: { timestamp: number; value: number }[]) =>
  series.map(({ timestamp, value }) => [new Date(timestamp).getDate(), value]);
const ALL = { categoryId: null, product: 'all' } as const;

test('a day is the sum of what was asked for, and a rise from nothing starts the day before', () => {
  // Out of order on purpose. The 1st adds up to 5 sealed and 10 in cards, 15 in all. For the cards
  // of category 3 it is worth 0, so a zero on the 4th holds the line level before the 12 of the
  // 5th.
  const points = [point('2024-03-05', 12), point('2024-03-01', 0, 5), point('2024-03-01', 10, 0, 85)];
  expect(days(seriesOf(points, ALL))).toEqual([
    [1, 15],
    [5, 12],
  ]);
  expect(days(seriesOf(points, { ...ALL, product: 'cards', categoryId: 3 }))).toEqual([
    [1, 0],
    [4, 0],
    [5, 12],
  ]);
  // No point matches, so there is no first day and no line, rather than a row of zeros.
  expect(seriesOf(points, { ...ALL, categoryId: 1001 })).toEqual([]);
});

test('the line goes on to this moment, also where its last day is stamped later', () => {
  // One in the morning of the 9th: the rise from 0 to 5 is held back until midnight of the 8th.
  const now = dayToMs('2024-03-09') + 3_600_000;
  const from = (value: number, day = '2024-03-01') => [{ timestamp: dayToMs(day), value }];
  expect(days(withLivePoint(from(0), 5, now))).toEqual([
    [1, 0],
    [8, 0],
    [9, 5],
  ]);
  // The last day is stamped after `now`, so the live point goes one millisecond behind it to keep
  // the times ascending.
  expect(withLivePoint(from(3, '2024-03-10'), 5, now)[1]!.timestamp).toBe(dayToMs('2024-03-10') + 1);
  expect([withLivePoint([], 5, now), withLivePoint(from(3), NaN, now)]).toEqual([[], from(3)]);
});

test.each([
  [[10, 10.04], 0.4],
  [[0, 10], null],
  [[0.5, 100], null],
  [[1, 20], null],
  [[100, 60], -40],
])('from %j the change is %s', (values, pct) =>
  expect(meaningfulChangePct(values.map((value, timestamp) => ({ timestamp, value })))).toBe(pct),
);

// An id must read the same after a trip through a number: "12.0" comes back as "12" and "007" as
// "7". The last row lies beyond the integers that a number holds exactly.
test.each([
  ['12', 12],
  [12, 12],
  ['-3', null],
  ['12.0', null],
  ['007', null],
  ['', null],
  [2 ** 53 + 1, null],
])('the backend knows list %j as %s', (id, known) => expect(serverListId(id)).toBe(known));

test('windows beyond the first that holds the whole history are closed', () => {
  const now = new Date(2024, 5, 30, 12).getTime();
  const start = (ago: number) => new Date(2024, 5, 30 - ago).getTime();
  expect(portfolioDisabledTimeframes(start(20), now)).toEqual(['3m', '6m', '1yr', 'max']);
  // A year of 365 days less 8 days of slack gives 357, the latest start that still fills the
  // window. With that one filled, nothing is closed.
  expect(portfolioDisabledTimeframes(start(357), now)).toEqual([]);
  // Infinity is later than any window's start, so just the first stays open. Null means that the
  // start isn't known yet, and closes nothing.
  expect(portfolioDisabledTimeframes(Infinity, now)).toEqual(['30d', '3m', '6m', '1yr', 'max']);
  expect(portfolioDisabledTimeframes(null, now)).toEqual([]);
  // Falls back to the longest open window that is no longer than the chosen one.
  expect(fitPortfolioTimeframe('1yr', ['3m', '6m', '1yr', 'max'])).toBe('30d');
  // Three days after the 30th of June is midnight of the 3rd of July. The 28th of June lies before
  // it; the 3rd of July is that very moment and no longer counts.
  expect([start(2), start(-3)].map((time) => historyStartsAtMigration(time, '2024-06-30T09:00'))).toEqual([
    true,
    false,
  ]);
  expect(historyStartsAtMigration(now, 'soon')).toBe(false);
});

test('a figure says what it knows, and a hidden one no amount', () => {
  const dollars = { code: 'USD', symbol: '$', rate: 1 } as DisplayCurrency;
  const line = (...values: number[]) => values.map((value, timestamp) => ({ timestamp, value }));
  const fall = changeFigure(line(100, 88), dollars)!;
  expect(changeText(fall)).toBe('-$12 (-12.0%)');
  expect(changeText(maskedFigure(fall))).toBe('-12.0%');
  // A rise from nothing has no percentage, so once the amount is hidden there is nothing left to
  // tell.
  expect(changeText(maskedFigure(changeFigure(line(0, 5), dollars)!))).toBe('—');
  expect(changeFigure(line(5), dollars)).toEqual({ sign: 0, money: '$0', pct: 0 });
  // The sign follows the rounded amount: a gain of 0.004 shows as $0 and so counts as no change.
  expect(changeFigure(line(5, 5.004), dollars)).toMatchObject({ sign: 0, money: '$0' });
  // Without a currency the amount is unknown, but the percentage doesn't need one.
  expect(changeFigure(line(5, 6), null)).toEqual({ sign: 1, money: null, pct: 20 });
});
