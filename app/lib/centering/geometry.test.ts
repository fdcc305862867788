/*
 * Checks the geometry of measured cards together with the readout built on it. Most cases make a
 * line set from plain border widths, pass it through the ratio, angle or layout functions, and
 * compare the result with what a user would read. The rest move single lines and check that they
 * respect the picture's margin and the handle's position.
 */
import { describe, expect, test } from 'vitest';
import { offersEreader } from './ereader';
import {
  axisRatio,
  handleStations,
  lineAt,
  linesFromEdges,
  midWidth,
  missingMap,
  moveLineEnd,
  perSide,
  SIDES,
  translateLine,
  type LineSet,
  type Side,
} from './geometry';
import { angleBand, BAND_BAD, BAND_GOOD, BAND_WARN, readoutSegments } from './readout';

/** Borders of these widths, in the order of the sides. */
const card = (...widths: number[]): LineSet =>
  linesFromEdges(widths.map((width) => ({ widthStart: width, widthEnd: width })));

const flagsWith = (...missing: Side[]) =>
  perSide((side) => ({ doubt: false, unstable: false, missing: missing.includes(side), edited: false }));
const GOOD = flagsWith();

test.each([
  [3, 2, '60/40', BAND_WARN],
  [2, 3, '60/40', BAND_WARN],
  [5.5, 4.5, '55/45', BAND_GOOD],
  [6.5, 3.5, '65/35', BAND_BAD],
  [5.05, 4.95, '51/49', BAND_GOOD],
])('borders of %d and %d mm read %s', (left, right, text, band) => {
  // Widths go in as top, right, bottom, left, and the first ratio is left against right.
  const { ratios } = readoutSegments(card(3, right, 3, left), GOOD, 'standard');
  expect(ratios[0]).toEqual({ text, band });
});

test('a missing side has no ratio until the user has placed it', () => {
  const flags = flagsWith('left');
  expect(axisRatio(card(3, 3, 3, 3), 'lr', missingMap(flags))).toBeNull();
  // The side keeps its missing flag; the edit alone makes missingMap let it through.
  const placed = { ...flags, left: { ...flags.left, edited: true } };
  expect(axisRatio(card(3, 3, 3, 3), 'lr', missingMap(placed))).toEqual([50, 50]);
});

test('angles are judged as they are written', () => {
  const tilted = linesFromEdges([{ widthStart: 3, widthEnd: 3.4 }, null, null, null]);
  const { angles } = readoutSegments(tilted, GOOD, 'standard');
  // A rise of 0.4 over a length of 63 is about 0.36°, which is written and judged as 0.4.
  expect(angles.top).toEqual({ text: '+0.4°', band: BAND_WARN });
  expect([0.2, 0.3, -0.9, 1, -1.2].map(angleBand)).toEqual([1, 2, 2, 3, 3]);
});

describe('a line that is moved', () => {
  const bounds = { marginMm: 4 };
  test('stays in the picture', () => {
    const out = translateLine(card(3, 3, 3, 3), 'outer_left', -50, bounds);
    expect(out.outer_left).toEqual({ a: -4, b: -4 });
    // The line already lies at the margin of 4, so a further push outwards changes nothing.
    expect(translateLine(out, 'outer_left', -1, bounds)).toEqual(out);
  });

  test('turns about its other end and passes under the finger', () => {
    const lines = moveLineEnd(card(3, 3, 3, 3), 'inner_top', 'end', 3.5, bounds);
    expect(lines.inner_top.a).toBe(3);
    // The end value becomes (3.5 - 3 × 0.16) / 0.84, about 3.595, so that the line is at 3.5 under
    // the handle.
    expect(lineAt(lines.inner_top, 'top', handleStations.end * 63)).toBeCloseTo(3.5);
  });
});

test.each([
  [[2, 2, 5, 5], true],
  [[2.5, 2, 4, 5], false],
  [[2, 2, 4, 7], false],
  [[1, 1.1, 2, 2.1], false],
])('borders of %j look like those of a card that is judged across its corners: %s', (widths, expected) => {
  const lines = card(...widths);
  expect(SIDES.map((side) => midWidth(lines, side))).toEqual(widths.map((width) => expect.closeTo(width)));
  expect(offersEreader(lines, GOOD)).toBe(expected);
});
