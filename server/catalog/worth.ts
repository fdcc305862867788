/** The value of a user's copies on each day, by the same rule as in the app. */
import type { CategoryId, GradeTier } from '@formats/cardData';
import { gradeTierKey, isGradeTier, rowUnitValueUsd, type RowValueInput } from '@formats/copyValue';
import type { PortfolioHistoryPoint } from '@formats/portfolioHistory';
import { cardById, isListed } from './cards/catalogue.ts';
import type { Card, CardSet } from './cards/model.ts';
import { DAY, dayOf, dayText, momentOf, type Moment } from './moments.ts';
import type { Pace } from './pace.ts';
import { mainPrinting, mainSource, type Listing, type Prices } from './prices.ts';
import { exchangeRate } from './rates.ts';

export interface Copy extends RowValueInput {
  itemId: number;
  printing: string | null;
}

/** Copies that somebody owned for some time. */
export interface Holding extends Copy {
  quantity: number;
  /** The time span in milliseconds since the epoch. `until` is null while they are still owned. */
  since: number;
  until: number | null;
}

export interface Worth {
  points: PortfolioHistoryPoint[];
  truncated: boolean;
}

/** The most points in a chart. Over a longer time it has one every few days. */
const MOST_DAYS = 400;
/** The fewest points of a long chart, so that a month has one for each day however large the collection is. */
const LEAST_DAYS = 31;
/**
 * The most price lookups for one answer, which has to come within seconds. For a large collection a year's chart gets
 * fewer points.
 */
const MOST_LOOKUPS = 1_000_000;

export interface Appraisal {
  /** The value of one copy in US dollars; null when unknown. */
  usd: number | null;
  /**
   * The card's set, and how many cards the complete set has. Null for sealed products, which don't count towards a set.
   */
  set: { id: number; cards: number } | null;
}

/** The present value of each copy. */
export async function appraise(
  copies: readonly Copy[],
  prices: Prices,
  now: Moment,
  pace: Pace,
): Promise<Appraisal[]> {
  const sets = new Map<CardSet, { id: number; cards: number }>();
  const setOf = ({ set }: Card) => {
    let known = sets.get(set);
    if (!known) {
      const cards = set.items().filter((card) => !card.sealed && isListed(card, now)).length;
      sets.set(set, (known = { id: set.id, cards }));
    }
    return known;
  };
  const appraisals: Appraisal[] = [];
  for (const copy of copies) {
    if (pace.due) await pace.rest();
    const card = cardById(copy.itemId);
    appraisals.push({
      usd: valuer(copy, card, prices)(now),
      set: card && !card.sealed && isListed(card, now) ? setOf(card) : null,
    });
  }
  return appraisals;
}

/** The value on each of the last `days` days, or since the first copy was added. */
export async function worthByDay(
  holdings: readonly Holding[],
  days: number,
  prices: Prices,
  now: Moment,
  pace: Pace,
): Promise<Worth> {
  const moments = momentsToTell(holdings, days, now);
  const tallies = new Map<CategoryId, Tally[]>();
  for (const holding of holdings) {
    if (pace.due) await pace.rest();
    const card = cardById(holding.itemId);
    const category = card?.set.category ?? 3;
    const valueAt = valuer(holding, card, prices);
    const tally = tallies.get(category) ?? moments.map(() => ({ ...NOTHING }));
    tallies.set(category, tally);
    moments.forEach((at, index) => {
      if (isHeld(holding, at)) count(tally[index]!, holding.quantity, card?.sealed ?? false, valueAt(at));
    });
  }
  const categories = [...tallies].map(([categoryId, tally]) => ({
    categoryId,
    tally,
    // A day without copies counts if there were some before: then the value was 0.
    first: tally.findIndex(({ cards, sealed }) => cards + sealed > 0),
  }));
  const points = moments.flatMap((at, index) =>
    categories
      .filter(({ first }) => first >= 0 && first <= index)
      .map(({ categoryId, tally }) => ({ day: dayText(dayOf(at)), categoryId, ...tally[index]! })),
  );
  return { points, truncated: moments.length > 1 && moments[1]! - moments[0]! > DAY };
}

