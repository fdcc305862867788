/**
 * What everything costs, on any day: one function answers for the prices of today, their changes, the histories
 * and whatever is added up from them, so that no two of them can disagree.
 */
import type { GradeTier } from '@formats/cardData';
import { PRINTING_FACTORS } from './cards/content/printings.ts';
import type { Card } from './cards/model.ts';
import type { Corrections } from './corrections.ts';
import { DAY, dayNumber, dayOf, HOUR, type Moment } from './moments.ts';
import { Dice, seedOf } from './dice.ts';
import { wave } from './wave.ts';

/** The two shops that prices are taken from. Only the second one deals in graded cards. */
export type Source = 'tcgp' | 'pc';

export interface Listing {
  source: Source;
  printing: string;
  /** A played copy, or a graded one. Without either, one in near mint condition, or unopened. */
  state?: 'lp' | 'mp' | 'hp' | 'dmg' | GradeTier;
}

/** The shops' prices have been followed since these days. */
const SINCE: Record<Source, number> = { tcgp: dayNumber('2016-02-10'), pc: dayNumber('2018-09-03') };
/** The day for which a card's worth was set. */
const WORTH_DAY = dayNumber('2026-06-01');
const YEAR = 365.25;

const PLAYED = { lp: 0.84, mp: 0.66, hp: 0.49, dmg: 0.34 };

/** A grade multiplies a card's price and adds what grading costs; rare grades are asked for dear cards only. */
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

/** The printing whose price stands for the whole card. */
export const mainPrinting = (card: Card): string => {
  const sold = printingsSold(card);
  return ['n', 'h', 'fi', 'fih'].find((code) => sold.includes(code)) ?? sold[0]!;
};

export class Prices {
  readonly #corrections: Corrections;
  /** A card's many prices of one moment are asked for in a row, and share the costliest step. */
  #last = { id: 0, at: 0, mood: 0 };

  constructor(corrections: Corrections) {
    this.#corrections = corrections;
  }

  /** In US dollars; nothing while nobody has asked a price. */
  price(card: Card, listing: Listing, at: Moment): number | null {
    const priced = this.lastPriced(card, at);
    if (priced === null || dayOf(priced) < SINCE[listing.source]) return null;
    const correction = this.#corrections.price(card.id, priced);
    const main = { source: mainSource(card), printing: mainPrinting(card) };
    // A price set by hand makes a market for a card that had none.
    const worth = card.worth ?? correction?.price ?? null;
    // A card that is traded at all is traded in its usual printing.
    const isTraded = listing.printing === main.printing || isAskedFor(card, listing.printing);
    if (worth === null || !isTraded || !isOffered(card, listing, worth)) return null;

    let usual = worth * this.#mood(card, priced);
    if (correction) {
      const then = listingValue(card, main, worth * this.#mood(card, correction.at), correction.at / DAY);
      usual *= correction.price / then;
    }
    return Math.max(0.01, Math.round(listingValue(card, listing, usual, priced / DAY) * 100) / 100);
  }

  /** The first day with a price. */
  firstDay(card: Card, listing: Listing, now: Moment): number | null {
    if (this.price(card, listing, now) === null) return null;
    // Once there is a price, there always is one.
    let before = dayOf(card.appears) - 1;
    let after = dayOf(now);
    while (after - before > 1) {
      const middle = (before + after) >> 1;
      if (this.price(card, listing, middle * DAY + PRICING_END) === null) before = middle;
      else after = middle;
    }
    return after;
  }

  /** When the card's prices last changed. Dear cards are looked at every other day, cheap ones every few weeks. */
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

/** Prices are set in the morning, each card's at a moment of its own. */
export const PRICING_START = 5 * HOUR;
export const PRICING_END = 7 * HOUR;

function scheduledPricing(card: Card, at: Moment): Moment | null {
  const { worth } = card;
  const timeOfDay = PRICING_START + ((card.id * 7_919_317) % (PRICING_END - PRICING_START));
  const today = Math.floor((at - timeOfDay) / DAY);
  const first = firstPriced(card);
  if (today < first) return null;
  const pause = worth === null || worth < 0.5 ? 35 : worth < 2 ? 21 : worth < 10 ? 10 : worth < 50 ? 4 : 2;
  // A new card is watched closely. Afterwards each goes by its own rhythm, lest a whole set moves on one day.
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

/** What this very copy costs when a usual one of the card costs `usual`. */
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

/** How far the market is above or below a card's worth, as a logarithm. */
function moodOf(card: Card, day: number): number {
  const { id, set } = card;
  // A case is so many boxes, and a box so many packs: what a set is sold in gets dearer and cheaper together.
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
 * Now and then a card is suddenly in demand, or drops out of favour, and recovers slowly. More often a few odd sales
 * set its price for some days, and then it springs back.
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
  // Gone at the span's end, so that the next one starts from calm.
  const left = 1 - (shifted % span) / span;
  return strength * Math.min(1, since / 3) * Math.exp(-since / 45) * Math.min(1, left * 6);
}
