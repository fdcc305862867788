/**
 * Price indexes of sets and whole categories, added up for each day from the same prices that cards are shown with, so
 * that both always agree.
 */
import type { CategoryId } from '@formats/cardData';
import {
  INDEX_WINDOWS,
  WINDOW_DAYS,
  type IndexChange,
  type IndexSeries,
  type MarketIndexPayload,
  type SealedSetIndexEntry,
  type SetIndexEntry,
  type SetIndexPayload,
} from '@formats/marketFiles';
import { isListed, publishedSets } from './cards/catalogue.ts';
import type { Card } from './cards/model.ts';
import { Dice } from './dice.ts';
import { DAY, dayNumber, dayOf, dayText, momentText, type Moment } from './moments.ts';
import type { Pace } from './pace.ts';
import { mainPrinting, mainSource, type Prices } from './prices.ts';

/** Two years, so that the longest window is always filled. */
const DAYS = 730;
/** The last days have a value each, earlier ones one a week, since a chart can't show more. */
const DAILY = 95;
/** The lowest price in US dollars for a place in a ranking of movers. Cheaper items are of no interest there. */
const RANKED_FROM = 10;

/** Whether a category has an index for sealed products. Chinese ones are sold in too few places. */
const HAS_SEALED: Record<CategoryId, boolean> = { 3: true, 85: true, 1001: false };
const hasIndex = ({ sealed, set }: Card) => !sealed || HAS_SEALED[set.category];

const round = (value: number, decimals: number) => Math.round(value * 10 ** decimals) / 10 ** decimals;

/** The total price of a group of items on each day; the last day is today. */
class Basket {
  readonly total = new Float64Array(DAYS + 1);
  /** The total price, on each day, of the items that had their first price on that day. */
  readonly #joined = new Float64Array(DAYS + 1);
  priced = 0;

  /** The item's prices, the latest first, each with the day since when it held. */
  add(prices: readonly (readonly [since: number, price: number])[]): void {
    let until = DAYS + 1;
    this.priced++;
    for (const [since, price] of prices) {
      for (let day = Math.max(0, since); day < until; day++) this.total[day]! += price;
      until = since;
    }
    const [since, price] = prices.at(-1)!;
    if (since > 0) this.#joined[since]! += price;
  }

  get firstDay(): number {
    return this.total.findIndex((value) => value > 0);
  }

