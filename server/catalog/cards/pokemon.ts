/** Species as cards show them: evolution lines, names in three scripts, and energy types. */
import { readSpecies, type Species } from '@formats/species';
import { FAVOURITES } from './content/favourites.ts';
import chineseNames from './content/species.zh.txt?raw';

const REGIONS_IN_CHINESE: Record<string, string> = { a: '阿罗拉', g: '伽勒尔', h: '洗翠', p: '帕底亚' };

const all = readSpecies();
const byId = new Map(all.map((species) => [species.id, species]));
const chinese = chineseNames.trimEnd().split('\n');

export const namesOf = (species: Species): [string, string, string] => {
  const region = species.id.slice(String(species.speciesId).length);
  const inChinese = chinese[species.speciesId - 1]!;
  return [
    species.name,
    species.nameJapanese,
    region ? `${REGIONS_IN_CHINESE[region]}的${inChinese}` : inChinese,
  ];
};

/** Finds a species by its national number. */
export const speciesOfNumber = (number: number): Species | undefined => byId.get(String(number));

/** How much collectors love it, from 0 to 1. */
export const favour = (species: Species): number => FAVOURITES.get(species.name) ?? 0;

/** Species that evolve into each other, youngest first, without their regional forms. */
export const FAMILIES: Species[][] = (() => {
  const families = new Map<number, Species[]>();
  for (const species of all) {
    if (/\D$/.test(species.id)) continue;
    const family = families.get(species.evolutionChainId) ?? [];
    families.set(species.evolutionChainId, family);
    family.push(species);
  }
  return [...families.values()].map((family) => family.sort((a, b) => stageOf(a) - stageOf(b)));
})();

/** The evolution stage; 0 for a species that doesn't evolve from another. */
export function stageOf(species: Species): number {
  const parent = species.evolvesFromId ? byId.get(species.evolvesFromId)! : null;
  // Baby species were added later, so the next stage is still played as a basic card.
  return parent && !parent.isBaby ? stageOf(parent) + 1 : 0;
}

export const formOf = (species: Species, region: string): Species =>
  byId.get(`${species.id}${region}`) ?? species;

/** The first year of each region's forms on cards. */
const REGION_YEARS: Record<string, number> = { a: 2017, g: 2020, h: 2022, p: 2023 };

export const regionsOf = (family: Species[], year: number): string[] =>
  Object.keys(REGION_YEARS).filter(
    (region) => REGION_YEARS[region]! <= year && family.some((species) => byId.has(`${species.id}${region}`)),
  );

const ENERGY: Record<string, string> = {
  Grass: 'Grass',
  Bug: 'Grass',
  Fire: 'Fire',
  Water: 'Water',
  Ice: 'Water',
  Electric: 'Lightning',
  Psychic: 'Psychic',
  Ghost: 'Psychic',
  Fighting: 'Fighting',
  Rock: 'Fighting',
  Ground: 'Fighting',
  Dark: 'Darkness',
  Steel: 'Metal',
};

/** The energy type on a card of that year: the game's types and the species' types have changed over time. */
export function energyOf({ typePrimary, typeSecondary }: Species, year: number): string {
  const type =
    typePrimary === 'Normal' && typeSecondary && typeSecondary !== 'Flying' ? typeSecondary : typePrimary;
  if (type === 'Poison') return year < 2007 ? 'Grass' : year < 2020 ? 'Psychic' : 'Darkness';
  if (type === 'Fairy') return year >= 2013 && year < 2020 ? 'Fairy' : year < 2013 ? 'Colorless' : 'Psychic';
  if (type === 'Dragon') return year >= 2012 ? 'Dragon' : 'Colorless';
  if ((type === 'Dark' || type === 'Steel') && year < 2001) return 'Colorless';
  return ENERGY[type] ?? 'Colorless';
}
