/*
 * Checks the year and month labels of sets in a time zone far west of UTC, which is restored after
 * each test.
 */
import { afterEach, expect, test } from 'vitest';
import { formatSetNameWithYear, formatSetReleaseMonthYear } from './setDates';

const zone = process.env.TZ;
afterEach(() => {
  // Assigning undefined would store the text 'undefined', so an unset zone has to be deleted.
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

test('a set is named with its year and month where these tell anything', () => {
  // At UTC-10, midnight UTC on 1 March is still February, which a label made from that instant
  // would show.
  process.env.TZ = 'Pacific/Honolulu';
  const labels = (releaseDate: string | null, name = 'Base', setType = 'expansion') => {
    const set = { name, releaseDate, setType };
    return [formatSetNameWithYear(set), formatSetReleaseMonthYear(set, 'en')];
  };
  expect(labels('2023-03-01')).toEqual(['Base (2023)', 'Mar 2023']);
  expect(labels('2023/13/01')).toEqual(['Base (2023)', null]);
  expect(labels('31 March 2023')).toEqual(['Base (2023)', null]);
  for (const none of [null, '', 'soon', '20230301']) expect(labels(none)).toEqual(['Base', null]);
  expect(labels('2023-03-01', 'Base', 'promo')).toEqual(['Base', null]);
  expect(labels('2023-03-01', 'Base Promos')).toEqual(['Base Promos', null]);
  // '?' is no valid locale and falls back to the default; 'th' would show the Buddhist year 2566
  // without the fixed calendar.
  for (const language of ['?', 'th'])
    expect(
      formatSetReleaseMonthYear({ name: 'Base', releaseDate: '2023-03-01', setType: null }, language),
    ).toContain('2023');
});