/** The end of each day that gets a point, and the present moment. */
function momentsToTell(holdings: readonly Holding[], days: number, now: Moment): Moment[] {
  const oldest = holdings.reduce((least, { since }) => Math.min(least, momentOf(since)), Infinity);
  const today = dayOf(now);
  const first = Math.max(dayOf(oldest), today - days);
  const affordable = Math.max(LEAST_DAYS, Math.min(MOST_DAYS, MOST_LOOKUPS / holdings.length));
  const step = Math.ceil((today - first + 1) / affordable);
  const moments: Moment[] = [];
  for (let day = today; day >= first; day -= step) moments.unshift(Math.min(now, (day + 1) * DAY - 1));
  return moments;
}

const isHeld = ({ since, until }: Holding, at: Moment): boolean =>
  momentOf(since) <= at && (until === null || momentOf(until) > at);

type Tally = Omit<PortfolioHistoryPoint, 'day' | 'categoryId'>;
const NOTHING: Tally = { cardsUsd: 0, sealedUsd: 0, cards: 0, sealed: 0, unpriced: 0 };

function count(tally: Tally, quantity: number, sealed: boolean, value: number | null) {
  tally[sealed ? 'sealed' : 'cards'] += quantity;
  if (value === null) tally.unpriced += quantity;
  else tally[sealed ? 'sealedUsd' : 'cardsUsd'] += value * quantity;
}

/**
 * Returns a function for a copy's value at a moment. It caches the last price, which is often still valid on the next
 * day.
 */
function valuer(holding: Copy, card: Card | undefined, prices: Prices) {
  const toUsdAt = (at: Moment) => (amount: number, currency: string | null) => {
    const rate = exchangeRate(currency ?? 'USD', at);
    return rate === null ? null : amount / rate;
  };
  let known: { priced: Moment | null; value: number | null } | undefined;
  return (at: Moment): number | null => {
    const { customValue, customValueCurrency } = holding;
    if (customValue !== null) return toUsdAt(at)(customValue, customValueCurrency);
    if (!card || !isListed(card, at)) return null;
    const priced = prices.lastPriced(card, at);
    if (known?.priced !== priced) {
      known = { priced, value: rowUnitValueUsd(holding, asked(holding, card, prices, at), toUsdAt(at)) };
    }
    return known!.value;
  };
}

/**
 * The prices that the rule for a copy's value may ask for. They are getters, so that only the needed ones are looked
 * up.
 */
function asked({ printing, grade }: Copy, card: Card, prices: Prices, at: Moment) {
  const source = mainSource(card);
  const priceOf = (listing: Partial<Listing>) =>
    printing === null ? null : prices.price(card, { source, printing, ...listing }, at);
  return {
    categoryId: card.set.category,
    productType: card.sealed ? (2 as const) : (1 as const),
    hasPrintings: card.printings.length > 0,
    get headline() {
      return prices.price(card, { source, printing: mainPrinting(card) }, at);
    },
    get variantPrice() {
      return priceOf({});
    },
    variantConditions: {
      get lp() {
        return priceOf({ state: 'lp' });
      },
      get mp() {
        return priceOf({ state: 'mp' });
      },
      get hp() {
        return priceOf({ state: 'hp' });
      },
      get dmg() {
        return priceOf({ state: 'dmg' });
      },
    },
    get variantGraded() {
      const tier = grade && gradeTierKey(grade);
      const price = isGradeTier(tier) ? priceOf({ source: 'pc', state: tier }) : null;
      return price === null ? null : ({ [tier as GradeTier]: price } as Partial<Record<GradeTier, number>>);
    },
  };
}
