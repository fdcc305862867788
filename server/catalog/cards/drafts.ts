/** A card's content before it has a set, a number and a price. */
import type { Species } from '@formats/species';
import { Dice, seedOf } from '../dice.ts';
import { ARTISTS } from './content/artists.ts';
import { RARITIES, type RarityName } from './content/rarities.ts';
import type { Form } from './content/rules.ts';
import { SERIES, type SeriesPlan } from './content/series.ts';
import { SPECIAL_ENERGY, TRAINERS, TYPES, type OtherCard } from './content/trainers.ts';
import type { Card } from './model.ts';
import { energyOf, favour, namesOf, stageOf } from './pokemon.ts';

export interface Draft extends Pick<
  Card,
  'name' | 'japanese' | 'chinese' | 'dex' | 'types' | 'subtypes' | 'supertype' | 'hp'
> {
  rarity: RarityName;
  /** How popular the card's subject is, from 0 to 1. */
  favour: number;
  /** The number of a drawing that several sets of a series share. */
  drawing?: number;
}

const STAGES = ['Basic', 'Stage 1', 'Stage 2'];

export function pokemon(
  shown: Species[],
  form: Form,
  rarity: RarityName,
  year: number,
  owner?: [string, string, string],
): Draft {
  const species = shown[0]!;
  const stage = stageOf(species);
  const names = shown.map(namesOf);
  const [name, japanese, chinese] = [0, 1, 2].map((language) => {
    const together = names.map((each) => each[language]).join(language === 0 ? ' & ' : '&');
    return `${owner?.[language] ?? ''}${form.names[language]!.replace('{}', () => together)}`;
  }) as [string, string, string];
  const heavy = Math.min(40, Math.sqrt(species.weight) * 3);
  return {
    name,
    japanese,
    chinese,
    dex: shown.map(({ id }) => id),
    types: [energyOf(species, year)],
    subtypes: [
      ...(form.stage === 'none'
        ? []
        : [form.stage === 'basic' || shown.length > 1 ? 'Basic' : STAGES[stage]!]),
      ...(form.subtype ? [form.subtype] : []),
      ...(shown.length > 1 ? ['TAG TEAM'] : []),
    ],
    supertype: 'pokemon',
    hp: Math.round((40 + stage * 35 + heavy + form.hp + (year > 2012 ? 10 : 0)) / 10) * 10,
    rarity,
    favour: Math.max(...shown.map(favour)),
  };
}

/** Drafts a trainer or energy card. All sets of a series show the same drawing of it. */
export const other = (card: OtherCard, rarity: RarityName, series?: SeriesPlan): Draft => ({
  name: card.name,
  japanese: card.japanese,
  chinese: card.chinese,
  dex: [],
  types: [],
  subtypes: [card.kind],
  supertype: card.kind === 'Special Energy' ? 'energy' : 'trainer',
  rarity,
  // Some trainers are as popular as the best-loved Pokémon.
  favour: card.kind === 'Supporter' ? new Dice(seedOf(card.name)).roll() ** 2 * 0.8 : 0,
  drawing: series && sharedDrawing(series, card.name),
});

export const basicEnergy = (
  [type, japanese, chinese]: (typeof TYPES)[number],
  series?: SeriesPlan,
): Draft => ({
  name: `${type} Energy`,
  japanese: `基本${japanese}エネルギー`,
  chinese: `基本${chinese}能量`,
  dex: [],
  types: [type],
  subtypes: ['Basic Energy'],
  supertype: 'energy',
  rarity: 'Common',
  favour: 0,
  drawing: series && sharedDrawing(series, type),
});

/**
 * A number for the shared drawing. It is smaller than any card's id, since other drawings are numbered by the id of the
 * first card that shows them.
 */
const sharedDrawing = (series: SeriesPlan, name: string) =>
  (SERIES.indexOf(series) + 1) * 1000 + SHARED.indexOf(name);
const SHARED = [
  ...TYPES.map(([type]) => type),
  ...TRAINERS.map(({ name }) => name),
  ...SPECIAL_ENERGY.map(({ name }) => name),
] as string[];

/** Picks an artist, more often from the list's beginning. A few drawings have none. */
export const artistFor = (dice: Dice): string | null =>
  dice.chance(0.004) ? null : ARTISTS[Math.floor(dice.roll() ** 2.2 * ARTISTS.length)]!;

/** The usual price in US dollars of a card from that year. */
export function worthOf(
  { rarity, favour }: Pick<Draft, 'rarity' | 'favour'>,
  year: number,
  dice: Dice,
): number {
  const { price } = RARITIES[rarity];
  const age = 2026 - year;
  const wanted = Math.exp(favour * (price < 0.5 ? 2 : 3.1));
  // Early cards were played with: few are left in good condition.
  const scarce = age > 12 ? 1 + ((age - 12) / 5) ** 2 * (price < 0.5 ? 0.35 : 0.8) : 1;
  const luck = Math.exp((dice.roll() + dice.roll() + dice.roll() - 1.5) * 1.5);
  return price * wanted * scarce * luck;
}
