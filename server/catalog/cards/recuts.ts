/** The Japanese and Chinese catalogues: the English cards in other sets, under other numbers and rarities. */
import type { CategoryId } from '@formats/cardData';
import { dayNumber } from '../moments.ts';
import { Dice } from '../dice.ts';
import { RARITIES, type RarityName } from './content/rarities.ts';
import { SERIES } from './content/series.ts';
import { setName } from './content/setNames.ts';
import { englishExpansions, type Expansion } from './english.ts';
import { changeMoment, lazy, withMishaps, yearOf, type Card, type CardSet } from './model.ts';
import { reprintCard } from './print.ts';
import { reprints, type Reprint } from './reprints.ts';
import { sealedProducts } from './sealed.ts';
import { initials, setMaker, type SetFacts } from './sets.ts';

interface Cut {
  category: CategoryId;
  /** The first ids for the language's series and sets. */
  series: number;
  /**
   * Sets count up from here across all series. Promo sets start 900 later and decks 950 later,
   * each plus the index of the series, so there is space for 900 sets and 50 series.
   */
  sets: number;
  promos: { id: number; name: string };
  decks: { id: number; name: string };
  /** How many days after the English cards they appear. */
  delay: number;
  /** Into how many sets the cards of an English set are divided. */
  parts(set: Expansion): number;
  /** The share of the English cards that is published at all. */
  share: number;
  languagesIn(year: number): string[] | null;
  /** Where this language's part of the list of set names begins. */
  names: number;
}

export const japaneseSets = lazy(() =>
  recut({
    category: 85,
    series: 100101,
    sets: 50001,
    promos: { id: 100116, name: 'Promos & Special' },
    decks: { id: 100117, name: 'Other' },
    delay: -77,
    // Each English expansion after the start of 2011 becomes two sets; special sets stay whole.
    parts: (set) => (set.day > dayNumber('2011-01-01') && set.kind === 'expansion' ? 2 : 1),
    share: 0.66,
    languagesIn: (year) => (year < 2018 ? ['ja', 'ko'] : ['ja', 'ko', 'zh-TW', 'th', 'id']),
    names: 0,
  }),
);

export const chineseSets = lazy(() =>
  recut({
    category: 1001,
    series: 100201,
    sets: 70001,
    promos: { id: 100217, name: 'Promos & Special' },
    decks: { id: 100216, name: 'Decks & Starter Sets' },
    delay: 540,
    // Zero parts leave an English set out, so a series with only older sets doesn't appear in this
    // catalogue at all.
    parts: (set) => (set.day > dayNumber('2020-12-01') ? 1 : 0),
    share: 0.76,
    languagesIn: () => null,
    names: 400,
  }),
);

const SOLD_IN = ['booster_pack', 'booster_box', 'case'];
/**
 * Numbering anew also turns the rarity into Promo. As `reprints` caps the first print's price at
 * 40 dollars, no deck card is worth more than 24.
 */
const DECK: Reprint = { cards: 60, numbers: 'anew', printings: ['n'], worth: 0.6 };

function recut(cut: Cut): CardSet[] {
  const { promos, decks } = cut;
  const { makeSet, makeSeries } = setMaker(cut.category, cut.languagesIn);
  // Shared by all series, because both the set ids and the positions in the list of names continue
  // from one series to the next. Changing the order or the number of parts therefore renames and
  // renumbers all later sets.
  let count = 0;
  const sets = SERIES.flatMap((plan, index): CardSet[] => {
    const parent = cut.series + index;
    // Compares plans by identity, so the English expansions must hold the very objects of SERIES.
    const pieces = englishExpansions()
      .filter((source) => source.plan === plan)
      .flatMap((source) =>
        Array.from({ length: cut.parts(source) }, (_, part) => ({ source, part, parts: cut.parts(source) })),
      );
    const own = pieces.map(({ source, part, parts }, place) => {
      const name = setName(cut.names + count);
      // The parts follow each other by 28 days: with a delay of -77, the first appears 77 days
      // before the English set and the second 49 days before it.
      const facts: SetFacts = {
        id: cut.sets + count++,
        parent,
        name,
        code: `${plan.code}${place + 1}`,
        abbreviation: initials(name),
        kind: source.kind,
        day: source.day + cut.delay + part * 28,
      };
      // Three ranges of ids share a set: cards from 1, the mistaken copies of `withMishaps` 500
      // above their card, and sealed products from 900. They stay apart as long as a set has fewer
      // than 400 cards.
      return makeSet(facts, (set) => [
        ...withMishaps(recutCards(set, source, part, parts, cut.share)),
        ...sealedProducts(set, SOLD_IN),
      ]);
    });
    const [first] = own;
    if (!first) return [];
    const { day } = first;
    const promo: SetFacts = {
      id: cut.sets + 900 + index,
      parent: promos.id,
      name: `${plan.name} Promos`,
      code: `${plan.code}-P`,
      kind: 'promo',
      day: day + 14,
    };
    const deck: SetFacts = {
      id: cut.sets + 950 + index,
      parent: decks.id,
      name: `Starter Decks: ${first.name}`,
      code: `${plan.code}SD`,
      kind: 'deck',
      day: day + 35,
    };
    // Promos draw on all sets of the series, but decks only on the first two, as `own` is in order
    // of publication within the plan.
    return [
      makeSeries(parent, plan.name, day),
      ...own,
      makeSet(promo, (set) => promoCards(set, own)),
      makeSet(deck, (set) => reprints(set, own.slice(0, 2), DECK)),
    ];
  });
  // The first entry is the series entry of the earliest plan that has sets. The two collecting
  // series for promos and decks start on its day, so at least one plan must yield a set.
  const start = sets[0]!.day;
  return [...sets, ...[promos, decks].map(({ id, name }) => makeSeries(id, name, start))];
}

