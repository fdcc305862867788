/** The English catalogue: series by series its sets, and beside them what else is printed. */
import { changeMoment, fridayOf, withMishaps, yearOf, type Card, type CardSet } from './cards.ts';
import { FORMS, RULES } from './content/rules.ts';
import { SERIES, SERIES_END, type SeriesPlan } from './content/series.ts';
import { TRAINERS } from './content/trainers.ts';
import { other, pokemon, type Draft } from './drafts.ts';
import { composeExpansion, draftGuests, sample } from './expansions.ts';
import { dayNumber } from './moments.ts';
import { Dice } from './pictures/dice.ts';
import { FAMILIES, favour } from './pokemon.ts';
import { FIRST_SET, printCard, reprintCard } from './print.ts';
import { sealedProducts } from './sealed.ts';
import type { Species } from '@formats/species';

/** Series rows that the app lists behind all others. Two of them it knows by their number. */
export const OTHER = 100018;
const TRAINER_KITS = 100019;
const RESTAURANT_PROMOS = 100020;
const LEAGUE_PROMOS = 100021;
/** A set that shops and searches know by its number, like the very first one. */
const JUMBO = 1528;

/**
 * Calls `make` at the first use and keeps its result. A result of null or undefined isn't kept,
 * and neither is a failure: the next call tries again.
 */
export const once = <Result>(make: () => Result): (() => Result) => {
  let made: Result | undefined;
  return () => (made ??= make());
};

export const initials = (name: string): string =>
  name
    .replace(/[^\w\s]/g, '')
    .split(/\s+/)
    .map((word) => word[0])
    .join('')
    .toUpperCase();

/** An English expansion with the series it belongs to. */
export interface Expansion extends CardSet {
  plan: SeriesPlan;
}

/**
 * Lays out all rows at once but composes no cards, as each `items` waits for its first call. By
 * then `expansions` is complete, which the reprint sets rely on when they look for their sources.
 */
