/** The Japanese and Chinese catalogues: the English cards in other sets, under other numbers and rarities. */
import { changeMoment, withMishaps, yearOf, type Card, type CardSet } from './cards.ts';
import { RARITIES, type RarityName } from './content/rarities.ts';
import { SERIES } from './content/series.ts';
import { setName } from './content/setNames.ts';
import { initials, once, reprints, type Expansion } from './english.ts';
import { dayNumber } from './moments.ts';
import { Dice } from './pictures/dice.ts';
import { reprintCard } from './print.ts';
import { sealedProducts } from './sealed.ts';
import type { CategoryId } from '@formats/cardData';

interface Cut {
  category: CategoryId;
  /** The first number for its series, and for its sets. */
  series: number;
  /**
   * Ordinary sets count up from here, promo sets start 900 higher and decks 950 higher. The
   * numbers stay distinct only with fewer than 900 ordinary sets and at most 50 series.
   */
  sets: number;
  /** How many days after the English cards. */
  delay: number;
  /** Into how many sets the cards of an English one go. */
  parts(set: Expansion): number;
  /** How many of them come out at all. */
  share: number;
  /**
   * Sets before 2018 get the first two, later ones up to five. An empty list becomes null.
   */
  languages: string[];
  /**
   * Added to the running count before a name is looked up, so that the two catalogues start at
   * different places in the names.
   */
  names: number;
}

const JAPANESE: Cut = {
  category: 85,
  series: 100101,
  sets: 50001,
  delay: -77,
  // A second part comes out 28 days after the first, so 49 days before the English set.
  parts: (set) => (set.day > dayNumber('2011-01-01') && set.kind === 'expansion' ? 2 : 1),
  share: 0.66,
  languages: ['ja', 'ko', 'zh-TW', 'th', 'id'],
  names: 0,
};

const CHINESE: Cut = {
  category: 1001,
  series: 100201,
  sets: 70001,
  delay: 540,
  // With 0 parts a set is left out, and a series with no sets left is skipped altogether.
  parts: (set) => (set.day > dayNumber('2020-12-01') ? 1 : 0),
  share: 0.76,
  languages: [],
  names: 400,
};

/**
 * The order matters: promos first, then decks. Series are numbered from 100101 by their index, so
 * a sixteenth one would collide with 100116.
 */
export const japaneseSets = (expansions: Expansion[]): CardSet[] =>
  recut(expansions, JAPANESE, [
    { id: 100116, name: 'Promos & Special' },
    { id: 100117, name: 'Other' },
  ]);

export const chineseSets = (expansions: Expansion[]): CardSet[] =>
  recut(expansions, CHINESE, [
    { id: 100217, name: 'Promos & Special' },
    { id: 100216, name: 'Decks & Starter Sets' },
  ]);

/**
 * Goes through the series in order, makes the sets cut from each one's expansions, then adds the
 * series' own row, a promo set and a starter deck set. The two rows that hold all promos and decks
 * come last, as their day depends on the rest.
 */
