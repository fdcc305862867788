/*
 * Pins down three things: how prices round to the slider's steps, how a range turns into two thumb
 * places and back, and how it is kept as keys in a filter. The cases sit at the edges, such as
 * amounts that are steps themselves, NaN, limits beyond the stops and sliders with one stop or
 * none.
 */
import { expect, test } from 'vitest';
import {
  buildValueStops,
  distinctPriceCount,
  indicesToRange,
  ladderFloor,
  rangeToIndices,
  readValueRange,
  roundUpToLadder,
  withValueRange,
  type ValueRange,
} from './valueRange';

test.each([
  [0.009, 0.0075, 0.01],
  [0.12, 0.1, 0.15],
  [0.3, 0.3, 0.3],
  [1.05, 1, 1.5],
  [7.6, 7.5, 10],
  [18, 15, 20],
  [99, 75, 100],
  [1000, 1000, 1000],
  [0, 0, 0],
  [NaN, 0, 0],
])('%d stands between the steps %d and %d', (amount, below, above) => {
  expect([ladderFloor(amount), roundUpToLadder(amount)]).toEqual([below, above]);
});

test('the slider stops only where prices are', () => {
  expect(buildValueStops([0.12, 3.4, 18])).toEqual([0.1, 0.15, 4, 20]);
  // 900 is above 750, the last step of its decade, so it goes up to 1000.
  expect(buildValueStops([900, 1100, 40])).toEqual([40, 1000, 1500]);
  expect(buildValueStops([5, 5, 5])).toEqual([5]);
  expect(buildValueStops([])).toEqual([]);
  expect(distinctPriceCount([2, 2, null, 3])).toBe(2);
});

const STOPS = [0.1, 0.15, 4, 20];

// The optional third entry replaces STOPS. A minimum of 100 is above all stops and lands on 3,
// where the open end is too, so the lower thumb gives way to 2.
test.each<[ValueRange | null, [number, number], number[]?]>([
  [null, [0, 3]],
  [{ min: 4 }, [2, 3]],
  [{ max: 4 }, [0, 2]],
  [{ min: 100 }, [2, 3]],
  [{ max: 0.01 }, [0, 1]],
  [{ min: 4, max: 4 }, [2, 3]],
  [{ min: 4 }, [0, 0], [5]],
  [{ min: 4 }, [0, 0], []],
])('a range of %o puts the thumbs at %o', (range, places, stops = STOPS) => {
  expect(rangeToIndices(range, stops)).toEqual(places);
});

test('a thumb at its end leaves that side open', () => {
  expect(indicesToRange(0, 3, STOPS)).toBeNull();
  expect(indicesToRange(1, 3, STOPS)).toEqual({ min: 0.15 });
  expect(indicesToRange(0, 2, STOPS)).toEqual({ max: 4 });
});

test('a range goes into a filter and comes out the same; nonsense comes out as none', () => {
  const filter = { rarity: { Rare: true }, value: { 'min:1': true } };
  // The whole group is replaced, so the old minimum goes.
  const next = withValueRange(filter, { max: 0.1 + 0.2 });
  expect(next).toEqual({ rarity: { Rare: true }, value: { 'max:0.30000000000000004': true } });
  expect(readValueRange(next)).toEqual({ max: 0.1 + 0.2 });
  expect(withValueRange(filter, null)).toEqual({ rarity: { Rare: true } });
  expect(readValueRange({ value: { 'min:2': false, 'min:much': true, 'mid:4': true } })).toBeNull();
});
