/*
 * Feeds hand-made catalogue rows to the grouping, searching and flat sorting of sets, and compares
 * the names or ids that come out. Series and sets are rows of one type, told apart by setType and
 * linked by seriesId, so the helpers build both from the same defaults.
 */
import { expect, test } from 'vitest';
import '@app/testing/browser';
import type { CatalogSet } from '../queries';
import type { CategoryId } from '../regions';
import { groupSets, searchSets, sortSetsFlat } from './setBrowsing';

let nextId = 1;
/**
 * The defaults make a browsable set without a series: active, with one card. Given fields are
 * spread last and win.
 */
const set = (name: string, fields: Partial<CatalogSet> = {}): CatalogSet => ({
  id: nextId++,
  categoryId: 3,
  parentSetId: null,
  seriesId: null,
  seriesName: null,
  name,
  code: null,
  abbreviation: null,
  logo: null,
  symbol: null,
  setType: 'expansion',
  releaseDate: null,
  itemCountCards: 1,
  itemCountSealed: 0,
  active: true,
  ...fields,
});
const series = (id: number, name: string, releaseDate: string | null = null) =>
  set(name, { id, name, releaseDate, setType: 'series', itemCountCards: 0 });
const inside = (seriesId: number, name: string, fields: Partial<CatalogSet> = {}) =>
  set(name, { seriesId, ...fields });

const shown = (sets: CatalogSet[], category: CategoryId = 3) =>
  groupSets(sets, category).map(({ name, sets }) => `${name}: ${sets.map(({ name }) => name).join(', ')}`);

test('the newest series comes first, each with its newest set first and promos last', () => {
  // 'Undated' takes 2010 from its set, which places it between 2023 and 1999. 'Empty' holds just
  // an inactive set and vanishes. Trainer Kits and POP Series have fixed places at the end, so
  // POP's 2024 date doesn't count.
  expect(
    shown([
      series(1, 'Old', '1999-01-08'),
      series(2, 'New', '2023-03-10'),
      series(3, 'Undated'),
      series(4, 'Empty', '2025-01-01'),
      series(5, 'POP Series', '2024-01-01'),
      series(6, 'Trainer Kits'),
      inside(5, 'Pop 1'),
      inside(6, 'Kit'),
      inside(1, 'Set 10', { releaseDate: '1999-05-01' }),
      inside(1, 'Set 2', { releaseDate: '1999-05-01' }),
      inside(1, 'Later', { releaseDate: '2000-01-01' }),
      inside(1, 'Promo', { releaseDate: '2003-01-01', setType: 'promo' }),
      inside(2, 'Only sealed', { itemCountCards: 0, itemCountSealed: 2 }),
      inside(2, 'Nothing', { itemCountCards: 0 }),
      inside(3, 'Dated itself', { releaseDate: '2010-01-01' }),
      inside(4, 'Withdrawn', { active: false }),
    ]),
  ).toEqual([
    'New: Only sealed',
    'Undated: Dated itself',
    'Old: Later, Set 2, Set 10, Promo',
    'Trainer Kits: Kit',
    'POP Series: Pop 1',
  ]);
});

test('sets whose series is missing are gathered, not lost', () => {
  const lost = [inside(77, 'Lost'), set('Alone')];
  // Row 100018 is category 3's own series for such sets, so they land under its name, and it ranks
  // as 'Other', ahead of Trainer Kits.
  expect(shown([...lost, series(100018, 'Miscellany'), series(6, 'Trainer Kits'), inside(6, 'Kit')])).toEqual(
    ['Miscellany: Alone, Lost', 'Trainer Kits: Kit'],
  );
  const chinese = [...lost, series(8, 'Promos & Special'), inside(8, 'Promo')].map((row) => ({
    ...row,
    categoryId: 1001 as const,
  }));
  // Category 1001 has no such row, so the group is named 'Other' and gets rank 2, the length of
  // its trailing list, behind rank 1.
  expect(shown(chinese, 1001)).toEqual(['Promos & Special: Promo', 'Other: Alone, Lost']);
});

test('a query finds the beginnings of codes and of words in names', () => {
  const sets = [
    set('Base Set 2', { code: 'BS2', releaseDate: '2000-02-24' }),
    set('Sword–Shield: Élan', { code: 'SV01', abbreviation: 'SWE', releaseDate: '2023-03-31' }),
    set('Ba', { itemCountCards: 0 }),
  ];
  const finds = (query: string) => searchSets(sets, query).map(({ name }) => name.split(/\W/)[0]);
  // 'sv 01' fails since the code has no space, and 'set base 3' since each typed word must begin a
  // word of the name.
  expect(
    Object.fromEntries(
      ['  ', ' SV ', 'sv 01', 'swe', 'base ba', 'set base 3', 'shield sw', 'ase', '-', 's'].map((query) => [
        query,
        finds(query).join(),
      ]),
    ),
  ).toEqual({
    '  ': '',
    ' SV ': 'Sword',
    'sv 01': '',
    swe: 'Sword',
    'base ba': 'Base',
    'set base 3': '',
    'shield sw': 'Sword',
    ase: '',
    '-': '',
    s: 'Sword,Base',
  });
});

test('each flat order settles equal sets', () => {
  const sets = [
    set('b', { id: 1, itemCountCards: 5, releaseDate: '2020-01-01' }),
    set('A', { id: 2, itemCountCards: 9 }),
    set('á', { id: 3, itemCountCards: 5, releaseDate: '2021-01-01' }),
  ];
  const orders = ['nameasc', 'namedesc', 'cardtotalasc', 'cardtotaldesc', 'dateasc', 'datedesc'] as const;
  // 'A' and 'á' tie by name, so ids decide. 'namedesc' reverses that tie too, while
  // 'cardtotaldesc' keeps equal counts in ascending name order. The undated set counts as date 0,
  // the oldest.
  expect(orders.map((order) => sortSetsFlat(sets, order).map(({ id }) => id))).toEqual([
    [2, 3, 1],
    [1, 3, 2],
    [3, 1, 2],
    [2, 3, 1],
    [2, 1, 3],
    [3, 1, 2],
  ]);
});
