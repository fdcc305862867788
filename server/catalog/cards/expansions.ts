/** Composes the cards of an English expansion. */
import type { Species } from '@formats/species';
import { Dice, sample } from '../dice.ts';
import type { RarityName } from './content/rarities.ts';
import { FORMS, RULES, type Guests } from './content/rules.ts';
import type { SeriesPlan } from './content/series.ts';
import { ACES, SPECIAL_ENERGY, TRAINERS, TYPES } from './content/trainers.ts';
import { basicEnergy, other, pokemon, type Draft } from './drafts.ts';
import { yearOf, type Card, type CardSet } from './model.ts';
import { FAMILIES, favour, formOf, regionsOf, stageOf } from './pokemon.ts';
import { printCard } from './print.ts';

/** The first year of each generation of species on cards. */
const GENERATIONS = [1999, 2001, 2003, 2007, 2011, 2013, 2017, 2020, 2023];

/**
 * Each entry holds the owner's name in English, Japanese and Chinese. The English form ends in a
 * space, while the other two join the species name without one.
 */
const OWNERS: [string, string, string][] = [
  ["Marit's ", 'マリットの', '玛丽特的'],
  ["Benno's ", 'ベンノの', '本诺的'],
  ["Tilda's ", 'ティルダの', '蒂尔达的'],
  ["Captain Corvo's ", 'コルボ船長の', '科沃船长的'],
];

/** `place` is the set's index in its series. */
export function composeExpansion(set: CardSet, plan: SeriesPlan, place: number): Card[] {
  // Trainers, energy, Pokémon, guests and the gallery share this one dice object and draw from it
  // in turn, so adding or moving a draw changes every later choice in the set.
  const dice = new Dice(set.id);
  const year = yearOf(set.day);
  const rules = RULES[plan.rules];
  // A plan size of 100 gives a special set 43 to 48 cards (100 × 0.45 × 0.96 to 1.06), and other
  // sets 96 to 106.
  const size = Math.round(plan.size * (set.kind === 'special' ? 0.45 : 1) * dice.between(0.96, 1.06));
  const count = (share: number) => Math.max(1, Math.round(size * share));

  const trainers = sample(TRAINERS, count(year < 2003 ? 0.12 : 0.17), dice).map((card) =>
    other(card, dice.chance(0.1) ? 'Rare' : 'Uncommon', plan),
  );
  const energy = sample(SPECIAL_ENERGY, 2, dice).map((card) => other(card, 'Uncommon', plan));
  // Only the first set of a series has basic energy. It takes the leading entries of TYPES, so the
  // order of that list decides which types are left out before 2001.
  if (place === 0) energy.push(...TYPES.slice(0, year < 2001 ? 6 : 8).map((type) => basicEnergy(type, plan)));
  // Counts the guests with the same `count` that `invite` uses, so that the ordinary Pokémon leave
  // them enough room. Guests from `rules.beyond` take no room, since they come on top of the size.
  const guestCount = rules.inside.reduce((sum, { share }) => sum + count(share), 0);
  const owned = plan.rules === 'plain' && place > 4;
  const room = size - trainers.length - energy.length - guestCount;
  const ordinary = ordinaryPokemon(room, year, { owned, small: set.kind === 'special' }, dice);

  // Guests and gallery cards are chosen from the species that already have an ordinary card here,
  // so the ordinary Pokémon must be drafted first.
  const species = ordinary.map((each) => each.species);
  const setting = { species, year, dice };
  const invite = (guests: Guests) => draftGuests(guests, count(guests.share), setting);
  const listed = [
    ...ordinary.map(({ draft }) => draft),
    ...rules.inside.flatMap(invite),
    ...trainers,
    ...energy,
  ].sort(inSetOrder);
  // Appended after the sort and left out of the printed total: with 100 listed cards, the first of
  // these is 101/100. From 2020 on, numbers have three digits, as in 007/100.
  const numbered = [...listed, ...rules.beyond.flatMap(invite)];
  const digits = year < 2020 ? 1 : 3;
  const padded = (number: number) => String(number).padStart(digits, '0');
  const cards = numbered.map((draft, index) =>
    printCard(set, index + 1, draft, `${padded(index + 1)}/${padded(listed.length)}`),
  );
  return [...cards, ...gallery(set, plan, cards.length, setting)];
}

interface Ordinary {
  species: Species;
  draft: Draft;
}

function ordinaryPokemon(
  room: number,
  year: number,
  { owned, small }: { owned: boolean; small: boolean },
  dice: Dice,
): Ordinary[] {
  // Works because generations are numbered from 1: for 2010, four first years have passed, so
  // generations 1 to 4 are allowed.
  const newest = GENERATIONS.filter((first) => first <= year).length;
  // Filters within each family, so an old species stays when its later relative is still to come.
  // Emptied families must go, because `weight` reads the first member.
  const families = FAMILIES.map((family) =>
    family.filter(({ generationId }) => generationId <= newest),
  ).filter((family) => family.length > 0);
  const drafts: Ordinary[] = [];
  // Small sets prefer new species and regional forms, since some of these would get no card otherwise.
  const weight = (family: Species[]) =>
    (1 + 4 * Math.max(...family.map(favour))) *
    (family[0]!.generationId === newest ? (small ? 4 : 1.8) : 1) *
    (small && regionsOf(family, year).length > 0 ? 8 : 1);
  // Asks for all families, so the weight decides only their order, and those that come after the
  // room is filled get no card. In a small set, a family of the newest generation with a regional
  // form and a favour of 1 weighs 5 × 4 × 8 = 160, against 1 for an old, unloved one.
  for (const family of sample(families, families.length, dice, weight)) {
    const regions = regionsOf(family, year);
    // Chosen once per family, so that its evolution line stays in one region. Members without a
    // form there fall back to their usual one.
    const region = regions.length > 0 && dice.chance(small ? 0.9 : 0.35) ? dice.pick(regions) : undefined;
    for (const member of family) {
      if (member.isBaby && !dice.chance(0.4)) continue;
      const species = region ? formOf(member, region) : member;
      const owner = owned && dice.chance(0.3) ? dice.pick(OWNERS) : undefined;
      const copies = favour(member) > 0.5 && dice.chance(0.3) ? 2 : 1;
      for (let copy = 0; copy < copies; copy++) {
        // Checked before each card, so a room of zero or less gives no cards. The last family may
        // be cut off before its later stages.
        if (drafts.length >= room) return drafts;
        const rarity = ordinaryRarity(species, dice);
        drafts.push({ species, draft: pokemon([species], FORMS.plain, rarity, year, owner) });
      }
    }
  }
  return drafts;
}

