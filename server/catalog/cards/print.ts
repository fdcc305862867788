/** Turns a draft into a card of a set, with number, printings and price. */
import { Dice } from '../dice.ts';
import type { RarityName } from './content/rarities.ts';
import { artistFor, worthOf, type Draft } from './drafts.ts';
import { changeMoment, yearOf, type Card, type CardSet } from './model.ts';

export function printCard(set: CardSet, place: number, draft: Draft, number: string | null): Card {
  const id = set.id * 1000 + place;
  const dice = new Dice(id, 3);
  const drawing = draft.drawing ?? id;
  const { rarity } = draft;
  // Written out, since tens of thousands of them are made: copying the rest of an object is far slower.
  return {
    id,
    set,
    name: draft.name,
    japanese: draft.japanese,
    chinese: draft.chinese,
    number,
    rarity,
    // All prints of a drawing name the same artist.
    artist: artistFor(new Dice(drawing, 5)),
    dex: draft.dex,
    sealed: false,
    printings: printingsOf(rarity, draft, set, dice),
    types: draft.types,
    subtypes: draft.subtypes,
    supertype: draft.supertype,
    hp: draft.hp,
    drawing,
    hasPicture: !dice.chance(0.005),
    worth: dice.chance(0.015) ? null : worthOf(draft, yearOf(set.day), dice),
    appears: changeMoment(set.day, id),
  };
}

/** Puts a card into another set, with the same drawing, name and artist. */
export function reprintCard(
  card: Card,
  set: CardSet,
  place: number,
  changes: Partial<Pick<Card, 'number' | 'rarity' | 'printings' | 'worth' | 'appears'>>,
): Card {
  const id = set.id * 1000 + place;
  return { ...card, id, set, appears: changeMoment(set.day, id), completed: undefined, ...changes };
}

const ORDINARY: RarityName[] = ['Common', 'Uncommon', 'Rare'];
const PATTERNS = ['fb', 'lb', 'db', 'qb', 'es', 'tr'];

function printingsOf(rarity: RarityName, draft: Draft, set: CardSet, dice: Dice): string[] {
  const year = yearOf(set.day);
  const ordinary = ORDINARY.includes(rarity);
  if (dice.chance(0.004)) return [];
  if (draft.subtypes[0] === 'Basic Energy' && ordinary) return ['n'];
  if (year < 2003) {
    const first = set.id === FIRST_SET;
    return ordinary ? ['n', 'fi', ...(first ? ['sh'] : [])] : ['h', 'fih', ...(first ? ['shh'] : [])];
  }
  if (!ordinary) return rarity === 'Holo Rare' ? ['h', 'rh'] : ['h'];
  if (year < 2023) return ['n', 'rh'];
  if (set.kind === 'special') return ['n', 'rh', 'pb', ...(draft.supertype === 'pokemon' ? ['mb'] : [])];
  const pattern = new Dice(set.id, 9).pick(PATTERNS);
  return dice.chance(0.3) ? ['n', 'rh', pattern] : ['n', 'rh'];
}

/** The id of the very first set. It is fixed, since shops and search queries refer to it. */
export const FIRST_SET = 604;
