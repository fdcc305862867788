/*
 * Checks the text colour chosen for each type colour and for some greys, and the contrast of black
 * and white.
 */
import { expect, test } from 'vitest';
import { ALL_POKEMON_TYPES, contrastRatio, POKEMON_TYPE_COLORS, textOnType } from './typeColors';

test('every type colour and grey gets the text that reads better on it', () => {
  const white = ALL_POKEMON_TYPES.filter((type) => textOnType(POKEMON_TYPE_COLORS[type]) === '#FFF');
  expect(white).toEqual(['Fighting', 'Poison', 'Ghost', 'Dragon', 'Dark']);
  expect(['#FFF', '#808080', '#777777', '#000'].map(textOnType)).toEqual([
    ...['#202124', '#202124'],
    ...['#FFF', '#FFF'],
  ]);
  // (1 + 0.05) / (0 + 0.05) is 21.
  expect(contrastRatio(0, 1)).toBe(21);
});
