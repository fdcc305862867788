/**
 * The made-up catalogue. It follows from fixed seeds, so that every machine has the same; nothing of it is
 * stored. Sets compose their cards when somebody first asks for them.
 */
import type { CategoryId } from '@formats/cardData';
import type { Moment } from '../moments.ts';
import type { Pace } from '../pace.ts';
import { englishSets } from './english.ts';
import { once, setAppears, type Card, type CardSet } from './model.ts';
import { chineseSets, japaneseSets } from './recuts.ts';

const SETS: Record<CategoryId, () => CardSet[]> = { 3: englishSets, 85: japaneseSets, 1001: chineseSets };

const byId = once(() => new Map(Object.values(SETS).flatMap((sets) => sets().map((set) => [set.id, set]))));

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

/** The first look at a whole category takes a while, which others need not wait for. */
export async function composeCards(category: CategoryId, at: Moment, pace: Pace): Promise<void> {
  for (const set of publishedSets(category, at)) {
    set.items();
    if (pace.due) await pace.rest();
  }
}

export const isListed = (card: Card, at: Moment): boolean =>
  card.appears <= at && !(card.removed && card.removed <= at);
