/*
 * Checks stored days, local dates and displayed text against each other in time zones that the
 * tests set themselves. Each test starts in Tokyo, nine hours ahead of UTC, and afterwards the
 * process gets its own zone back.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { formatCalendarDate, formatTimestampDay, isoOfLocalDate, localDateOfIso } from './calendarDates';

const zone = process.env.TZ;
beforeEach(() => void (process.env.TZ = 'Asia/Tokyo'));
afterEach(() => {
  // Assigning undefined would store the text "undefined" as the zone.
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

test('a stored day shows as that day everywhere', () => {
  for (const place of ['Pacific/Honolulu', 'Pacific/Kiritimati']) {
    process.env.TZ = place;
    expect(formatCalendarDate('2024-03-05', 'en')).toBe('Mar 5, 2024');
  }
  expect(formatCalendarDate('2024-03-05', 'de')).toContain('2024');
  expect([formatCalendarDate('soon', 'en'), formatCalendarDate('2024-03-05', '?')]).toEqual([
    'soon',
    '2024-03-05',
  ]);
});

test('only days that exist become dates', () => {
  // The year 0050 must not turn into 1950; 2023 had no 29 February.
  const days = ['2024-02-29', '0050-06-01', '2023-02-29', '2024-13-01', '2024-2-9', 'x2024-02-02'];
  expect(days.map((day) => localDateOfIso(day) && isoOfLocalDate(localDateOfIso(day)!))).toEqual([
    '2024-02-29',
    '0050-06-01',
    ...Array<null>(4).fill(null),
  ]);
});

test('a moment belongs to the day that it is here', () => {
  // 23:30 in UTC is already 08:30 on 6 March in Tokyo.
  expect(formatTimestampDay('2024-03-05T23:30:00Z', 'en')).toBe('Mar 6, 2024');
  expect([0, '', null, undefined, 'soon'].map((time) => formatTimestampDay(time, 'en'))).toEqual(
    Array(5).fill(null),
  );
});