export function englishSets(): { sets: CardSet[]; expansions: Expansion[] } {
  // A set of 2002 has seven languages and one of 2005 has five. From 2011 on `pt` is back, and
  // from 2013 on `ru` joins it.
  const languages = (day: number) => {
    const year = yearOf(day);
    if (year < 2003) return ['en', 'fr', 'de', 'it', 'es', 'pt', 'nl'];
    return ['en', 'fr', 'de', 'it', 'es', ...(year >= 2011 ? ['pt'] : []), ...(year >= 2013 ? ['ru'] : [])];
  };
  const make = (set: Omit<CardSet, 'category' | 'languages' | 'items'>, items: (set: CardSet) => Card[]) => {
    const made: CardSet = {
      ...set,
      category: 3,
      languages: languages(set.day),
      items: once(() => items(made)),
    };
    return made;
  };

  const sets: CardSet[] = [];
  const expansions: Expansion[] = [];
  const seriesRow = (id: number, name: string, day: number) =>
    sets.push(
      make({ id, parent: null, name, code: null, abbreviation: null, kind: 'series', day }, () => []),
    );

  for (const [index, plan] of SERIES.entries()) {
    const start = dayNumber(`${plan.from}-01`);
    // A series lasts until the next one in the list begins, and the last one until `SERIES_END`,
    // so the list has to be in order of time.
    const end = dayNumber(`${SERIES[index + 1]?.from ?? SERIES_END}-01`);
    // These numbers run up towards `OTHER`. The 18th series would get 100018 and clash with it, so
    // the list has room for 17.
    const parent = 100001 + index;
    // Spreads the sets evenly over the series, starting 12 days in. Four sets in 400 days get the
    // offsets 12, 112, 212 and 312.
    const days = plan.sets.map((_, place) =>
      fridayOf(plan.from, 12 + (place * (end - start)) / plan.sets.length),
    );
    seriesRow(parent, plan.name, days[0]!);

    const own = plan.sets.map((listed, place): Expansion => {
      const name = listed.replace('*', '');
      // `expansions` grows only after this `map`, so its length counts the sets of earlier series.
      // If the first series has four sets, they get FIRST_SET, 30002, 30003 and 30004, and the
      // next series starts at 30005. A set put in the middle of the plans would renumber all that
      // follow, and their cards with them.
      const id = expansions.length === 0 && place === 0 ? FIRST_SET : 30001 + expansions.length + place;
      const set = make(
        {
          id,
          parent,
          name,
          code: `${plan.code}${String(place + 1).padStart(2, '0')}`,
          abbreviation: initials(name),
          kind: listed.startsWith('*') ? 'special' : 'expansion',
          day: days[place]!,
        },
        (set) => [...withMishaps(composeExpansion(set, plan, place)), ...sealedProducts(set)],
      );
      // Adds the plan to the very object that the `items` closure holds. A copy would leave that
      // closure with a set that has no plan.
      return Object.assign(set, { plan });
    });
    expansions.push(...own);
    sets.push(...own);

    const promos = make(
      {
        id: 31001 + index,
        parent,
        name: `${plan.name} Promos`,
        code: `${plan.code}P`,
        abbreviation: `PR-${plan.code}`,
        kind: 'promo',
        day: days[0]! + 7,
      },
      (set) => withMishaps(promoCards(set, plan, end)),
    );
    sets.push(promos);

    // Kits start with the fourth series. They are dated by its second set, so each series from
    // there on needs at least two.
    if (index > 2) {
      const [first, second] = sample(FAMILIES, 2, new Dice(index, 21)).map((family) => family[0]!.name);
      const kit = { parent: TRAINER_KITS, code: `TK${plan.code}`, abbreviation: 'TK', kind: 'deck' as const };
      sets.push(
        make(
          { ...kit, id: 32001 + index, name: `Trainer Kit: ${first} & ${second}`, day: days[1]! + 21 },
          (set) => reprints(set, own.slice(0, 1), 30, { numbered: true, printings: ['n'], worth: 0.8 }),
        ),
      );
    }
    for (const half of [0, 1]) {
      // The first deck draws on the first half of the series, rounded up, and the second on all of
      // it: with five sets, on three and then on five. Name and day come from the last set in
      // reach, so no source is newer than the deck.
      const from = own.slice(0, Math.ceil((own.length * (half + 1)) / 2));
      const deck = {
        parent: OTHER,
        code: `BD${plan.code}${half + 1}`,
        abbreviation: 'BD',
        kind: 'deck' as const,
      };
      sets.push(
        make(
          {
            ...deck,
            id: 32101 + index * 2 + half,
            name: `Battle Decks: ${from.at(-1)!.name}`,
            day: from.at(-1)!.day,
          },
          (set) => reprints(set, from, 62, { numbered: false, printings: ['ch'], worth: 0.9 }),
        ),
      );
    }
  }

  // Finds the expansions that came out before `day`, but not on it, and within the given years. A
  // year counts as 366 days, so leap years never make the span too short.
  const before = (day: number, years: number) =>
    expansions.filter((set) => set.day < day && set.day > day - years * 366);
  // Makes one reprint set for each year, with both ends included. The numbers count up from
  // `base`: 2011 to 2034 from 33001 gives 33001 to 33024. The bases lie 100 apart, so a run may
  // not exceed 100 years.
  const yearly = (
    base: number,
    years: [number, number],
    date: string,
    set: (year: number) => Pick<CardSet, 'parent' | 'name' | 'code' | 'kind'>,
    count: number,
    print: Reprint,
  ) => {
    for (let year = years[0]; year <= years[1]; year++) {
      const day = fridayOf(`${year}-${date}`, 8);
      sets.push(
        make({ ...set(year), id: base + year - years[0], abbreviation: null, day }, (made) =>
          reprints(made, before(day, 2), count, print),
        ),
      );
    }
  };

  seriesRow(OTHER, 'Other', dayNumber('1999-01-08'));
  seriesRow(TRAINER_KITS, 'Trainer Kits', dayNumber('2003-12-05'));
  seriesRow(RESTAURANT_PROMOS, "McDonald's Promos", dayNumber('2011-06-17'));
  seriesRow(LEAGUE_PROMOS, 'POP Series', dayNumber('2004-09-03'));
  yearly(
    33001,
    [2011, 2034],
    '06',
    (year) => ({
      parent: RESTAURANT_PROMOS,
      name: `McDonald's Collection ${year}`,
      code: `MCD${year % 100}`,
      kind: 'collection',
    }),
    12,
    { numbered: true, printings: ['n', 'h'], worth: 4 },
  );
  yearly(
    33101,
    [2004, 2012],
    '09',
    (year) => ({
      parent: LEAGUE_PROMOS,
      name: `POP Series ${year - 2003}`,
      code: `POP${year - 2003}`,
      kind: 'collection',
    }),
    17,
    { numbered: true, printings: ['n'], worth: 6 },
  );
  yearly(
    33201,
    [2004, 2034],
    '11',
    (year) => ({ parent: OTHER, name: `Championship Decks ${year}`, code: `CD${year % 100}`, kind: 'deck' }),
    156,
    { numbered: false, printings: ['n'], worth: 0.7 },
  );
  yearly(
    33301,
    [2020, 2034],
    '04',
    (year) => ({
      parent: OTHER,
      name: `Prize Pack ${year - 2019}`,
      code: `PP${year - 2019}`,
      kind: 'collection',
    }),
    150,
    { numbered: false, printings: ['stp'], worth: 1.5 },
  );
  yearly(
    33401,
    [2022, 2034],
    '11',
    (year) => ({
      parent: OTHER,
      name: `Holiday Calendar ${year}`,
      code: `HC${year % 100}`,
      kind: 'collection',
    }),
    24,
    { numbered: false, printings: ['stp'], worth: 5 },
  );
  const started = fridayOf('2001-05', 0);
  sets.push(
    make(
      {
        id: JUMBO,
        parent: OTHER,
        name: 'Jumbo Cards',
        code: null,
        abbreviation: 'JUM',
        kind: 'collection',
        day: started,
      },
      (set) => jumboCards(set, expansions),
    ),
    make(
      {
        id: 33501,
        // Belongs to no series at all.
        parent: null,
        name: 'Blister Exclusives',
        code: 'BLE',
        abbreviation: null,
        kind: 'collection',
        day: fridayOf('2008-03', 0),
      },
      (set) =>
        reprints(set, before(dayNumber('2020-01-01'), 12), 180, {
          numbered: false,
          printings: ['ci'],
          worth: 1.6,
        }),
    ),
  );
  return { sets, expansions };
}

