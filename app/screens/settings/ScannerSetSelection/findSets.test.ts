/*
 * Runs findSets on two small series and flattens each result to one string, where a star stands
 * for a series that matched by its own name and set names follow in list order.
 */
import { expect, test } from 'vitest';
import type { SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import { findSets } from './findSets';

const set = (name: string, code: string) => ({ name, code, abbreviation: null });
const GROUPS = [
  { name: 'Sun & Moon', sets: [set('Burning Shadows', 'sm3'), set('SM: Promos', 'smp')] },
  { name: 'Sword', sets: [set('Shining Fates', 'swsh45'), set('Battle-Styles', 'swsh5')] },
] as unknown as SeriesGroup[];

// Words may come in any order, but each must begin a word of the name, so 'hadows' finds nothing.
test.each([
  ['sha bur', 'Burning Shadows'],
  ['STYLES', 'Battle-Styles'],
  ['sm3', 'Burning Shadows'],
  ['moon', '*'],
  ['sw', '* Shining Fates Battle-Styles'],
  ['hadows', ''],
])('"%s" finds %s', (text, names) => {
  const found = findSets(GROUPS, text).flatMap(({ isNamed, sets }) => [
    ...(isNamed ? ['*'] : []),
    ...sets.map(({ name }) => name),
  ]);
  expect(found.join(' ')).toBe(names);
});
