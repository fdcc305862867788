/*
 * Pins down which stored days a device may compare its own total with, and when it has to ask for
 * more. The table runs `comparableDays` with the clock fixed at noon UTC on the 5th and varies
 * just the two times of `Reach`. Since each day's value is its number, the expected list reads as
 * the days that were kept. The last test follows `lacks` and `untilNextDay` across midnight and
 * seven.
 */
import '@app/testing/browser';
import { afterEach, expect, test } from 'vitest';
import { comparableDays, lacks, untilNextDay } from './days';

const ALL = { categoryId: null, product: 'all' } as const;
const at = (time: string) => Date.parse(`2026-03-${time}Z`);

/** As the backend tells it in the middle of the 5th: each day's value is its number, and today's is of this moment. */
const historyOf = (...days: number[]) => ({
  fetchedAt: new Date(at('05T12:00')).toISOString(),
  points: days.map((day) => ({
    ...{ day: `2026-03-0${day}`, categoryId: 3 as const, cardsUsd: day, sealedUsd: 0 },
    ...{ cards: 1, sealed: 0, unpriced: 0 },
  })),
});
const valuesOf = (days: number[], prices: string | null, copies: string | null) => {
  // Null has to pass through unparsed, since it stands for never.
  const reach = { prices: prices && at(prices), copies: copies && at(copies) } as Parameters<typeof lacks>[0];
  return comparableDays(historyOf(...days), ALL, reach, 100, at('05T12:00')).map(({ value }) => value);
};

const zone = process.env.TZ;
// Assigning undefined to an environment variable would store the text "undefined", so a zone that
// wasn't set is deleted instead.
afterEach(() => {
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

// The earliest of three limits wins. Prices of the 4th count from 07:00 that day, so 06:59 reaches
// just the 3rd; copies of the 4th count once it is over, so 23:59 also stops at the 3rd. The 5th
// never appears, as it isn't over at noon.
test.each([
  ['the device has everything', '05T11:00', '05T11:00', [2, 3, 4]],
  ['today’s prices are still to come', '04T07:00', '05T00:00', [2, 3, 4]],
  ['yesterday’s prices never came', '04T06:59', '05T11:00', [2, 3]],
  ['another device may have added copies last night', '05T11:00', '04T23:59', [2, 3]],
  ['it was off for days', '01T12:00', '01T12:00', []],
  ['no prices have ever been complete', null, '05T11:00', []],
  ['the first sync is still to come', '05T11:00', null, []],
])('a total is set against the days that it knows: %s', (_, prices, copies, values) =>
  expect(valuesOf([2, 3, 4, 5], prices, copies)).toEqual(values),
);

test.each(['America/Los_Angeles', 'Pacific/Kiritimati'])(
  'a first day is level and begins today in %s',
  (place) => {
    process.env.TZ = place;
    expect(valuesOf([5], null, null)).toEqual([100]);
    // In UTC this is the 6th, but in Los Angeles it is still the evening of the 5th. The level
    // line has to start at local midnight, or its first point would lie after the present moment.
    const evening = at('06T02:00');
    const history = { ...historyOf(6), fetchedAt: new Date(evening).toISOString() };
    const [begin] = comparableDays(history, ALL, { prices: null, copies: null }, 100, evening);
    expect(new Date(begin!.timestamp).toDateString()).toBe(new Date(evening).toDateString());
  },
);

test('a device that stays open asks for prices after seven, for copies after midnight, and then for neither', () => {
  const reach = { prices: at('04T12:00'), copies: at('04T23:00') };
  expect(lacks(reach, at('04T23:59'))).toEqual({ prices: false, copies: false });
  expect(lacks(reach, at('05T06:59'))).toEqual({ prices: false, copies: true });
  expect(lacks(reach, at('05T07:00'))).toEqual({ prices: true, copies: true });
  expect(lacks({ prices: at('05T07:00'), copies: at('05T07:00') }, at('06T00:00') - 1)).toEqual({
    prices: false,
    copies: false,
  });
  // An hour before seven there is one hour to wait; at seven sharp the wait is a full day, not
  // zero, so a timer set from it doesn't fire at once.
  expect([at('05T06:00'), at('05T07:00')].map(untilNextDay)).toEqual([3_600_000, 86_400_000]);
});
