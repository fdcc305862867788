/*
 * Checks the orders of a card list on small sets of records, mostly by comparing the sorted ids
 * with a written-out result. The cases centre on what is easily broken: equal keys, missing
 * values, sealed products and ids without a record. Rising and falling are tested separately,
 * since one isn't always the other reversed.
 */
import { expect, test } from 'vitest';
import { sortCards, toSealedSortOrder, type SortRecord } from './sortCards';

const PLAIN: SortRecord = {
  name: 'Card',
  number: null,
  productType: 1,
  dexIds: [],
  headline: null,
  rarity: null,
  setReleaseDate: null,
};

/** Sorts records that are given by id, backwards, so that nothing is in order by chance. */
function sorted(order: string, cards: Record<string, Partial<SortRecord>>, ...values: never[]): string[] {
  // The map is new with each call, so the places that the sorter caches by map are worked out
  // afresh.
  const records = new Map(Object.entries(cards).map(([id, card]) => [id, { ...PLAIN, ...card }]));
  return sortCards([...records.keys()].reverse(), order, records, ...values);
}

const NUMBERED = Object.fromEntries(
  ['2', '10', 'TG05', 'TG10', 'SV001', '4/102', '4a', ''].map((number) => [number || 'none', { number }]),
);

// "4/102" and "4a" both begin with 4, and then "/" sorts before "a". Runs of letters stand after
// digits, so "SV001" follows "10".
test('card numbers are read as people read them', () => {
  const rising = ['2', '4/102', '4a', '10', 'SV001', 'TG05', 'TG10'];
  expect(sorted('cardasc', NUMBERED)).toEqual([...rising, 'none']);
  expect(sorted('carddesc', NUMBERED)).toEqual([...rising.toReversed(), 'none']);
});

test('equal numbers stand by id, sealed products by name after all numbers', () => {
  const cards = {
    a: { number: '001' },
    b: { number: '1' },
    c: { number: '1', productType: 2, name: 'Tin' },
    d: { name: 'Élan' },
    e: { name: 'elan' },
  };
  // "001" and "1" have the same value, so their ids decide, and these turn round with the
  // direction. Cards without a number don't: "Élan" and "elan" count as one name and stay in
  // rising order of id.
  expect(sorted('cardasc', cards)).toEqual(['a', 'b', 'd', 'e', 'c']);
  expect(sorted('carddesc', cards)).toEqual(['b', 'a', 'd', 'e', 'c']);
});

const VALUES = {
  a: { dexIds: ['25'], rarity: 'Common', headline: 5, setReleaseDate: '2023-03-31', name: 'b' },
  b: { dexIds: ['25a'], rarity: 'Rare Holo', headline: null, setReleaseDate: null, name: 'A' },
  c: { dexIds: [], rarity: 'None', headline: 1, setReleaseDate: 'soon', name: 'c' },
  d: { dexIds: ['26'], rarity: 'Promo', headline: 5, setReleaseDate: '1999-01-09', name: 'D' },
  e: {
    dexIds: ['x'],
    rarity: 'Common',
    productType: 2,
    headline: 9,
    setReleaseDate: '2024-01-01',
    name: 'É',
  },
};

// Without a price function, a missing headline counts as 0, so b is cheapest. A date that can't be
// read counts as 1970, which puts b and c before 1999. The last two orders have no sorter and
// return the ids as given; "toString" must not be found on the object's prototype.
test.each([
  ['nameasc', 'bacde'],
  ['namedesc', 'edcab'],
  ['dexasc', 'abdce'],
  ['dexdesc', 'dbaec'],
  ['rarityasc', 'abdce'],
  ['raritydesc', 'dbaec'],
  ['priceasc', 'bcade'],
  ['pricedesc', 'edacb'],
  ['dateasc', 'bcdae'],
  ['datedesc', 'eadcb'],
  ['relevance', 'edcba'],
  ['toString', 'edcba'],
])('%s', (order, ids) => expect(sorted(order, VALUES).join('')).toBe(ids));

test("a list's own prices leave unpriced cards last in both directions", () => {
  const prices: Record<string, number> = { a: 2, d: 1 };
  const price = ((id: string) => prices[id] ?? null) as never;
  expect(sorted('priceasc', VALUES, price).join('')).toBe('dabce');
  expect(sorted('pricedesc', VALUES, price).join('')).toBe('adbce');
});

test('other collectors rank cards, equal ones by number', () => {
  const scores: Record<string, number> = { '10': 7, '2': 7, TG05: 9 };
  const score = ((id: string) => scores[id] ?? null) as never;
  // "2" and "10" share the score 7 and stay in rising order of number although the scores fall.
  expect(sorted('collecteddesc', NUMBERED, undefined as never, score).slice(0, 4)).toEqual([
    'TG05',
    '2',
    '10',
    '4/102',
  ]);
  expect(sorted('watchedasc', NUMBERED, undefined as never, score).slice(-3)).toEqual(['2', '10', 'TG05']);
  // Without scores all items are equal, which leaves the order by number.
  expect(sorted('collectedasc', NUMBERED)).toEqual(sorted('cardasc', NUMBERED));
});

test('ids without a record keep their order at the end', () => {
  const records = new Map([['1', PLAIN]]);
  const ids = ['9', '1', '8'];
  expect(sortCards(ids, 'nameasc', records)).toEqual(['1', '9', '8']);
  // An order without a sorter doesn't move unknown ids to the end either.
  expect(sortCards(ids, 'relevance', records)).toEqual(ids);
  expect(sortCards(null, 'nameasc', records)).toEqual([]);
});

test('sealed products have orders of their own', () => {
  expect(['collectedasc', 'cardasc', null].map(toSealedSortOrder)).toEqual([
    'collectedasc',
    'pricedesc',
    'pricedesc',
  ]);
});
