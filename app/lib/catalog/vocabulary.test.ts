/*
 * Holds the catalogue's parsing and lookup helpers to literal inputs and expected answers. Many
 * inputs are near misses, such as a wrong case, a leading zero or a stray space, because the
 * helpers answer those with null or a default and don't throw. The tests call the helpers directly
 * and set nothing up, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { deriveSupertype, pickPrice, sealedTypeOf, splitPrintedNumber } from './categories';
import {
  conditionApplies,
  isCategoryId,
  isRegion,
  regionCategory,
  toChangeWindow,
  toItemId,
} from './regions';
import {
  aliasesOfBucket,
  bucketLabel,
  bucketOrder,
  getRarityBucket,
  getRarityData,
  raritiesOrder,
  rarityAliasMap,
  rarityBucketIdOf,
} from './rarity';

test('ids are read from whatever holds them', () => {
  const read = [
    42,
    '42',
    '9007199254740991',
    '042',
    '4.0',
    ' 4',
    '-4',
    0,
    -1,
    2.5,
    '9007199254740992',
    null,
    {},
  ];
  // The first three inputs pass and the other ten give null. Text counts only in its plain form,
  // so '42' is read but '042' and '4.0' are not, and 9007199254740992 is one past the largest safe
  // integer.
  expect(read.map(toItemId)).toEqual([42, 42, Number.MAX_SAFE_INTEGER, ...Array<null>(10).fill(null)]);
});

test('regions, categories and windows fall back to the usual one', () => {
  // The match is case-sensitive: 'JP' isn't known and gets 3, just as undefined does.
  expect([regionCategory('jp'), regionCategory('JP'), regionCategory(undefined)]).toEqual([85, 3, 3]);
  expect([isCategoryId(85), isCategoryId('85'), isRegion('EN')]).toEqual([true, false, false]);
  expect([toChangeWindow('3m'), toChangeWindow('1yr')]).toEqual(['3m', '7d']);
  expect(conditionApplies({ productType: 1, variants: [] })).toBe(false);
  expect(conditionApplies({ productType: 2, variants: ['n'] })).toBe(false);
});

test('one source prices a category, and the other never stands in', () => {
  // Category 1001 reads the last argument and 85 the middle one. A null there stays null although
  // the other source has 4.5, while 0 is a real price and is kept.
  expect([pickPrice(1001, 4.5, null), pickPrice(1001, 4.5, 0), pickPrice(85, 2, 9)]).toEqual([null, 0, 2]);
  expect([pickPrice(3, NaN, 9), pickPrice(3, '2', null)]).toEqual([null, null]);
});

test('printed numbers are split where both parts are numbers', () => {
  // The parts stay text, so the zeros of '004' survive; spaces around them are dropped.
  expect(splitPrintedNumber(' 4 / 102 ')).toEqual({ num: '4', total: '102' });
  expect(splitPrintedNumber('004/198')).toEqual({ num: '004', total: '198' });
  const others = ['12a/100', '/100', 'TG05/TG30', '1/2/3', 'SV001', '', null];
  expect(others.filter((text) => splitPrintedNumber(text) !== null)).toEqual([]);
});

// The rows fix which clue wins: a dex number beats the subtype 'Supporter', and that subtype beats
// a stored 'Pokemon'. The stored text decides in the second row, where the lists are empty.
test.each([
  [['25'], [], ['Supporter'], null, 'Pokémon'],
  [['25'], [], [], 'trainer', 'Trainer'],
  [[], [], ['Supporter'], 'Pokemon', 'Trainer'],
  [[], ['Item'], ['Basic Energy'], null, 'Energy'],
  [[], [], ['Trainer Gallery'], null, 'Trainer'],
  [[], [], [' Technical Machine '], null, 'Trainer'],
  [[], [], ['Pokémon Tool'], null, 'Not Set'],
  [[], [], [], 'tin', 'Not Set'],
])('the supertype of %j %j %j %j is %s', (dexIds, types, subtypes, stored, supertype) =>
  expect(deriveSupertype(dexIds, types, subtypes, stored)).toBe(supertype),
);

test('only a sealed product has a sealed type', () => {
  expect([sealedTypeOf(2, 'tin'), sealedTypeOf(1, 'tin'), sealedTypeOf(2, 'Tin')]).toEqual([
    'tin',
    null,
    null,
  ]);
});

test('rarity texts fall into buckets and stand on one ladder', () => {
  expect(Object.keys(rarityAliasMap)).toHaveLength(69);
  expect(new Set(raritiesOrder).size).toBe(65);
  expect(raritiesOrder.indexOf('Rare Holo VMAX')).toBe(13);
  // 'constructor' guards against a plain object lookup, which would find the inherited property
  // instead of null.
  expect(['Rare Holo VMAX', 'rare holo', 'None', 'constructor', null].map(rarityBucketIdOf)).toEqual([
    'RRR',
    ...Array<null>(4).fill(null),
  ]);
  expect([getRarityData('None').label, getRarityData(null).imageScale]).toEqual(['Unknown', 0.9]);
  expect(['Secret Rare', null, 'Promo'].map(getRarityBucket)).toEqual(['Rare Holo', 'Rare Holo', 'Promo']);
  expect(aliasesOfBucket('RR')).toEqual(['Double Rare', 'Rare Holo V', 'Rare Holo GX']);
  // Compares identity, not content: repeated calls must hand back the same array.
  expect(aliasesOfBucket('RR')).toBe(aliasesOfBucket('RR'));
  // An unknown bucket gets Infinity and so sorts behind the known ones.
  expect(['NA', 'PR', 'x'].map(bucketOrder)).toEqual([0, 15, Infinity]);
  expect([bucketLabel(3, 'SR'), bucketLabel(85, 'SR'), bucketLabel(3, 'x')]).toEqual([
    'Ultra Rare',
    'Super Rare',
    'x',
  ]);
});
