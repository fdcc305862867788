/**
 * The made-up catalogue. It follows from fixed seeds, so that every machine has the same; nothing of it is
 * stored. Sets compose their cards when somebody first asks for them.
 */
import type { CategoryId } from '@formats/cardData';
import type { Card, CardSet } from './cards.ts';
import { englishSets, once } from './english.ts';
import type { Moment } from './moments.ts';
import { chineseSets, japaneseSets } from './recuts.ts';

const english = once(englishSets);

const SETS: Record<CategoryId, () => CardSet[]> = {
  3: once(() => english().sets),
  85: once(() => japaneseSets(english().expansions)),
  1001: once(() => chineseSets(english().expansions)),
};

const byId = once(() => new Map(Object.values(SETS).flatMap((sets) => sets().map((set) => [set.id, set]))));

export const setsOf = (category: CategoryId): CardSet[] => SETS[category]();

export const setById = (id: number): CardSet | undefined => byId().get(id);

export const cardById = (id: number): Card | undefined =>
  setById(Math.floor(id / 1000))
    ?.items()
    .find((card) => card.id === id);

export const isListed = (card: Card, at: Moment): boolean =>
  card.appears <= at && !(card.removed && card.removed <= at);