interface Reprint {
  /** Whether the set counts its cards anew, or marks the numbers of the first print with a letter, or keeps them. */
  numbered: boolean | 'letter';
  printings: string[];
  /**
   * A factor on the worth of the source card, which counts for at most 40. With 0.8, a worth of 10
   * becomes 8 and one of 100 becomes 32.
   */
  worth: number;
}

/**
 * Fills a set with cards that others printed first, which composes those sets too. If fewer than
 * `count` cards qualify, the set is smaller, and numbers like `1/28` use the true size. With
 * 'letter', `12/90` becomes `12a/90`, and a missing number stays null.
 */
export function reprints(set: CardSet, from: CardSet[], count: number, print: Reprint): Card[] {
  const sources = from.flatMap((source) => source.items()).filter((card) => !card.sealed && !card.removed);
  // The set's id is the seed, so its choice is the same each time. Cards that aren't Common weigh
  // double, so they tend to be drawn and to stand further ahead.
  const liked = sample(sources, count, new Dice(set.id), (card) => (card.rarity === 'Common' ? 1 : 2));
  return liked.map((card, index) =>
    reprintCard(card, set, index + 1, {
      number:
        print.numbered === 'letter'
          ? (card.number?.replace(/\d+/, '$&a') ?? null)
          : print.numbered
            ? `${index + 1}/${liked.length}`
            : card.number,
      rarity: print.numbered === true ? 'Promo' : card.rarity,
      printings: print.printings,
      worth: card.worth && Math.min(card.worth, 40) * print.worth,
    }),
  );
}