  /**
   * The index's value on each day. It compares only items that had a price on both days, so that a new item is no gain.
   */
  levels(): Float64Array {
    const levels = new Float64Array(DAYS + 1);
    const first = this.firstDay;
    if (first >= 0) levels[first] = 100;
    for (let day = first + 1; first >= 0 && day <= DAYS; day++)
      levels[day] = (levels[day - 1]! * (this.total[day]! - this.#joined[day]!)) / this.total[day - 1]!;
    return levels;
  }
}

interface SetBaskets {
  id: number;
  cards: Basket;
  cardCount: number;
  sealed: Basket;
  productCount: number;
}

interface Market {
  now: Moment;
  sets: SetBaskets[];
  singles: Basket;
  sealed: Basket;
  illiquid: number[];
}

/** All prices of the last days, each with the day since when it held. Cheap items are priced only now and then. */
function pricesBack(card: Card, prices: Prices, now: Moment): [since: number, price: number][] {
  const listing = { source: mainSource(card), printing: mainPrinting(card) };
  const oldest = dayOf(now) - DAYS;
  const found: [number, number][] = [];
  for (let at = prices.lastPriced(card, now); at !== null;) {
    const price = prices.price(card, listing, at);
    if (price === null) break;
    const day = dayOf(at);
    found.push([day - oldest, price]);
    if (day <= oldest) break;
    at = prices.lastPriced(card, day * DAY - 1);
  }
  return found;
}

/** How many days after its release a card begins to count: the price of a new card rises and falls too fast. */
const SETTLED_AFTER = 90;

function settled(card: Card, history: readonly [since: number, price: number][], now: Moment) {
  const from = dayOf(card.appears) + SETTLED_AFTER - (dayOf(now) - DAYS);
  const known = history.filter(([since]) => since > from);
  const before = history[known.length];
  return before && from <= DAYS ? [...known, [Math.max(from, before[0]), before[1]] as const] : known;
}

/** Whether the item is sold so rarely that a single sale moves its price. */
export const isRarelySold = (card: Card, price: number): boolean =>
  price >= RANKED_FROM && hasIndex(card) && new Dice(card.id, 45).chance(0.012);

async function computeMarket(category: CategoryId, now: Moment, prices: Prices, pace: Pace): Promise<Market> {
  const market: Market = { now, sets: [], singles: new Basket(), sealed: new Basket(), illiquid: [] };
  for (const set of publishedSets(category, now)) {
    const baskets = {
      id: set.id,
      cards: new Basket(),
      cardCount: 0,
      sealed: new Basket(),
      productCount: 0,
    };
    for (const card of set.items()) {
      if (!isListed(card, now) || !hasIndex(card)) continue;
      if (pace.due) await pace.rest();
      if (card.sealed) baskets.productCount++;
      else baskets.cardCount++;
      const history = pricesBack(card, prices, now);
      const [latest] = history;
      if (!latest) continue;
      baskets[card.sealed ? 'sealed' : 'cards'].add(history);
      const old = settled(card, history, now);
      if (isRarelySold(card, latest[1])) market.illiquid.push(card.id);
      else if (old.length > 0) market[card.sealed ? 'sealed' : 'singles'].add(old);
    }
    if (baskets.cardCount + baskets.productCount > 0) market.sets.push(baskets);
  }
  return market;
}

/** Caches a category's market, since both of its index files are built one after the other from the same data. */
const markets = new Map<CategoryId, { now: Moment; market: Promise<Market> }>();

function marketOf(category: CategoryId, now: Moment, prices: Prices, pace: Pace): Promise<Market> {
  const known = markets.get(category);
  if (known?.now === now) return known.market;
  const market = computeMarket(category, now, prices, pace);
  markets.set(category, { now, market });
  market.catch(() => markets.delete(category));
  return market;
}

function seriesOf(values: Float64Array, now: Moment, isDaily = false): IndexSeries {
  const oldest = dayOf(now) - DAYS;
  const days = [...values.keys()].filter(
    (day) => values[day]! > 0 && (isDaily || day > DAYS - DAILY || (DAYS - day) % 7 === 0),
  );
  return days.map((day) => [dayText(oldest + day), round(values[day]!, 2)]);
}

/** The change over a window, from the window's first day as a chart draws it; null where the series begins later. */
function changeOf(series: IndexSeries, now: Moment): IndexChange {
  const changes = INDEX_WINDOWS.map((window) => {
    const start = now / DAY - WINDOW_DAYS[window];
    const first = series.findIndex(([day]) => dayNumber(day) >= start);
    const change = first > 0 ? series.at(-1)![1] / series[first]![1] - 1 : null;
    return [window, change && round(change, 6)];
  });
  return Object.fromEntries(changes) as IndexChange;
}

const lineOf = (values: Float64Array, now: Moment) => {
  const series = seriesOf(values, now);
  return { startDay: series[0]?.[0] ?? '', change: changeOf(series, now), series };
};

export async function marketIndex(
  category: CategoryId,
  now: Moment,
  prices: Prices,
  pace: Pace,
): Promise<MarketIndexPayload> {
  const { singles, sealed, illiquid } = await marketOf(category, now, prices, pace);
  return {
    categoryId: category,
    schemaVersion: 1,
    generatedAt: momentText(now),
    series: { singles: seriesOf(singles.levels(), now, true), sealed: seriesOf(sealed.levels(), now, true) },
    illiquidItemIds: illiquid,
  };
}

export async function setIndex(
  category: CategoryId,
  now: Moment,
  prices: Prices,
  pace: Pace,
): Promise<SetIndexPayload> {
  const { sets } = await marketOf(category, now, prices, pace);
  markets.delete(category);
  return {
    categoryId: category,
    schemaVersion: 1,
    generatedAt: momentText(now),
    currency: 'USD',
    sets: sets
      .filter(({ cards }) => cards.priced > 0)
      .map(({ id, cards, cardCount }): SetIndexEntry => ({
        setId: id,
        value: round(cards.total[DAYS]!, 2),
        pricedCount: cards.priced,
        cardCount,
        ...lineOf(cards.total, now),
      })),
    sealedSets: sets
      .filter(({ sealed }) => sealed.priced > 0)
      .map(({ id, sealed, productCount }): SealedSetIndexEntry => ({
        setId: id,
        pricedCount: sealed.priced,
        productCount,
        ...lineOf(sealed.levels(), now),
      })),
  };
}
