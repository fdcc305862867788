import { expect, test } from 'vitest';
import { readSpecies } from './species.ts';

const all = readSpecies();
const byId = new Map(all.map((species) => [species.id, species]));

test('species stand in national order, each before its regional forms', () => {
  const ids = all.map(({ id }) => id);
  expect(ids.slice(ids.indexOf('19'), ids.indexOf('22'))).toEqual(['19', '19a', '20', '20a', '21']);
  expect(new Set(all.map(({ speciesId }) => speciesId)).size).toBe(1025);
  expect(byId.get('52')!.regionalForms).toEqual(['52a', '52g']);
});

test('evolution stays among species or among the forms of a region, and families share a number', () => {
  expect(
    ['19', '20a', '25', '26a', '44', '52', '863'].map((id) => {
      const { evolvesFromId, evolvesToIds, evolutionChainId } = byId.get(id)!;
      return [id, evolvesFromId, evolvesToIds, evolutionChainId];
    }),
  ).toEqual([
    ['19', null, ['20'], 7],
    ['20a', '19a', null, 7],
    ['25', '172', ['26'], 10],
    ['26a', null, null, 10],
    ['44', '43', ['45', '182'], 18],
    ['52', null, ['53', '863'], 22],
    ['863', '52', null, 22],
  ]);
});
