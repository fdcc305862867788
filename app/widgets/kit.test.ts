/*
 * Pins the limits at which the words for an age and the verdict "old" change, the exact path of a
 * two-point chart, and which series count as drawable. Ages are counted back from a fixed NOW that
 * is passed in, so the results don't depend on the clock.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Vitest hoists this call above the imports, so whatever they load already gets the replacement.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import { isOld, updatedCaption } from './kit';
import { isDrawableSpark, sparkSvg } from './spark';

const NOW = Date.parse('2026-05-04T12:00:00Z');
const MINUTE = 60_000;

// The verdict works on milliseconds and the words on whole units: 120.001 minutes is 60 ms past
// the limit, so it is old but still reads "2h". A time in the future counts as zero minutes.
test.each([
  [-10, 'Updated just now', false],
  [0.5, 'Updated just now', false],
  [59, 'Updated 59m ago', false],
  [120, 'Updated 2h ago', false],
  [120.001, 'Updated 2h ago', true],
  [47 * 60 + 59, 'Updated 47h ago', true],
  [48 * 60, 'Updated 2d ago', true],
])('data from %s minutes ago', (minutes, words, old) => {
  const asOf = new Date(NOW - minutes * MINUTE).toISOString();
  expect(updatedCaption(asOf, NOW)).toBe(words);
  expect(isOld(asOf, NOW)).toBe(old);
});

test('data from an unknown time is old, and nothing is said of its age', () => {
  expect(isOld('yesterday', NOW)).toBe(true);
  expect(updatedCaption('yesterday', NOW)).toBeNull();
});

// A height of 40 takes the thin stroke of 1.5, hence the inset of 0.75 on each side.
test('a small chart keeps its line within the drawing, and its ground below it', () => {
  const svg = sparkSvg({ spark: { x: [0, 1], y: [0, 1] }, width: 100, height: 40, color: 'red' });
  expect(svg).toContain('d="M0.75 39.25 L99.25 0.75"');
  expect(svg).toContain('d="M0.75 39.25 L99.25 0.75 L99.25 39.25 L0.75 39.25 Z"');
  expect(svg).not.toContain('<line ');
});

test.each([null, undefined, {}, { x: [0], y: [0] }, { x: [0, 1], y: [0, 1, 1] }])(
  '%j is no line to draw',
  (series) => expect(isDrawableSpark(series)).toBe(false),
);