/**
 * Rarity rises with the evolution stage. Legendary and mythical species are tested first, as the
 * later rules could make them common.
 */
function ordinaryRarity(species: Species, dice: Dice): RarityName {
  if (species.isLegendary || species.isMythical) return 'Holo Rare';
  if (species.evolvesToIds) return stageOf(species) > 0 || dice.chance(0.12) ? 'Uncommon' : 'Common';
  if (stageOf(species) > 0) return dice.chance(0.45) ? 'Holo Rare' : 'Rare';
  // Species without any evolution. Listing Uncommon twice gives it two chances in five.
  return dice.pick(['Common', 'Uncommon', 'Uncommon', 'Rare', 'Holo Rare']);
}

/** The pool that a set's special cards are chosen from. */
interface Setting {
  /**
   * May contain a species twice, when it has two ordinary cards; `draftGuests` removes the
   * repeats.
   */
  species: Species[];
  year: number;
  dice: Dice;
}

export function draftGuests(
  { form, rarity }: Pick<Guests, 'form' | 'rarity'>,
  count: number,
  { species, year, dice }: Setting,
): Draft[] {
  if (form === 'ace') return sample(ACES, count, dice).map((card) => other(card, rarity));
  if (form === 'energy') return sample(TYPES, count, dice).map((type) => ({ ...basicEnergy(type), rarity }));
  if (form === 'Supporter' || form === 'Item') {
    const kind = TRAINERS.filter((card) => card.kind === form);
    return sample(kind, count, dice).map((card) => other(card, rarity));
  }
  // Special forms go only to species that evolve no further, so the result can be empty when the
  // pool is a single species, as it is for promos.
  const grown = [...new Set(species)].filter(({ evolvesToIds }) => form === 'plain' || !evolvesToIds);
  const wanted = sample(grown, form === 'pair' ? count * 2 : count, dice, (each) => 1 + 6 * favour(each));
  if (form !== 'pair') return wanted.map((each) => pokemon([each], FORMS[form], rarity, year));
  // Pairs the ends inwards: of six species, the first joins the sixth and the second the fifth.
  // With an odd number, `slice` rounds down and the middle one is dropped, so no species is paired
  // with itself.
  return wanted
    .slice(0, wanted.length / 2)
    .map((each, index) => pokemon([each, wanted.at(-1 - index)!], FORMS.GX, rarity, year));
}

/** A subset with a numbering of its own. */
function gallery(set: CardSet, plan: SeriesPlan, after: number, setting: Setting): Card[] {
  // Tested before the other kind of gallery, so a special set under the giant rules gets the SV
  // numbering and not TG.
  const vault = set.kind === 'special' && ['pair', 'giant', 'modern'].includes(plan.rules);
  if (!vault && plan.rules !== 'giant') return [];
  const [prefix, digits, size, rarities]: [string, number, number, RarityName[]] = vault
    ? ['SV', 3, 70, ['Shiny Rare', 'Shiny Holo Rare', 'Shiny Ultra Rare']]
    : ['TG', 2, 30, ['Illustration Rare', 'Ultra Rare']];
  const number = (each: number) => `${prefix}${String(each).padStart(digits, '0')}`;
  // Each rarity gets an equal part: 70 / 3 rounds to 23, which makes 69 cards, and 30 / 2 makes
  // 30. Each draws from the whole pool, so a species can appear once per rarity.
  const drafts = rarities.flatMap((rarity) =>
    draftGuests({ form: 'plain', rarity }, Math.round(size / rarities.length), setting),
  );
  return drafts.map((draft, index) =>
    printCard(
      set,
      after + index + 1,
      draft,
      vault ? number(index + 1) : `${number(index + 1)}/${number(drafts.length)}`,
    ),
  );
}

const SUPERTYPES = ['pokemon', 'trainer', 'energy'];
const TYPE_ORDER: string[] = TYPES.map(([type]) => type);

/** Pokémon by type and family, then trainers by name, then energy. */
function inSetOrder(a: Draft, b: Draft): number {
  // A difference of zero passes the decision on to the next key. A missing or unreadable Pokédex
  // number counts as 0, and `parseInt` ignores a region's letter after the digits.
  return (
    SUPERTYPES.indexOf(a.supertype) - SUPERTYPES.indexOf(b.supertype) ||
    TYPE_ORDER.indexOf(a.types[0]!) - TYPE_ORDER.indexOf(b.types[0]!) ||
    (parseInt(a.dex[0] ?? '0', 10) || 0) - (parseInt(b.dex[0] ?? '0', 10) || 0) ||
    (a.name < b.name ? -1 : 1)
  );
}
