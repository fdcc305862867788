/*
 * Pins down `resolveSetRouteParam`: digits alone, leading zeros included, or a positive safe
 * integer give a number, and the other inputs tried here give null.
 */
import { expect, test } from 'vitest';
import { resolveSetRouteParam } from './setParams';

test('only whole numbers name a set, as a number or as written in a link', () => {
  expect([42, '42', '0042'].map(resolveSetRouteParam)).toEqual([42, 42, 42]);
  const others = [
    0,
    -3,
    1.5,
    '',
    '0',
    ' 42',
    '4e2',
    '+42',
    '٤٢',
    '9007199254740992',
    null,
    undefined,
    {},
    [42],
  ];
  expect(others.map(resolveSetRouteParam)).toEqual(others.map(() => null));
});
