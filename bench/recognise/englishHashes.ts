import type { HashEntry } from '../../platform/vision/hashIndex';
import { publishedCards } from '../../server/catalog/cards/catalogue';
import { momentOf } from '../../server/catalog/moments';
import { cardFace } from '../../server/catalog/faces';
import { hashCard } from '../../server/catalog/pictures';

/** Adds the made-up English cards, so that there are more cards that could be named by mistake. */
export const englishHashes = (): HashEntry[] =>
  publishedCards(3, momentOf(Date.now()))
    .filter((card) => !card.sealed && card.hasPicture)
    .map((card) => ({ id: String(card.id), ...hashCard(cardFace(card)) }));
