import { expect, test } from 'vitest';
import type { ListKeys } from '@app/lib/cardFilter';
import { searchListIds } from './searchListIds';

const CARDS: [id: string, name: string, number: string | null][] = [
  ['a', 'Charizard ex', '25'],
  ['b', 'Charmander', '025'],
  ['c', 'Pikachu', '25/102'],
  ['d', 'Pikachu 25 Years', 'SV049'],
  ['e', 'Booster Box', null],
];
const keys = new Map(CARDS.map(([id, name, number]) => [id, { name, number }])) as unknown as ListKeys;

test.each([
  ['char ex', ['a']],
  ['25', ['a', 'd']],
  ['25/102', ['c']],
  ['25102', ['c']],
  ['sv049', ['d']],
  ['049', ['d']],
  ['49', []],
  ['booster', ['e']],
])('"%s" finds %j in a list', (query, found) => {
  expect(searchListIds(['nobody', ...keys.keys()], keys, query)).toEqual(found);
});
