/** Collects from the catalogue what a card's or set's picture is drawn from. */
import { setById } from './cards/catalogue.ts';
import type { Card, CardSet } from './cards/model.ts';
import type { CardFace, SealedFace, SetFace } from './pictures/index.ts';

export const setFace = (set: CardSet): SetFace & { series: string } => ({
  id: set.id,
  code: set.code ?? set.abbreviation ?? '',
  name: set.name,
  symbol: set.id,
  series: (set.parent && setById(set.parent)?.name) || '',
});

export const cardFace = (card: Card): CardFace => ({
  illustration: card.drawing,
  // The first print shows the unchanged drawing.
  variation: card.drawing === card.id ? 0 : card.id,
  name: card.name,
  kind: card.supertype as CardFace['kind'],
  types: card.types,
  stage: card.subtypes[0],
  hp: card.hp,
  number: card.number ?? undefined,
  rarity: card.rarity ?? undefined,
  artist: card.artist ?? undefined,
  set: setFace(card.set),
});

export const sealedFace = (card: Card): SealedFace => ({
  id: card.id,
  name: card.name,
  kind: card.supertype,
  set: setFace(card.set),
});
