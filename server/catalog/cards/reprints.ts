/** Sets that bring known cards again. */
import { Dice, sample } from '../dice.ts';
import type { Card, CardSet } from './model.ts';
import { reprintCard } from './print.ts';

export interface Reprint {
  cards: number;
  /** Whether the set counts its cards anew, or keeps the numbers of their first print, perhaps with a letter. */
  numbers: 'anew' | 'kept' | 'lettered';
  printings: string[];
  /** Against the first print, which may be too dear to matter here. */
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