function recutCards(set: CardSet, source: CardSet, part: number, parts: number, share: number): Card[] {
  const cards = source
    .items()
    .filter((card) => !card.sealed && !card.removed)
    .filter((card) => {
      // Seeded by the English card alone, so every part of a set rolls the same numbers: a card is
      // left out of all parts or lands in exactly one.
      const dice = new Dice(card.id, 31);
      return dice.chance(share) && dice.below(parts) === part;
    });
  // Cards of the pricier rarities follow the others and don't count towards the total: after 80
  // listed cards, the first of them is 081/080.
  const rare = (card: Card) => RARITIES[card.rarity as RarityName].price >= 2;
  const listed = cards.filter((card) => !rare(card));
  const total = String(listed.length).padStart(3, '0');
  return [...listed, ...cards.filter(rare)].map((card, index) => {
    const dice = new Dice(set.id, card.id);
    const printings = printingsOf(card, set, dice);
    // A card without a price keeps null, since `&&` stops there. The values given here replace
    // those that `reprintCard` copies from the English card.
    return reprintCard(card, set, index + 1, {
      rarity:
        set.category === 85 ? japaneseRarity(card, printings) : RARITIES[card.rarity as RarityName].chinese,
      number: `${String(index + 1).padStart(3, '0')}/${total}`,
      printings,
      worth: dice.chance(0.03) ? null : card.worth && card.worth * dice.between(0.45, 1.15),
    });
  });
}

/** Some kinds of cards have a rarity of their own in Japan. */
function japaneseRarity({ name, number, rarity, subtypes, supertype }: Card, printings: string[]): string {
  // The first match wins, so the traits of a card go before the general translation of its rarity
  // at the end.
  if (subtypes.includes('Level-Up')) return 'Rare Holo LV.X';
  if (subtypes.includes('Prime')) return 'Rare Holo LEGEND';
  if (subtypes.includes('TAG TEAM') && rarity === 'Ultra Rare') return 'Super Rare Holo';
  // The 'mh' printing comes from `printingsOf` below, for special sets before 2023 outside the
  // years 2002 to 2016. That is why the printings must be determined before the rarity.
  if (rarity === 'Common' && printings.includes('mh')) return 'Common Holo';
  if (name.startsWith('Gleaming')) return 'Shining';
  if (number?.startsWith('TG')) return rarity === 'Ultra Rare' ? 'Character Super Rare' : 'Character Rare';
  if (supertype === 'trainer' && rarity === 'Ultra Rare') return 'Trainer Rare';
  return RARITIES[rarity as RarityName].japanese;
}

function printingsOf(card: Card, set: CardSet, dice: Dice): string[] {
  // An English card without known printings stays without them here.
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
  // The kept numbers are only passing through, as the map below numbers the promos in order. They
  // appear nine days apart, so the one at index 10 comes 90 days after the set. The price is three
  // times that of the first print, capped at 40 dollars before.
  const cards = reprints(set, own, { cards: 110, numbers: 'kept', printings: ['h'], worth: 3 });
  return cards.map((card, index) => ({
    ...card,
    number: `${String(index + 1).padStart(3, '0')}/${set.code}`,
    rarity: 'Promo',
    appears: changeMoment(set.day + index * 9, card.id),
  }));
}
