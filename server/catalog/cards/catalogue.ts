/**
 * The made-up catalogue. It is generated from fixed seeds, so that it is the same on every machine, and never stored.
 * Sets compose their cards when these are first needed.
 */
import type { CategoryId } from '@formats/cardData';
import type { Moment } from '../moments.ts';
import type { Pace } from '../pace.ts';
import { englishSets } from './english.ts';
import { lazy, setAppears, type Card, type CardSet } from './model.ts';
import { chineseSets, japaneseSets } from './recuts.ts';

const SETS: Record<CategoryId, () => CardSet[]> = { 3: englishSets, 85: japaneseSets, 1001: chineseSets };

const byId = lazy(() => new Map(Object.values(SETS).flatMap((sets) => sets().map((set) => [set.id, set]))));

export const setsOf = (category: CategoryId): CardSet[] => SETS[category]();

export const setById = (id: number): CardSet | undefined => byId().get(id);

export const cardById = (id: number): Card | undefined =>
  setById(Math.floor(id / 1000))
    ?.items()
    .find((card) => card.id === id);

export const publishedSets = (category: CategoryId, at: Moment): CardSet[] =>
  setsOf(category).filter((set) => setAppears(set) <= at);

export const publishedCards = (category: CategoryId, at: Moment): Card[] =>
  publishedSets(category, at).flatMap((set) => set.items().filter((card) => isListed(card, at)));

/**
 * Composes a category's cards ahead of time, in small steps: doing it within the first request would block all others.
 */
export async function composeCards(category: CategoryId, at: Moment, pace: Pace): Promise<void> {
  for (const set of publishedSets(category, at)) {
    set.items();
    if (pace.due) await pace.rest();
  }
}

export const isListed = (card: Card, at: Moment): boolean =>
  card.appears <= at && !(card.removed && card.removed <= at);
