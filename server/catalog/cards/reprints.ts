/** Sets that reprint existing cards. */
import { Dice, sample } from '../dice.ts';
import type { Card, CardSet } from './model.ts';
import { reprintCard } from './print.ts';

export interface Reprint {
  cards: number;
  /** Whether the cards are numbered from 1, keep the number of their first print, or keep it with a letter added. */
  numbers: 'anew' | 'kept' | 'lettered';
  printings: string[];
  /** The price relative to that of the first print, which counts as 40 US dollars at most. */
  worth: number;
}

export function reprints(
  set: CardSet,
  from: CardSet[],
  { cards, numbers, printings, worth }: Reprint,
): Card[] {
  const sources = from.flatMap((source) => source.items()).filter((card) => !card.sealed && !card.removed);
  const chosen = sample(sources, cards, new Dice(set.id), (card) => (card.rarity === 'Common' ? 1 : 2));
  return chosen.map((card, index) => {
    const kept = numbers === 'lettered' ? (card.number?.replace(/\d+/, '$&a') ?? null) : card.number;
    return reprintCard(card, set, index + 1, {
      number: numbers === 'anew' ? `${index + 1}/${chosen.length}` : kept,
      rarity: numbers === 'anew' ? 'Promo' : card.rarity,
      printings,
      worth: card.worth && Math.min(card.worth, 40) * worth,
    });
  });
}
