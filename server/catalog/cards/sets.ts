/*
 * Turns the bare facts of a set into a full `CardSet` of one category, with languages that follow
 * from the year of its day. A series takes the same path, only without a parent or cards.
 */
import type { CategoryId } from '@formats/cardData';
import { lazy, yearOf, type Card, type CardSet } from './model.ts';

export type SetFacts = Omit<CardSet, 'category' | 'languages' | 'items' | 'abbreviation'> & {
  abbreviation?: string;
};

/** Creates a function that makes a category's sets. A set composes its cards when they are first needed. */
export function setMaker(category: CategoryId, languagesIn: (year: number) => string[] | null) {
  const makeSet = (facts: SetFacts, compose: (set: CardSet) => Card[]): CardSet => {
    // The closure under `items` names `set` itself, so it may run only after this assignment.
    const set: CardSet = {
      abbreviation: null,
      ...facts,
      category,
      languages: languagesIn(yearOf(facts.day)),
      items: lazy(() => compose(set)),
    };
    return set;
  };
  const makeSeries = (id: number, name: string, day: number): CardSet =>
    makeSet({ id, parent: null, name, code: null, kind: 'series', day }, () => []);
  return { makeSet, makeSeries };
}

export const initials = (name: string): string =>
  name
    .replace(/[^\w\s]/g, '')
    .split(/\s+/)
    .map((word) => word[0])
    .join('')
    .toUpperCase();
