/** The English catalogue: each series with its sets, promos and decks, and the sets that belong to no single series. */
import { dayNumber } from '../moments.ts';
import { Dice, sample } from '../dice.ts';
import { COLLECTIONS, MIXED_SERIES, type Collection } from './content/collections.ts';
import { SERIES, SERIES_END, type SeriesPlan } from './content/series.ts';
import { composeExpansion } from './expansions.ts';
import { fridayOf, lazy, withMishaps, type Card, type CardSet } from './model.ts';
import { FIRST_SET, reprintCard } from './print.ts';
import { jumboCards, promoCards } from './promos.ts';
import { reprints, type Reprint } from './reprints.ts';
import { sealedProducts } from './sealed.ts';
import { initials, setMaker, type SetFacts } from './sets.ts';

/** An expansion with the series it belongs to. */
export interface Expansion extends CardSet {
  plan: SeriesPlan;
}

/**
 * The list is built in a function because `makeSeries` and `yearlySets` are constants from further
 * down, which can't be read until the module has run past them.
 */
export const englishSets = lazy((): CardSet[] => [
  ...SERIES.flatMap(setsOfSeries),
  ...Object.values(MIXED_SERIES).map(({ id, name, first }) => makeSeries(id, name, dayNumber(first))),
  ...COLLECTIONS.flatMap(yearlySets),
  ...oddSets(),
]);

export const englishExpansions = lazy((): Expansion[] => SERIES.flatMap(expansionsOf));

/**
 * The callback gives the language codes for a year. Portuguese is there before 2003, missing from
 * 2003 to 2010 and back from 2011; Dutch ends with 2002 and Russian starts in 2013. So 2005 has
 * five languages and 2012 has six.
 */
const { makeSet, makeSeries } = setMaker(3, (year) => {
  if (year < 2003) return ['en', 'fr', 'de', 'it', 'es', 'pt', 'nl'];
  return ['en', 'fr', 'de', 'it', 'es', ...(year >= 2011 ? ['pt'] : []), ...(year >= 2013 ? ['ru'] : [])];
});

/**
 * Ids follow the position in `SERIES`, so a new series belongs at the end. There is room for 17:
 * an eighteenth would get 100018, the id of "Other".
 */
const seriesId = (index: number) => 100001 + index;
/**
 * A series ends on the first day of the month in which the next one starts; the last one ends at
 * `SERIES_END`.
 */
const endOf = (index: number) => dayNumber(`${SERIES[index + 1]?.from ?? SERIES_END}-01`);

function expansionsOf(plan: SeriesPlan, index: number): Expansion[] {
  // Set ids run on through all series. First Light has seven sets, so Long Road begins at 30008.
  // Adding a set anywhere but at the very end moves the ids of all later ones.
  const earlier = SERIES.slice(0, index).reduce((sum, { sets }) => sum + sets.length, 0);
  // Days between two sets, usually with a fraction. First Light spreads 762 days over seven sets,
  // so one comes about every 109 days.
  const pause = (endOf(index) - dayNumber(`${plan.from}-01`)) / plan.sets.length;
  return plan.sets.map((listed, place) => {
    const name = listed.replace(/^\**/, '');
    const facts: SetFacts = {
      id: earlier + place === 0 ? FIRST_SET : 30001 + earlier + place,
      parent: seriesId(index),
      name,
      code: `${plan.code}${String(place + 1).padStart(2, '0')}`,
      abbreviation: initials(name),
      kind: listed.startsWith('*') ? 'special' : 'expansion',
      day: fridayOf(plan.from, 12 + place * pause),
    };
    // The contents come from a callback that receives the set itself. It must not run while the
    // expansions are still being listed, since `oldestCards` asks for that same list.
    // `withMishaps` covers just the set's own cards, not the reprinted ones or the sealed
    // products.
    const set = makeSet(facts, (set) => [
      ...withMishaps(composeExpansion(set, plan, place)),
      ...(listed.startsWith('**') ? oldestCards(set) : []),
      ...sealedProducts(set),
    ]);
    // Adds the plan to the same object instead of a copy, so the set that the callback receives is
    // also the one that is listed.
    return Object.assign(set, { plan });
  });
}

/** The oldest cards for an anniversary set, behind its own ones and with their first numbers. */
function oldestCards(set: CardSet): Card[] {
  // Compares the plan objects themselves, which works because each expansion keeps the very entry
  // of `SERIES` it was made from.
  const oldest = englishExpansions().filter(({ plan }) => plan === SERIES[0]);
  const stars = oldest.flatMap((source) => source.items()).filter(({ rarity }) => rarity === 'Holo Rare');
  // Takes up to 25 cards, numbered from 401 to 425. The set's id goes into the seed, so each
  // anniversary set has its own draw. A card without a worth stays without one; otherwise the
  // reprint is worth a fifth, so 10 becomes 2.
  return sample(stars, 25, new Dice(set.id, 1)).map((card, index) =>
    reprintCard(card, set, 401 + index, {
      rarity: 'Classic Collection',
      printings: ['h'],
      worth: card.worth && card.worth * 0.2,
    }),
  );
}

