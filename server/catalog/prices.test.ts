/*
 * Checks the price model against a generated catalogue, from single listings up to the index of a
 * whole set. Most tests open their corrections from one shared temporary folder, and one of them
 * writes to it, so the tests after it see those corrections unless they use a folder of their own.
 * The dates are fixed, so the results don't depend on the day of the run.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { CATEGORY_IDS } from '@formats/cardData';
import { isListed, publishedSets, setById, setsOf } from './cards/catalogue.ts';
import { Corrections } from './corrections.ts';
import { marketIndex, setIndex } from './marketIndexes.ts';
import { DAY, dayNumber } from './moments.ts';
import { Pace } from './pace.ts';
import { mainSource, Prices, type Listing } from './prices.ts';
import { priceRows } from './updates/rows.ts';

const folder = await mkdtemp(join(tmpdir(), 'varnelle-prices-'));
afterAll(() => rm(folder, { recursive: true }));

/**
 * Prices change between five and seven o'clock, so by noon each card's moment for that day has
 * passed.
 */
const noon = (day: string) => (dayNumber(day) + 0.5) * DAY;
const set = setsOf(3).find(({ name }) => name === 'Paper Lanterns')!;
/**
 * A worth of 50 or more gives the shortest pause between prices, two days. The tests below need at
 * least two such cards.
 */
const dear = set.items().filter((card) => card.worth && card.worth > 60 && !card.sealed);
const holo: Listing = { source: 'tcgp', printing: 'h' };

test('a card has no price before it is out, then a new one now and then, and the same in between', async () => {
  const prices = new Prices(await Corrections.open(folder));
  const card = dear[0]!;
  // Sixty noons, beginning five days before the set is out: index 5 is the day of release.
  const days = Array.from({ length: 60 }, (_, day) =>
    prices.price(card, holo, (set.day - 5 + day) * DAY + DAY / 2),
  );
  expect(days.slice(0, 5)).toEqual([null, null, null, null, null]);
  expect(days[5]).toBeGreaterThan(0);
  // Compares each day from index 6 on with the day before it. With a new price every second day,
  // 27 of these 54 pairs can differ, well inside the limits below.
  const changes = days.slice(6).filter((price, day) => price !== days[day + 5]).length;
  expect(changes).toBeGreaterThan(10);
  expect(changes).toBeLessThan(40);
});

test('worn copies cost less, graded ones more, and what shops never see costs nothing known', async () => {
  const prices = new Prices(await Corrections.open(folder));
  const at = noon('2026-11-02');
  for (const card of dear) {
    // Not every card is sold in this printing.
    if (prices.price(card, holo, at) === null) continue;
    const played = [undefined, 'lp', 'mp', 'hp', 'dmg'] as const;
    const asked = played.map((state) => prices.price(card, { ...holo, state }, at)!);
    // The wear exponent is thrown from the card's number alone, so it is the same for all four
    // conditions and can't change their order. With an exponent of 1, a card at 100 gives 84, 66,
    // 49 and 34.
    expect(asked).toEqual([...asked].sort((a, b) => b - a));
    const raw = prices.price(card, { source: 'pc', printing: 'h' }, at)!;
    expect(prices.price(card, { source: 'pc', printing: 'h', state: 'psa10' }, at)).toBeGreaterThan(raw);
    // Only `pc` sells graded cards.
    expect(prices.price(card, { ...holo, state: 'psa10' }, at)).toBeNull();
  }
});

