/*
 * Checks both sides of the limits between units, with the clock held still.
 */
import { afterEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import { timeSince } from './timeSince';

const DAY = 86_400;
/**
 * Noon in local time, so that a clock change between the seasons can't move the expected dates to
 * another day.
 */
const NOW = new Date(2026, 5, 15, 12).getTime();

afterEach(() => void vi.useRealTimers());

test.each([
  [-50, 'just now'],
  [60, 'just now'],
  [61, '1m ago'],
  [3601, '1h ago'],
  [DAY + 1, '1d ago'],
  [30 * DAY, '30d ago'],
  [31 * DAY, 'May 15'],
  [366 * DAY, 'Jun 14, 2025'],
])('%i seconds ago reads as "%s"', (seconds, text) => {
  vi.useFakeTimers({ now: NOW });
  expect(timeSince(NOW - seconds * 1000, 'en')).toBe(text);
});

test.each([null, 0, '', 'yesterday'])('%j is no known time', (time) => expect(timeSince(time)).toBe('—'));