/**
 * A series needs at least two sets: the promos take their day from the first and the trainer kit
 * takes its day from the second.
 */
function setsOfSeries(plan: SeriesPlan, index: number): CardSet[] {
  const own = englishExpansions().filter((set) => set.plan === plan);
  const { day } = own[0]!;
  const promos: SetFacts = {
    id: 31001 + index,
    parent: seriesId(index),
    name: `${plan.name} Promos`,
    code: `${plan.code}P`,
    abbreviation: `PR-${plan.code}`,
    kind: 'promo',
    day: day + 7,
  };
  return [
    makeSeries(seriesId(index), plan.name, day),
    ...own,
    makeSet(promos, (set) => withMishaps(promoCards(set, plan, endOf(index)))),
    ...decksOf(plan, index, own),
  ];
}

const KIT: Reprint = { cards: 30, numbers: 'anew', printings: ['n'], worth: 0.8 };
const DECKS: Reprint = { cards: 62, numbers: 'kept', printings: ['ch'], worth: 0.9 };

/** A series' starter decks, and two boxes of decks halfway through it and at its end. */
function decksOf(plan: SeriesPlan, index: number, own: Expansion[]): CardSet[] {
  const kit: SetFacts = {
    id: 32001 + index,
    parent: MIXED_SERIES.kits.id,
    name: `${plan.name} Trainer Kit`,
    code: `TK${plan.code}`,
    kind: 'deck',
    day: own[1]!.day + 21,
  };
  // The first box covers the first half of the sets, rounded up, and the second covers all of
  // them. With seven sets these are four and seven. Each box is named after its last set and comes
  // out on the same day. Two ids per series keep them apart: 32101 and 32102 for the first, 32103
  // and 32104 for the second.
  const boxes = [own.slice(0, Math.ceil(own.length / 2)), own].map((from, half) => {
    const last = from.at(-1)!;
    const facts: SetFacts = {
      id: 32101 + index * 2 + half,
      parent: MIXED_SERIES.other.id,
      name: `Battle Decks: ${last.name}`,
      code: `BD${plan.code}${half + 1}`,
      kind: 'deck',
      day: last.day,
    };
    return makeSet(facts, (set) => reprints(set, from, DECKS));
  });
  // Series whose kit would come out before the kits' first day have none. Ids still count by
  // series, so the skipped ones leave gaps.
  const isFirstKit = dayNumber(MIXED_SERIES.kits.first) <= kit.day;
  return isFirstKit ? [makeSet(kit, (set) => reprints(set, own.slice(0, 1), KIT)), ...boxes] : boxes;
}

/**
 * Counts 366 days to a year, so the window is never shorter than the calendar years. Sets released
 * on the day itself are left out.
 */
const expansionsBefore = (day: number, years: number) =>
  englishExpansions().filter((set) => set.day < day && set.day > day - years * 366);

/**
 * Makes one set for each year, both ends included. Ids count up from the collection's first, so
 * 33001 for 2011 leads to 33024 for 2034, and must stay below the first id of the next collection.
 */
const yearlySets = ({
  id,
  series,
  kind,
  years: [from, to],
  month,
  name,
  code,
  print,
}: Collection): CardSet[] =>
  Array.from({ length: to - from + 1 }, (_, index) => {
    const year = from + index;
    const day = fridayOf(`${year}-${month}`, 8);
    const facts = {
      id: id + index,
      parent: MIXED_SERIES[series].id,
      name: name(year),
      code: code(year),
      kind,
      day,
    };
    return makeSet(facts, (set) => reprints(set, expansionsBefore(day, 2), print));
  });

/** The id of this set. It is fixed, since shops and search queries refer to it. */
const JUMBO_SET = 1528;

function oddSets(): CardSet[] {
  const jumbo: SetFacts = {
    id: JUMBO_SET,
    parent: MIXED_SERIES.other.id,
    name: 'Jumbo Cards',
    code: null,
    kind: 'collection',
    day: fridayOf('2001-05', 0),
  };
  const blisters: SetFacts = {
    id: 33501,
    parent: null,
    name: 'Blister Exclusives',
    code: 'BLE',
    kind: 'collection',
    day: fridayOf('2020-01', 0),
  };
  const print: Reprint = { cards: 180, numbers: 'lettered', printings: ['ci'], worth: 1.6 };
  // The jumbo set is handed all expansions, even those released after its own day, while the
  // blisters draw on the twelve years before theirs.
  return [
    makeSet(jumbo, (set) => jumboCards(set, englishExpansions())),
    makeSet(blisters, (set) => reprints(set, expansionsBefore(set.day, 12), print)),
  ];
}