/** Promos appear one by one for as long as their series runs. */
function promoCards(set: CardSet, plan: SeriesPlan, end: number): Card[] {
  // All choices for these promos come from this one sequence. One more roll, or two in another
  // order, changes every promo after it.
  const dice = new Dice(set.id);
  const year = yearOf(set.day);
  const pause = year < 2003 ? 24 : year < 2013 ? 14 : year < 2020 ? 7 : 3;
  // Admits a new generation every three years: only the first in 1999, the second from 2002, the
  // fifth from 2011.
  const species = FAMILIES.flat().filter(({ generationId }) => generationId <= 1 + (year - 1999) / 3);
  const special = RULES[plan.rules].inside.filter(({ form }) => form in FORMS && form !== 'plain');
  const cards: Card[] = [];
  // The step averages `pause` days. With a pause of 3 it is 1 plus 0 to 4, so 1 to 5 days, and
  // never 0, which keeps two promos off the same day.
  for (let day = set.day, place = 1; day < end; day += 1 + dice.below(2 * pause - 1), place++) {
    const draft = draftPromo();
    const number = year < 2010 ? String(place) : `${plan.code}${String(place).padStart(3, '0')}`;
    const printings = dice.pick([['h'], ['h'], ['n'], ['h', 'sta'], ['h', 'stp'], ['h', 'pcs']]);
    const card = printCard(set, place, draft, dice.chance(0.03) ? null : number);
    // Some were given away in one country only.
    const languages = dice.chance(0.06) ? [dice.pick(set.languages!)] : undefined;
    cards.push({ ...card, printings, languages, appears: changeMoment(day, card.id) });
  }
  return cards;

  // Draws again until a species is accepted. The 0.06 gives even the least favoured a chance, and
  // lets the recursion come to an end.
  function loved(): Species {
    const chosen = dice.pick(species);
    return dice.chance(0.06 + favour(chosen) ** 2) ? chosen : loved();
  }

  // About 6 of 100 promos are trainers, and 40 percent of the rest try a special form. If the
  // series has none, or no guest can be drafted, a plain card takes its place.
  function draftPromo(): Draft {
    if (dice.chance(0.06)) return other(dice.pick(TRAINERS), 'Promo');
    if (special.length > 0 && dice.chance(0.4)) {
      const [draft] = draftGuests(
        { ...dice.pick(special), rarity: 'Promo' },
        1,
        [loved(), loved()],
        year,
        dice,
      );
      if (draft) return draft;
    }
    return pokemon([loved()], FORMS.plain, 'Promo', year);
  }
}

/** Oversized prints of well-known cards. They bear no number, and most can't be told apart by printing. */
function jumboCards(set: CardSet, expansions: CardSet[]): Card[] {
  return expansions
    .filter(({ day }) => day >= set.day)
    .flatMap((source, index) => {
      const stars = source
        .items()
        .filter(({ rarity }) => rarity === 'Ultra Rare' || rarity === 'Double Rare');
      // Seeding with the source as well makes the choice from one expansion independent of all
      // others.
      return sample(stars, 2, new Dice(set.id, source.id)).map((card, each) => {
        // Each expansion has two places reserved, even if it has fewer stars: the third one gets 5
        // and 6. Card ids are the set's id times 1000 plus the place, so places must stay below
        // 1000.
        const place = index * 2 + each + 1;
        return reprintCard(card, set, place, {
          number: null,
          rarity: 'Promo',
          printings: [],
          worth: 3,
          appears: changeMoment(source.day + 30, set.id * 1000 + place),
        });
      });
    });
}
