/*
 * Puts a tap into the key-value store as if it had been kept earlier, then checks how often
 * `consumePendingPress` navigates for it.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { navigateOrHold } from '@app/lib/biometricLock';
import { consumePendingPress, PENDING_NOTIFICATION_PRESS_KEY } from './handling';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/biometricLock', () => ({
  signedInUserId: () => 'ann',
  navigateOrHold: vi.fn(() => 'navigated'),
}));

const HOUR = 3_600_000;

// One hour is within the 21,600,000 ms (six hours) that a tap is kept; seven hours is past it.
test.each([
  ['opens its screen once', 1, 1],
  ['opens nothing hours later', 7, 0],
])('a tap that had to wait %s', (_, hours, times) => {
  vi.mocked(navigateOrHold).mockClear();
  const data = { type: 'weekly_recap', screen: 'SocialHome', params: '{}' };
  keyValueStore().set(
    PENDING_NOTIFICATION_PRESS_KEY,
    JSON.stringify({ data, ts: Date.now() - hours * HOUR }),
  );
  consumePendingPress();
  // Finds nothing: the first call has removed the entry.
  consumePendingPress();
  expect(navigateOrHold).toHaveBeenCalledTimes(times);
});
