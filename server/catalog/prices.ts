/**
 * The price of everything on any day. Current prices, changes, histories and indexes all come from this one function,
 * so that they can't contradict each other.
 */
import type { GradeTier } from '@formats/cardData';
import { PRINTING_FACTORS } from './cards/content/printings.ts';
import type { Card } from './cards/model.ts';
import type { Corrections } from './corrections.ts';
import { DAY, dayNumber, dayOf, HOUR, type Moment } from './moments.ts';
import { Dice, seedOf } from './dice.ts';
import { wave } from './wave.ts';

/** The two shops that prices come from. Only `pc` sells graded cards. */
export type Source = 'tcgp' | 'pc';

export interface Listing {
  source: Source;
  printing: string;
  /** The condition or grade of the copy. Without it, the copy is near mint or unopened. */
  state?: 'lp' | 'mp' | 'hp' | 'dmg' | GradeTier;
}

/** The first day for which each shop's prices are known. */
const SINCE: Record<Source, number> = { tcgp: dayNumber('2016-02-10'), pc: dayNumber('2018-09-03') };
/** The day for which the cards' `worth` is set. Their general growth is counted from it. */
const WORTH_DAY = dayNumber('2026-06-01');
const YEAR = 365.25;

const PLAYED = { lp: 0.84, mp: 0.66, hp: 0.49, dmg: 0.34 };

/**
 * How the price of a graded card follows from the ungraded one: `times` the price plus the `fee` for grading. Cards
 * cheaper than `from` don't get this grade.
 */
const GRADES: Record<GradeTier, { times: number; fee: number; from: number }> = {
  psa10: { times: 3.1, fee: 21, from: 2 },
  bgs10: { times: 6.5, fee: 60, from: 20 },
  bgs10b: { times: 17, fee: 240, from: 45 },
  cgc10: { times: 2.2, fee: 15, from: 5 },
  cgc10p: { times: 3.6, fee: 26, from: 15 },
  sgc10: { times: 2.3, fee: 14, from: 15 },
  tag10: { times: 2.5, fee: 16, from: 12 },
  ace10: { times: 1.7, fee: 12, from: 15 },
  '9.5': { times: 1.8, fee: 13, from: 6 },
  '9': { times: 1.35, fee: 9, from: 2 },
  '8': { times: 1.05, fee: 6, from: 8 },
  '7': { times: 0.9, fee: 4, from: 12 },
  '6': { times: 0.78, fee: 3, from: 25 },
  '5': { times: 0.69, fee: 2, from: 35 },
  '4': { times: 0.61, fee: 2, from: 50 },
  '3': { times: 0.53, fee: 2, from: 60 },
  '2': { times: 0.46, fee: 1, from: 80 },
  '1': { times: 0.4, fee: 1, from: 80 },
};

/** A card that lists no printings is sold as a normal one. */
export const printingsSold = ({ printings }: Card): string[] => (printings.length > 0 ? printings : ['n']);

/** The printing whose price is shown for the whole card. */
export const mainPrinting = (card: Card): string => {
  const sold = printingsSold(card);
  return ['n', 'h', 'fi', 'fih'].find((code) => sold.includes(code)) ?? sold[0]!;
};

export class Prices {
  readonly #corrections: Corrections;
  /** Caches the slowest step, since a card's many prices at one moment are usually asked for in a row. */
  #last = { id: 0, at: 0, mood: 0 };

  constructor(corrections: Corrections) {
    this.#corrections = corrections;
  }

  /** The price in US dollars; null when there is none. */
  price(card: Card, listing: Listing, at: Moment): number | null {
    const priced = this.lastPriced(card, at);
    if (priced === null || dayOf(priced) < SINCE[listing.source]) return null;
    const correction = this.#corrections.price(card.id, priced);
    const main = { source: mainSource(card), printing: mainPrinting(card) };
    // A corrected price also gives a price to a card that had none.
    const worth = card.worth ?? correction?.price ?? null;
    // The main printing always has a price if the card has one at all.
    const isTraded = listing.printing === main.printing || isAskedFor(card, listing.printing);
    if (worth === null || !isTraded || !isOffered(card, listing, worth)) return null;

    let usual = worth * this.#mood(card, priced);
    if (correction) {
      const then = listingValue(card, main, worth * this.#mood(card, correction.at), correction.at / DAY);
      usual *= correction.price / then;
    }
    return Math.max(0.01, Math.round(listingValue(card, listing, usual, priced / DAY) * 100) / 100);
  }

  /** The first day on which it had a price. */
  firstDay(card: Card, listing: Listing, now: Moment): number | null {
    if (this.price(card, listing, now) === null) return null;
    // A binary search works here, since a card that has a price never loses it.
    let before = dayOf(card.appears) - 1;
    let after = dayOf(now);
    while (after - before > 1) {
      const middle = (before + after) >> 1;
      if (this.price(card, listing, middle * DAY + PRICING_END) === null) before = middle;
      else after = middle;
    }
    return after;
  }

  /** When the card's prices last changed. Expensive cards change every other day, cheap ones every few weeks. */
  lastPriced(card: Card, at: Moment): Moment | null {
    const scheduled = scheduledPricing(card, at);
    const correction = this.#corrections.price(card.id, at);
    return correction && correction.at > (scheduled ?? 0) ? correction.at : scheduled;
  }

  #mood(card: Card, at: Moment): number {
    if (this.#last.id !== card.id || this.#last.at !== at) {
      this.#last = { id: card.id, at, mood: Math.exp(moodOf(card, at / DAY)) };
    }
    return this.#last.mood;
  }
}