function recut(
  expansions: Expansion[],
  cut: Cut,
  [promos, decks]: { id: number; name: string }[],
): CardSet[] {
  const { category } = cut;
  const sets: CardSet[] = [];
  // `items` receives the finished set, since the cards need its number, day and category.
  const add = (set: Omit<CardSet, 'category' | 'languages' | 'items'>, items: (set: CardSet) => Card[]) => {
    const made: CardSet = {
      ...set,
      category,
      languages: cut.languages.length > 0 ? cut.languages.slice(0, yearOf(set.day) < 2018 ? 2 : 5) : null,
      items: once(() => items(made)),
    };
    sets.push(made);
    return made;
  };
  const row = (id: number, name: string, day: number) =>
    add({ id, parent: null, name, code: null, abbreviation: null, kind: 'series', day }, () => []);

  // Runs on across all series, so a change to the parts of an early set renumbers and renames
  // every later one.
  let count = 0;
  for (const [index, plan] of SERIES.entries()) {
    const parent = cut.series + index;
    const own: CardSet[] = [];
    for (const source of expansions.filter((set) => set.plan === plan)) {
      const parts = cut.parts(source);
      for (let part = 0; part < parts; part++) {
        const name = setName(cut.names + count);
        own.push(
          add(
            {
              id: cut.sets + count++,
              parent,
              name,
              code: `${plan.code}${own.length + 1}${parts > 1 ? 'ab'[part] : ''}`,
              abbreviation: initials(name),
              kind: source.kind,
              day: source.day + cut.delay + part * 28,
            },
            (set) => [
              ...withMishaps(recutCards(set, source, part, parts, cut.share)),
              ...sealedProducts(set, ['booster_pack', 'booster_box', 'case']),
            ],
          ),
        );
      }
    }
    if (own.length === 0) continue;
    // The sets above already refer to this row, whose number follows from the index alone.
    row(parent, plan.name, own[0]!.day);
    const { day } = own[0]!;
    add(
      {
        id: cut.sets + 900 + index,
        parent: promos!.id,
        name: `${plan.name} Promos`,
        code: `${plan.code}-P`,
        abbreviation: null,
        kind: 'promo',
        day: day + 14,
      },
      (set) => promoCards(set, own),
    );
    add(
      {
        id: cut.sets + 950 + index,
        parent: decks!.id,
        name: `Starter Decks: ${own[0]!.name}`,
        code: `${plan.code}SD`,
        abbreviation: null,
        kind: 'deck',
        day: day + 35,
      },
      (set) => reprints(set, own.slice(0, 2), 60, { numbered: true, printings: ['n'], worth: 0.6 }),
    );
  }
  // Taken before the two rows are added, so they get the day of the earliest set.
  const first = Math.min(...sets.map(({ day }) => day));
  row(promos!.id, promos!.name, first);
  row(decks!.id, decks!.name, first);
  return sets;
}

function recutCards(set: CardSet, source: CardSet, part: number, parts: number, share: number): Card[] {
  const cards = source
    .items()
    .filter((card) => !card.sealed && !card.removed)
    .filter((card) => {
      // Seeded by the card alone, so each part of a set repeats the same throws and a card lands
      // in one part or in none. With a share of 0.66 and two parts, each gets about a third of the
      // cards.
      const dice = new Dice(card.id, 31);
      return dice.chance(share) && dice.below(parts) === part;
    });
  const rare = (card: Card) => RARITIES[card.rarity as RarityName].price >= 2;
  const listed = cards.filter((card) => !rare(card));
  // Counts only the cards that aren't rare. The rare ones follow them and are numbered past the
  // total: after 120 others, the first is 121/120.
  const total = String(listed.length).padStart(3, '0');
  return [...listed, ...cards.filter(rare)].map((card, index) => {
    // `printingsOf` may use a throw before the worth is thrown, so the order of these properties
    // affects the worth.
    const dice = new Dice(set.id, card.id);
    return reprintCard(card, set, index + 1, {
      rarity: RARITIES[card.rarity as RarityName][set.category === 85 ? 'japanese' : 'chinese'],
      number: `${String(index + 1).padStart(3, '0')}/${total}`,
      printings: printingsOf(card, set, dice),
      worth: dice.chance(0.03) ? null : card.worth && card.worth * dice.between(0.45, 1.15),
    });
  });
}

function printingsOf(card: Card, set: CardSet, dice: Dice): string[] {
  // Cards without printings stay without them.
  if (card.printings.length === 0) return [];
  const plain = RARITIES[card.rarity as RarityName].price < 0.5;
  const year = yearOf(set.day);
  if (set.category === 85 && year >= 2002 && year < 2017) return plain ? ['n', 'fi'] : ['h', 'fih'];
  if (!plain) return ['h'];
  if (set.kind !== 'special') return ['n'];
  return year >= 2023 ? ['n', 'pb', ...(dice.chance(0.5) ? ['mb'] : [])] : ['n', 'mh'];
}

/** A promo every fortnight or so. */
function promoCards(set: CardSet, own: CardSet[]): Card[] {
  const cards = reprints(set, own, 110, { numbered: false, printings: ['h'], worth: 3 });
  // Replaces the number, rarity and day that `reprints` gave, on copies of its cards. Each card's
  // day is nine after that of the one before.
  return cards.map((card, index) => ({
    ...card,
    number: `${String(index + 1).padStart(3, '0')}/${set.code}`,
    rarity: 'Promo',
    appears: changeMoment(set.day + index * 9, card.id),
  }));
}
