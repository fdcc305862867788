/** Promo sets, which grow card by card for years. */
import type { Species } from '@formats/species';
import { Dice, sample } from '../dice.ts';
import { FORMS, RULES } from './content/rules.ts';
import type { SeriesPlan } from './content/series.ts';
import { TRAINERS } from './content/trainers.ts';
import { other, pokemon, type Draft } from './drafts.ts';
import { draftGuests } from './expansions.ts';
import { changeMoment, yearOf, type Card, type CardSet } from './model.ts';
import { FAMILIES, favour } from './pokemon.ts';
import { printCard, reprintCard } from './print.ts';

/** Promos appear for as long as their series runs. */
export function promoCards(set: CardSet, plan: SeriesPlan, end: number): Card[] {
  const dice = new Dice(set.id);
  const year = yearOf(set.day);
  const pause = year < 2003 ? 24 : year < 2013 ? 14 : year < 2020 ? 7 : 3;
  // Allows one more generation for every three years after 1999: a set from 2005 shows generations
  // 1 to 3. The year is that of the set's first day, so the pool doesn't grow while the set runs.
  const species = FAMILIES.flat().filter(({ generationId }) => generationId <= 1 + (year - 1999) / 3);
  const cards: Card[] = [];
  // The gap is 1 to 2 × pause - 1 days, so it averages `pause`: with 24, it is 1 to 47 days. `end`
  // itself is excluded.
  for (let day = set.day, place = 1; day < end; day += 1 + dice.below(2 * pause - 1), place++) {
    const number = year < 2010 ? String(place) : `${plan.code}${String(place).padStart(3, '0')}`;
    const draft = draftPromo(plan, species, year, dice);
    const card = printCard(set, place, draft, dice.chance(0.03) ? null : number);
    const printings = dice.pick([['h'], ['h'], ['n'], ['h', 'sta'], ['h', 'stp'], ['h', 'pcs']]);
    // Some promos were given away in one country only.
    const languages = dice.chance(0.06) ? [dice.pick(set.languages!)] : undefined;
    // Replaces the moment from `printCard`, which would let all promos appear on the set's first
    // day.
    cards.push({ ...card, printings, languages, appears: changeMoment(day, card.id) });
  }
  return cards;
}

function draftPromo(plan: SeriesPlan, species: Species[], year: number, dice: Dice): Draft {
  if (dice.chance(0.06)) return other(dice.pick(TRAINERS), 'Promo');
  const shown = pickLoved(species, dice);
  const special = RULES[plan.rules].inside.filter(({ form }) => form in FORMS && form !== 'plain');
  // `draftGuests` returns nothing when the species still evolves and the form needs a fully
  // evolved one. The plain card below then takes its place.
  const [draft] =
    special.length > 0 && dice.chance(0.4)
      ? draftGuests({ form: dice.pick(special).form, rarity: 'Promo' }, 1, { species: [shown], year, dice })
      : [];
  return draft ?? pokemon([shown], FORMS.plain, 'Promo', year);
}

function pickLoved(species: Species[], dice: Dice): Species {
  const chosen = dice.pick(species);
  // Draws again until a species is accepted: a favour of 0 passes 6% of the time, 0.5 passes 31%,
  // and 1 always passes.
  return dice.chance(0.06 + favour(chosen) ** 2) ? chosen : pickLoved(species, dice);
}

/** Oversized prints of each set's most popular cards. They have neither numbers nor printings. */
export const jumboCards = (set: CardSet, expansions: CardSet[]): Card[] =>
  expansions
    .filter(({ day }) => day >= set.day)
    .flatMap((source, index) => {
      const stars = source
        .items()
        .filter(({ rarity }) => rarity === 'Ultra Rare' || rarity === 'Double Rare');
      return sample(stars, 2, new Dice(set.id, source.id)).map((card, each) => {
        // Reserves two places per expansion, even if it has fewer stars: the fourth one gets 7 and
        // 8. Ids therefore depend on the order of the expansions.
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
