/*
 * Follows a collection through forty days of a moved clock and compares the history with sums
 * worked out by hand. The backend gets its worths from the same prices that the test reads, so
 * both sides know the same price for a moment. A second test stays on the real clock and covers
 * today's point and the refusals.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, inject, test, vi } from 'vitest';
import { roundMarket } from '@formats/copyValue';
import type { PortfolioHistoryAnswer } from '@formats/portfolioHistory';
import { publishedCards } from '../../catalog/cards/catalogue.ts';
import { Corrections } from '../../catalog/corrections.ts';
import { momentOf } from '../../catalog/moments.ts';
import { Pace } from '../../catalog/pace.ts';
import { mainPrinting, Prices } from '../../catalog/prices.ts';
import { worthByDay } from '../../catalog/worth.ts';
import { addList, openTestBackend, type TestBackend } from '../testing.ts';

const DAY = 86_400_000;
let folder: string;
let prices: Prices;
let backend: TestBackend;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-history-'));
  prices = new Prices(await Corrections.open(folder));
  backend = await openTestBackend({
    // The moment is read at each call, so that a clock moved later counts.
    worthByDay: (holdings, days) =>
      worthByDay(holdings, days, prices, momentOf(Date.now()), new Pace(new AbortController().signal)),
  });
});
afterAll(async () => {
  // Repeated here because a failed expectation skips the reset at the end of the test.
  vi.useRealTimers();
  await backend.close();
  await rm(folder, { recursive: true });
});

// The test moves the clock by days, which only the embedded database follows.
test.skipIf(inject('postgres'))('tells the worth of all that the caller had on each day', async () => {
  // Noon keeps every step of whole days well away from midnight, where a date could tip over.
  const start = Date.parse('2026-03-02T12:00:00Z');
  const passDays = (days: number) => vi.setSystemTime(start + days * DAY);
  // Only the date is faked. Timers go on running, since the backend and its database may wait for
  // them.
  vi.useFakeTimers({ toFake: ['Date'], now: start });
  const card = publishedCards(3, momentOf(start)).find(
    (card) => !card.sealed && card.printings.length > 0 && (card.worth ?? 0) > 5,
  )!;
  const printing = mainPrinting(card);
  const price = (time: number) =>
    roundMarket(prices.price(card, { source: 'tcgp', printing }, momentOf(time))!);

  const [ann, ben] = [await backend.signedIn('ann'), await backend.signedIn('ben')];
  const history = async (who: typeof ann, timeframe: string, listId?: string) => {
    const { data } = await who.client.functions.invoke<PortfolioHistoryAnswer>('get-portfolio-history', {
      body: { timeframe, listId },
    });
    return data!;
  };
  const newList = async (name: string): Promise<string> =>
    String((await ann.client.from('collections').insert({ name }).select('id').single()).data!.id);
  const [binder, box] = [await newList('Binder'), await newList('Box')];
  const upsert = async (list: string, row: object) => {
    // The given row comes last and so replaces the defaults. Without a `client_id` of its own,
    // each call adds a new copy.
    const p_rows = [{ item_id: card.id, variant: printing, client_id: crypto.randomUUID(), ...row }];
    expect(
      (await ann.client.rpc('upsert_collection_items', { p_collection_id: list, p_rows })).data,
    ).toHaveLength(1);
  };
  // Every change to the binder names this same copy, so quantities replace one another instead of
  // adding up.
  const client_id = crypto.randomUUID();
  await upsert(binder, { client_id, quantity: 2 });
  await upsert(box, { quantity: 1, custom_value: 7, custom_value_currency: 'USD' });
  // A printing without a price still counts as a card, but adds nothing to the worth and shows up
  // as unpriced.
  await upsert(box, { quantity: 1, variant: 'no such printing' });
  passDays(2);
  // Of two changes on one day the last one stands: the day ends with 5, neither 4 nor 9.
  await upsert(binder, { client_id, quantity: 4 });
  await upsert(binder, { client_id, quantity: 5 });
  passDays(4);
  await upsert(binder, { client_id, quantity: 0 });
  passDays(40);

  const { userId, points, truncated } = await history(ann, 'max');
  // Day 0 and day 40 both count, which makes 41 points.
  expect({ userId, truncated, days: points.length }).toEqual({ userId: ann.id, truncated: false, days: 41 });
  // The box holds two cards throughout. The binder adds 2 on the first two days, 5 on the next
  // two, and nothing from the fifth day on: 4, 4, 7, 7, 2, 2.
  expect(points.slice(0, 6).map(({ cards }) => cards)).toEqual([4, 4, 7, 7, 2, 2]);
  // A past day is priced at its end. Five copies at that price and one with its own value of 7
  // make the sum; the seventh card is the unpriced one.
  expect(points[2]).toEqual({
    day: '2026-03-04',
    categoryId: 3,
    cardsUsd: expect.closeTo(5 * price(Date.parse('2026-03-04T23:59:59Z')) + 7),
    sealedUsd: 0,
    cards: 7,
    sealed: 0,
    unpriced: 1,
  });
  // Seven days back and today make eight points.
  expect((await history(ann, '7d', box)).points).toHaveLength(8);
  expect((await history(ann, 'max', binder)).points.map(({ cards }) => cards).slice(0, 5)).toEqual([
    2, 2, 5, 5, 0,
  ]);
  // Another user's list looks like an empty one instead of causing an error.
  expect((await history(ben, 'max', box)).points).toEqual([]);
  vi.useRealTimers();
});

test('tells what was added today, and nothing to who asks wrongly or is nobody', async () => {
  const ann = await backend.signedIn('cleo');
  const copy = { item_id: 1, quantity: 2, custom_value: 7, custom_value_currency: 'USD' };
  const listId = await addList(ann.client, { name: 'Binder' }, [copy]);
  const { data } = await ann.client.functions.invoke('get-portfolio-history', {
    body: { timeframe: '7d', listId },
  });
  // The copy's own value makes this independent of market prices: 2 × 7 = 14.
  expect(data.points.at(-1)).toMatchObject({ cards: 2, cardsUsd: 14 });

  // An object whose `toString` is no function throws when it is made into text, so it has to be
  // refused before that.
  for (const body of [{ timeframe: 'ever' }, { timeframe: 'max', listId: { toString: 1 } }]) {
    const { error } = await ann.client.functions.invoke('get-portfolio-history', { body });
    expect(error.context.status).toBe(400);
  }
  expect((await backend.client().functions.invoke('get-portfolio-history')).error.context.status).toBe(401);
});
