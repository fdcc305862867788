/*
 * Checks how a text becomes a search filter: it is split at the first colon, trimmed, and read no
 * further than the line's end, while unknown attributes and unusable terms give null.
 */
import { expect, test } from 'vitest';
import { buildAttributeFilter } from './attributeQuery';

test.each([
  ['Artist:  Mika: the first ', undefined, { artist: 'Mika: the first' }],
  ['Type: Water\nArtist: x', undefined, { types: ['Water'] }],
  ['Sealed Type: tin', undefined, { sealedType: 'tin' }],
  ['Sealed Type: barrel', undefined, null],
  ['Pokédex #: 25', undefined, { dexIdsAny: ['25'] }],
  ['Pokédex #: 52 Meowth', '52a', { dexIdsAny: ['52a'] }],
  ['Pokédex #: Meowth', undefined, null],
  ['artist: x', undefined, null],
  ['Artist:', undefined, null],
  [': x', undefined, null],
])('"%s" asks for its items', (text, dexId, filter) =>
  expect(buildAttributeFilter(text, dexId)).toEqual(filter),
);

// The fallback would give one id, so more than one proves the lookup.
test('the regional forms of a species are found by its number', () =>
  expect(buildAttributeFilter('Pokédex #: 52')!.dexIdsAny!.length).toBeGreaterThan(1));
