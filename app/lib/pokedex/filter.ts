/** Which species the Pokédex shows, by what was chosen and typed. */
import { isRegionalForm, KNOWN_REGIONS, type PokedexEntry } from './species';

export type PokedexStatus = 'legendary' | 'mythical' | 'baby';

/** An entry passes when it fits every choice that was made. */
export interface PokedexFilters {
  readonly types: readonly string[];
  /** With "AND" an entry needs all chosen types. */
  readonly typeMode: 'OR' | 'AND';
  readonly generations: readonly number[];
  /** The first words of regional forms. The species themselves never pass. */
  readonly regions: readonly string[];
  readonly status: readonly PokedexStatus[];
  /** Only counts while somebody is signed in. */
  readonly collectionStatus: null | 'collected' | 'notCollected';
}

export const DEFAULT_FILTERS: PokedexFilters = {
  types: [],
  typeMode: 'OR',
  generations: [],
  regions: [],
  status: [],
  collectionStatus: null,
};

export const POKEDEX_STATUSES: readonly PokedexStatus[] = ['legendary', 'mythical', 'baby'];

const FLAGS = { legendary: 'isLegendary', mythical: 'isMythical', baby: 'isBaby' } as const;

export const statusesOf = (entry: PokedexEntry): PokedexStatus[] =>
  POKEDEX_STATUSES.filter((status) => entry[FLAGS[status]]);

export const countActiveFilters = (filters: PokedexFilters, isLoggedIn: boolean): number =>
  filters.types.length +
  filters.generations.length +
  filters.regions.length +
  filters.status.length +
  Number(isLoggedIn && filters.collectionStatus !== null);

export const hasActiveFilters = (filters: PokedexFilters, isLoggedIn: boolean): boolean =>
  countActiveFilters(filters, isLoggedIn) > 0;

export function filterPokedexEntries(
  entries: readonly PokedexEntry[],
  { types, typeMode, generations, regions, status, collectionStatus }: PokedexFilters,
  search: string,
  collected: ReadonlySet<number>,
  isLoggedIn: boolean,
): PokedexEntry[] {
  const matches = searchTest(search);
  return entries.filter((entry) => {
    if (
      regions.length &&
      !(isRegionalForm(entry.id) && regions.some((word) => entry.name.startsWith(`${word} `)))
    )
      return false;
    if (generations.length && !generations.includes(entry.generationId)) return false;
    const hasType = (type: string) => type === entry.typePrimary || type === entry.typeSecondary;
    if (types.length && !(typeMode === 'AND' ? types.every(hasType) : types.some(hasType))) return false;
    if (status.length && !status.some((word) => entry[FLAGS[word]])) return false;
    if (
      isLoggedIn &&
      collectionStatus &&
      collected.has(entry.speciesId) !== (collectionStatus === 'collected')
    )
      return false;
    return matches(entry);
  });
}

/** Letters are the beginning of a name, and digits that of a number: "pi 25" finds Pikachu. */
function searchTest(search: string): (entry: PokedexEntry) => boolean {
  const query = search.toLowerCase();
  const letters = query.replace(/[0-9#]/g, '').trim();
  const digits = query.replace(/[^0-9]/g, '');
  const number = digits.replace(/^0+(?=.)/, '');
  return ({ name, nameJapanese, dexNumber }) =>
    (!letters || name.toLowerCase().startsWith(letters) || nameJapanese.startsWith(letters)) &&
    (!digits || dexNumber.startsWith(number));
}

/** Takes a value out of a list, or adds it at the end. */
export const toggled = <Value>(list: readonly Value[], value: Value): readonly Value[] =>
  list.includes(value) ? list.filter((each) => each !== value) : [...list, value];

export const hasAllRegions = ({ regions }: PokedexFilters): boolean =>
  KNOWN_REGIONS.every((word) => regions.includes(word));
