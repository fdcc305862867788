/*
 * Runs each schema over values that it must accept and values that it must answer with `INVALID`,
 * then checks how fallbacks and lists treat bad parts.
 */
import { expect, test } from 'vitest';
import {
  anyOf,
  count,
  fallback,
  filledText,
  INVALID,
  listOf,
  nullable,
  number,
  numericId,
  object,
  oneOf,
  optional,
  text,
  validOf,
} from './validation';

const user = object<{ id: number; name?: string | null }>({ id: numericId, name: optional(nullable(text)) });

// 2 ** 53 is one more than the largest safe integer, so `count` refuses it.
test.each([
  [text, ['', 'a'], [null, undefined, 1, ['a']]],
  [filledText, ['a'], ['', 1]],
  [number, [0, -1.5], [NaN, Infinity, '1', null]],
  [count, [0, 3], [-1, 1.5, 2 ** 53, '3']],
  [numericId, [1], [0, '1']],
  [oneOf('a', 'b'), ['a', 'b'], ['c', null]],
  [nullable(text), [null, 'a'], [undefined, 1]],
  [user, [{ id: 1 }, { id: 1, name: null, more: 2 }], [{ name: 'Ann' }, [], null, 'Ann', undefined]],
  [listOf(user), [[], [{ id: 1 }]], [[{ id: 1 }, {}], {}, null]],
  [anyOf<unknown>(text, user), ['a', { id: 1 }], [1, {}]],
])('schema %#', (schema, valid: unknown[], invalid: unknown[]) => {
  for (const value of valid) expect(schema(value)).toEqual(value);
  for (const value of invalid) expect(schema(value)).toBe(INVALID);
});

test('what can be done without is replaced or left out, and nothing else changes', () => {
  const given = { id: 1, name: 5, more: true };
  // The name 5 is no text, so `optional` makes it undefined; `object` writes that into a copy, and
  // `given` keeps its 5.
  expect(user(given)).toEqual({ id: 1, name: undefined, more: true });
  expect(given.name).toBe(5);
  const whole = { id: 1, name: 'Ann' };
  // No field was replaced, so the very same object comes back.
  expect(user(whole)).toBe(whole);
  expect(fallback(count, 0)(-1)).toBe(0);
  expect(validOf(user)([whole, null, {}])).toEqual([whole]);
  expect(validOf(user)({})).toBe(INVALID);
});
