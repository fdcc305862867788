/*
 * Drives the pill through a trip to the background and back, on fake timers and with the lock
 * mocked as open, since a locked app would show no notice.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { notify } from '@app/lib/notices';
import { NOTICE_SHORT_MS } from '@app/lib/notices/queue';
import { getPill, NOTICE_HANDOFF_MS, startPill } from './pill';

vi.mock('@platform/announce', () => ({ announce() {} }));
vi.mock('@app/lib/biometricLock', () => ({
  getLockState: () => ({ isLocked: false }),
  subscribeLock: () => () => {},
}));

test('what is told while the phone is put away is on the screen when its user comes back', () => {
  vi.useFakeTimers();
  const stop = startPill();
  const shown = () => {
    const { notice, isVisible } = getPill();
    return isVisible && notice?.type === 'text' && notice.message;
  };
  notify('Before');
  device.change({ appState: 'background' });
  notify('Meanwhile');
  expect(shown()).toBe('Before');
  // Long enough for the first notice to run out and leave. The second stays in the queue,
  // unmarked, because the app is in the background.
  vi.advanceTimersByTime(60_000);
  expect(shown()).toBe(false);

  device.change({ appState: 'active' });
  expect(shown()).toBe('Meanwhile');
  // Its time on the screen, then the time it takes to leave.
  vi.advanceTimersByTime(NOTICE_SHORT_MS + NOTICE_HANDOFF_MS);
  expect(shown()).toBe(false);
  stop();
  vi.useRealTimers();
});
