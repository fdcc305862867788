/*
 * Checks lookups, families, id parsing and card order against the full species table, so the
 * expected names and ids rest on its data.
 */
import { expect, test } from 'vitest';
import {
  compareDexIds,
  dexIdsForSpecies,
  getEvolutionChain,
  getEvolutions,
  getPokedexByGeneration,
  getPokedexById,
  isRegionalForm,
  speciesNumbers,
  speciesOfDexId,
} from './species';

const entry = (id: string) => getPokedexById().get(id)!;

test('a species is known with its facts', () => {
  expect(entry('19a')).toMatchObject({
    speciesId: 19,
    dexNumber: '19',
    name: 'Alolan Rattata',
    typePrimary: 'Dark',
    typeSecondary: 'Normal',
    height: 0.3,
    weight: 3.8,
    generationId: 1,
    color: 'purple',
  });
});

// A family is listed level by level from its root: 43 leads to 44, and that to 45 and 182.
// Starting from a regional id, only regional forms are taken in on the way down.
test.each([
  ['20a', ['19a', '20a']],
  ['44', ['43', '44', '45', '182']],
  ['26a', ['26a']],
  ['26', ['172', '25', '26']],
])('the family of %s', (id, family) =>
  expect(getEvolutionChain(entry(id)).map((member) => member.id)).toEqual(family),
);

test('a family with a broken or endless line still ends', () => {
  // The spread makes a copy, so the shared table keeps its own entry. The unknown parent ends the
  // climb at once, and 26 becomes its own root.
  const lost = { ...entry('26'), evolvesFromId: '9999' };
  expect(getEvolutionChain(lost).map(({ id }) => id)).toEqual(['26']);
});

test('evolutions are told for a card with one known Pokémon', () => {
  expect(getEvolutions(['26'])).toMatchObject({ from: { name: 'Pikachu' }, to: [] });
  expect(getEvolutions(['52'])!.to.map(({ id }) => id)).toEqual(['53', '863']);
  expect([getEvolutions([]), getEvolutions(['25', '26']), getEvolutions(['25x'])]).toEqual([
    null,
    null,
    null,
  ]);
});

test('ids name their species', () => {
  // Parsing stops at the first character that is no digit, so "025" is 25; "0" is refused because
  // a number must be above zero.
  expect(['26a', '52z', '025', '', 'x', '0'].map(speciesOfDexId)).toEqual([26, 52, 25, null, null, null]);
  expect(speciesNumbers(['26a', '26', 'x', '25'])).toEqual([26, 25]);
  expect(['26a', '26', '26A'].map(isRegionalForm)).toEqual([true, false, false]);
  // The push must not reach the list that is kept for later calls.
  dexIdsForSpecies(52).push('changed');
  expect([dexIdsForSpecies(52), dexIdsForSpecies(5000)]).toEqual([['52', '52a', '52g'], []]);
});

test('cards stand in Pokédex order, those without an id last', () => {
  // Each number spans six places: 52a stands at 313, 52g at 314, and 52z, with its unknown letter,
  // at 317. The empty list and "x" have no place and compare as equal, so they keep their order
  // here.
  const cards = [[], ['26a'], ['x'], ['52g'], ['52a'], ['26', '1'], ['52z'], ['025']];
  expect(cards.toSorted(compareDexIds).map(([first]) => first)).toEqual([
    '025',
    '26',
    '26a',
    '52a',
    '52g',
    '52z',
    undefined,
    'x',
  ]);
  expect(compareDexIds(['25'], ['025'])).toBe(0);
});

test('generations hold species alone', () => {
  const generations = getPokedexByGeneration();
  expect(generations.map(({ generationId }) => generationId)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  expect(generations[0]!.pokemon).toHaveLength(151);
});
