/*
 * Pins the darkened text colours as exact strings, so a changed tint, surface, contrast limit or
 * darkening step can show up here.
 */
import { expect, test } from 'vitest';
import { TCG_TYPE_COLORS } from '@app/lib/pokedex/typeColors';
import { readableOnTint } from './typeColors';

test.each([
  ['Darkness', 'rgb(112,87,70)'],
  ['Fire', 'rgb(155,83,30)'],
  ['Lightning', 'rgb(125,105,20)'],
])('the name of %s can be read on its own tint', (type, color) =>
  expect(readableOnTint(TCG_TYPE_COLORS[type]!)).toBe(color),
);
