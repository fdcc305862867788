/** The cards, sealed products and sets of the made-up catalogue. */
import type { CategoryId } from '@formats/cardData';
import { DAY, dayNumber, dayOf, HOUR, SECOND, type Moment } from '../moments.ts';
import { Dice } from '../dice.ts';

export interface CardSet {
  id: number;
  category: CategoryId;
  /** The series that it belongs to. */
  parent: number | null;
  name: string;
  code: string | null;
  abbreviation: string | null;
  kind: 'series' | 'expansion' | 'special' | 'promo' | 'deck' | 'collection';
  /** The day on which it appears, counted since the epoch. */
  day: number;
  /** What it is printed in, where that is known. */
  languages: string[] | null;
  /** Its cards and sealed products. They follow from the set alone. */
  items(): Card[];
}

export interface Card {
  /** A thousand times the set's, plus its place there. */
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
  /** What it is printed in, when that is less than its set. */
  languages?: string[];
  types: string[];
  subtypes: string[];
  /** For a sealed product its kind. */
  supertype: string;
  hp?: number;
  /** One drawing, one number: that of the card which showed it first. */
  drawing: number;
  hasPicture: boolean;
  /** What a usual copy costs in US dollars when its market is calm; nothing for cards that nobody trades. */
  worth: number | null;
  appears: Moment;
  /** When the source learnt the card's artist and rarity, for cards that came without. */
  completed?: Moment;
  /** When an entry made by mistake was taken out again. */
  removed?: Moment;
}

/** The source enters its changes before dawn, at a moment of its own for each. */
export const CHANGES_START = 4 * HOUR;
export const CHANGES_END = CHANGES_START + HOUR / 2;

export const changeMoment = (day: number, id: number): Moment =>
  day * DAY +
  CHANGES_START +
  // Cards of a set follow each other within a second, sets within the half hour.
  (Math.floor(id / 1000) % 1700) * SECOND +
  (id % 1000) * 997;

export const setAppears = (set: CardSet): Moment => changeMoment(set.day, set.id * 1000);

export const yearOf = (day: number): number => new Date(day * 86_400_000).getUTCFullYear();

/** Sets come out on Fridays. */
export const fridayOf = (month: string, days: number): number => {
  const day = Math.round(dayNumber(`${month}-01`) + days);
  return day - ((day + 6) % 7);
};

/** The things that happen to a few cards: facts that follow later, and entries that were a mistake. */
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

/** Puts work off until its result is first asked for. */
export const once = <Result>(make: () => Result): (() => Result) => {
  let made: Result | undefined;
  return () => (made ??= make());
};
