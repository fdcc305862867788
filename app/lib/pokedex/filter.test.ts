/*
 * Runs the filter over the whole Pokédex, with species 19 as the only collected one, and compares
 * the names that come out.
 */
import { expect, test } from 'vitest';
import { countActiveFilters, DEFAULT_FILTERS, filterPokedexEntries, type PokedexFilters } from './filter';
import { getAllPokedex } from './species';

const found = (search: string, filters: Partial<PokedexFilters> = {}, isLoggedIn = true) =>
  filterPokedexEntries(
    getAllPokedex(),
    { ...DEFAULT_FILTERS, ...filters },
    search,
    new Set([19]),
    isLoggedIn,
  ).map(({ name }) => name);

// Letters and digits are matched apart, each from the beginning. "#0025" loses its leading zeros
// and becomes "25", which also begins Ho-Oh's 250. "0" keeps its one digit, and no number starts
// with that. "rattata" misses the Alolan form, whose name begins with another word.
test.each([
  ['pi 25', ['Pikachu']],
  ['#0025', expect.arrayContaining(['Pikachu', 'Ho-Oh'])],
  ['ピカ', ['Pikachu']],
  ['rattata', ['Rattata']],
  ['alolan rat', ['Alolan Rattata', 'Alolan Raticate']],
  ['mr. mime', ['Mr. Mime']],
  ['0', []],
])('"%s" finds names and numbers by their beginning', (search, names) => {
  expect(found(search)).toEqual(names);
});

test('blanks alone find everything', () => {
  expect(found('  ')).toHaveLength(getAllPokedex().length);
});

// Cases that leave out typeMode run with the default "OR". The collected set holds species
// numbers, so 19 covers the regional form too.
test.each<[string, Partial<PokedexFilters>, (names: string[]) => boolean]>([
  [
    'both of two types',
    { types: ['Fire', 'Flying'], typeMode: 'AND' },
    (names) => names.includes('Charizard') && !names.includes('Charmander'),
  ],
  [
    'any of two types',
    { types: ['Fire', 'Flying'] },
    (names) => names.includes('Charmander') && names.includes('Pidgey'),
  ],
  [
    'regional forms alone',
    { regions: ['Alolan'], types: ['Fire'] },
    (names) => names.every((name) => name.startsWith('Alolan ')),
  ],
  [
    'collected species with their forms',
    { collectionStatus: 'collected' },
    (names) => names.join() === 'Rattata,Alolan Rattata',
  ],
])('a choice keeps %s', (_, filters, isRight) => {
  expect(isRight(found('', filters))).toBe(true);
});

test('what is collected is no choice for somebody signed out', () => {
  const filters: PokedexFilters = {
    ...DEFAULT_FILTERS,
    types: ['Fire', 'Water'],
    generations: [1],
    collectionStatus: 'collected',
  };
  // Two types, one generation and the collection status make 4; signed out, the status drops out.
  expect([countActiveFilters(filters, true), countActiveFilters(filters, false)]).toEqual([4, 3]);
  expect(found('', { collectionStatus: 'collected' }, false)).toHaveLength(getAllPokedex().length);
});
