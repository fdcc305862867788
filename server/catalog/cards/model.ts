/** The cards, sealed products and sets of the made-up catalogue. */
import type { CategoryId } from '@formats/cardData';
import { DAY, dayNumber, dayOf, HOUR, SECOND, type Moment } from '../moments.ts';
import { Dice } from '../dice.ts';

export interface CardSet {
  id: number;
  category: CategoryId;
  /** The id of the series. */
  parent: number | null;
  name: string;
  code: string | null;
  abbreviation: string | null;
  kind: 'series' | 'expansion' | 'special' | 'promo' | 'deck' | 'collection';
  /** The day on which it appears, counted since the epoch. */
  day: number;
  /** The languages that the set is printed in; null when unknown. */
  languages: string[] | null;
  /** Composes the cards and sealed products when first called. They depend on nothing but the set. */
  items(): Card[];
}

export interface Card {
  /** A thousand times the set's id, plus the card's index in the set. */
  id: number;
  set: CardSet;
  name: string;
  /** The name in Japanese and in Chinese script. */
  japanese: string;
  chinese: string;
  number: string | null;
  rarity: string | null;
  artist: string | null;
  /** Pokédex ids. */
  dex: string[];
  sealed: boolean;
  printings: string[];
  /** The languages of the card, when it has fewer than its set. */
  languages?: string[];
  types: string[];
  subtypes: string[];
  /** The kind of card or sealed product. */
  supertype: string;
  hp?: number;
  /** The number of the drawing. Reprints have the same one: the id of the card that showed it first. */
  drawing: number;
  hasPicture: boolean;
  /** The usual price in US dollars in a calm market; null for cards that nobody trades. */
  worth: number | null;
  appears: Moment;
  /** When the artist and the rarity were added, for cards that were first entered without them. */
  completed?: Moment;
  /** When an entry made by mistake was taken out again. */
  removed?: Moment;
}

/** The hours of the day in which the catalogue changes. Each change has a moment of its own. */
export const CHANGES_START = 4 * HOUR;
export const CHANGES_END = CHANGES_START + HOUR / 2;

export const changeMoment = (day: number, id: number): Moment =>
  day * DAY +
  CHANGES_START +
  // Spreads the cards of a set over a second, and the sets over half an hour.
  (Math.floor(id / 1000) % 1700) * SECOND +
  (id % 1000) * 997;

export const setAppears = (set: CardSet): Moment => changeMoment(set.day, set.id * 1000);

export const yearOf = (day: number): number => new Date(day * 86_400_000).getUTCFullYear();

/** Sets come out on Fridays. */
export const fridayOf = (month: string, days: number): number => {
  const day = Math.round(dayNumber(`${month}-01`) + days);
  return day - ((day + 6) % 7);
};

/**
 * Adds a few irregularities that real catalogues have: facts that are entered later, and entries that are deleted
 * again.
 */
export function withMishaps(cards: Card[]): Card[] {
  const all = [...cards];
  for (const card of cards) {
    const dice = new Dice(card.id, 11);
    const later = (days: number) => changeMoment(dayOf(card.appears) + 2 + dice.below(days), card.id);
    if (dice.chance(0.02)) card.completed = later(40);
    if (dice.chance(0.004)) {
      all.push({ ...card, id: card.id + 500, removed: later(50), completed: undefined });
    }
  }
  return all;
}

/** Computes a value when it is first needed, and caches it (lazy initialisation). */
export const lazy = <Result>(make: () => Result): (() => Result) => {
  let made: Result | undefined;
  return () => (made ??= make());
};