export const mainSource = (card: Card): Source => (card.set.category === 1001 ? 'pc' : 'tcgp');

/** The hours of the day in which prices change. Each card has a moment of its own. */
export const PRICING_START = 5 * HOUR;
export const PRICING_END = 7 * HOUR;

function scheduledPricing(card: Card, at: Moment): Moment | null {
  const { worth } = card;
  const timeOfDay = PRICING_START + ((card.id * 7_919_317) % (PRICING_END - PRICING_START));
  const today = Math.floor((at - timeOfDay) / DAY);
  const first = firstPriced(card);
  if (today < first) return null;
  const pause = worth === null || worth < 0.5 ? 35 : worth < 2 ? 21 : worth < 10 ? 10 : worth < 50 ? 4 : 2;
  // A new card is priced often. Later each card has a rhythm of its own, so that not a whole set changes on one day.
  const young = Math.min(pause, 2);
  const settled = first + 28 + (card.id % pause);
  const day =
    today < settled
      ? first + Math.floor(Math.min(today - first, 28) / young) * young
      : settled + Math.floor((today - settled) / pause) * pause;
  return day * DAY + timeOfDay;
}

function firstPriced(card: Card): number {
  const dice = new Dice(card.id, 41);
  const discovered = dice.chance(0.03) ? SINCE.tcgp + dice.below(3600) : 0;
  return Math.max(dayOf(card.appears), SINCE.tcgp, discovered);
}

/** Some printings are so rare that no shop has a price for them. */
const isAskedFor = (card: Card, printing: string): boolean =>
  card.printings.includes(printing) && !new Dice(card.id, seedOf(printing), 42).chance(0.025);

function isOffered(card: Card, { source, printing, state }: Listing, worth: number): boolean {
  if (source === 'tcgp' && card.set.category === 1001) return false;
  if (state === undefined) return true;
  if (card.sealed || card.printings.length === 0) return false;
  if (state in PLAYED) return source === 'tcgp';
  return source === 'pc' && worth * (PRINTING_FACTORS[printing] ?? 1) >= GRADES[state as GradeTier].from;
}

/** The price of this printing and condition, when the card's usual price is `usual`. */
function listingValue(card: Card, { source, printing, state }: Listing, usual: number, day: number): number {
  let value = usual * (PRINTING_FACTORS[printing] ?? 1);
  if (source === 'pc') value *= Math.exp(0.07 * wave(card.id + 5, day / 110) + 0.06 * wave(card.id + 6, 0));
  if (state === undefined) return value;
  if (state in PLAYED) {
    const wear = PLAYED[state as keyof typeof PLAYED];
    return value * wear ** (0.8 + 0.4 * new Dice(card.id, 43).roll());
  }
  const { times, fee } = GRADES[state as GradeTier];
  const taste = 0.18 * wave(card.id + 7 + seedOf(state), day / 190);
  return (value * times + fee) * Math.exp(taste);
}

/** How far the market is above or below a card's worth, as a natural logarithm. */
function moodOf(card: Card, day: number): number {
  const { id, set } = card;
  // All sealed products of a set rise and fall together: a case contains so many boxes, and a box so many packs.
  const traded = card.sealed ? set.id * 1000 : id;
  const released = dayOf(card.appears);
  const age = day - released;
  const growth = card.sealed ? 0.11 * (age / YEAR) : (0.035 * (day - WORTH_DAY)) / YEAR;
  return (
    growth +
    0.24 * wave(set.category, day / 430) +
    0.04 * wave(set.category + 1, day / 60) +
    0.18 * wave(set.id, day / 270) +
    0.24 * wave(traded, day / 170) +
    0.06 * wave(id + 1, day / 16) +
    // Everybody wants a new card at once.
    (released > SINCE.tcgp ? 0.8 * Math.exp(-age / 26) : 0) +
    news(traded, day)
  );
}

/**
 * Sudden changes of demand: sometimes a price jumps or drops and recovers slowly. More often some odd sales set it for
 * a few days, and then it returns.
 */
function news(id: number, day: number): number {
  const span = 240;
  const shifted = day + (id % span);
  const dice = new Dice(id, 44, Math.floor(shifted / span));
  const fate = dice.roll();
  const since = (shifted % span) - dice.below(120);
  if (since < 0) return 0;
  if (fate > 0.16) {
    const odd = dice.between(0.2, 0.5) * (fate < 0.58 ? -1 : 1);
    return since < dice.between(5, 20) ? odd : 0;
  }
  const strength = fate < 0.1 ? dice.between(0.3, 1.1) : -dice.between(0.25, 0.8);
  // Fades to 0 at the span's end, so that there is no jump when the next one begins.
  const left = 1 - (shifted % span) / span;
  return strength * Math.min(1, since / 3) * Math.exp(-since / 45) * Math.min(1, left * 6);
}