test('a price set by hand holds from that moment and moves on with the market', async () => {
  const corrections = await Corrections.open(folder);
  const prices = new Prices(corrections);
  // The second card has no worth of its own, so its correction has to supply one.
  const [card, unpriced] = [dear[1]!, set.items().find(({ worth, sealed }) => worth === null && !sealed)!];
  const now = noon('2026-11-02');
  const before = prices.price(card, holo, now)!;
  // `add` takes the moment divided by 1000, unlike `price`.
  await corrections.add(card.id, { price: 500 }, now / 1000);
  await corrections.add(unpriced.id, { price: 12.34 }, now / 1000);

  expect(prices.price(card, holo, now - 1)).toBe(before);
  // At the moment of the correction the market's mood cancels out, which leaves exactly the price
  // that was set.
  expect(priceRows(card, prices, now)!.summary).toMatchObject({ tcgp_market: 500 });
  expect(priceRows(unpriced, prices, now + 1000)!.summary).toMatchObject({ tcgp_market: 12.34 });
  const later = prices.price(card, holo, now + 20 * DAY)!;
  expect(later).not.toBe(500);
  // Twenty days of market may move the price by a factor of at most e^0.5, so from 500 to between
  // about 303 and 824.
  expect(Math.abs(Math.log(later / 500))).toBeLessThan(0.5);

  const reopened = new Prices(await Corrections.open(folder));
  expect(reopened.price(card, holo, now)).toBe(500);
});

test.each(CATEGORY_IDS)('category %i has prices that climb and fall, a few suddenly', async (id) => {
  // A folder of its own keeps out the corrections of the test above, which would count as sudden
  // changes. It lies within the shared one and so is removed with it.
  const prices = new Prices(await Corrections.open(await mkdtemp(join(folder, 'untouched-'))));
  const at = noon('2026-11-02');
  const found = { climbing: 0, falling: 0, 'suddenly climbing': 0, 'suddenly falling': 0 };
  const isEnough = () => Object.values(found).every((count) => count >= 5);
  for (const set of publishedSets(id, at)) {
    if (isEnough()) break;
    for (const card of set.items()) {
      const rows = card.worth && card.worth > 8 ? priceRows(card, prices, at) : null;
      if (!rows) continue;
      const source = mainSource(card);
      const price = rows.summary[`${source}_market`];
      const week = rows.summary[`${source}_7d`];
      const quarter = rows.summary[`${source}_3m`];
      expect(price, `${card.name} has printings with a price`).toBeGreaterThan(0);
      if (price! < 10 || week == null || quarter == null) continue;
      const way = week > 0 ? 'climbing' : 'falling';
      if (Math.abs(week) >= 5) found[way]++;
      // Sudden means that the week's change is more than three times the quarter's in the same
      // direction. A week of 15 with a quarter of 4 counts, since 12 is less than 15; with a
      // quarter of 6 it doesn't. A quarter that went the other way always passes.
      if (Math.abs(week) >= 15 && quarter * 3 * Math.sign(week) < Math.abs(week)) found[`suddenly ${way}`]++;
    }
  }
  expect(isEnough(), JSON.stringify(found)).toBe(true);
});

test('a set’s line ends at what its cards cost together, and tells the changes that can be read from it', async () => {
  const prices = new Prices(await Corrections.open(folder));
  const now = noon('2026-11-02');
  const pace = new Pace(new AbortController().signal);
  const market = await marketIndex(1001, now, prices, pace);
  const { sets } = await setIndex(1001, now, prices, pace);
  const entry = sets.find(({ series }) => series.length > 100)!;
  const cards = setById(entry.setId)!
    .items()
    .filter((card) => isListed(card, now) && !card.sealed);
  // Cards without a price add nothing here, so the length is also the number of priced cards.
  const headlines = cards.flatMap((card) => priceRows(card, prices, now)?.summary.pc_market ?? []);
  expect(entry.value).toBeCloseTo(
    headlines.reduce((sum, price) => sum + price, 0),
    1,
  );
  expect([entry.pricedCount, entry.series.at(-1)]).toEqual([headlines.length, ['2026-11-02', entry.value]]);
  const [, first] = entry.series.find(([day]) => day === '2026-10-27')!;
  expect(entry.change['7d']).toBeCloseTo(entry.value / first - 1, 5);
  expect(market.series.singles.at(-1)![0]).toBe('2026-11-02');
  expect(market.series.sealed).toEqual([]);
});
