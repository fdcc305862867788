/*
 * Exercises the lock through its index: when it closes on return or at the start, what waits
 * behind it, and what a change of user drops. Storage, notices and navigation are replaced, and a
 * tiny store supplies the user id. Lock state lives in the modules, so each test begins with ann
 * enabled on a fake clock and cleans up afterwards.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notify } from '@app/lib/notices';
import NavigationService from '@app/navigation/NavigationService';
import { bindStore, type AppStore } from '@app/store/handle';
import { biometrics } from '@platform/biometrics';
import { device } from '@platform/device';
import * as lock from './index';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/navigation/NavigationService', () => ({ default: { navigate: vi.fn(() => true) } }));

let uid: string | null = 'ann';
const subscribers = new Set<() => void>();
bindStore({
  getState: () => ({ loginReducer: { uid } }),
  subscribe: (listener: () => void) => {
    subscribers.add(listener);
    return () => subscribers.delete(listener);
  },
} as unknown as AppStore);
/**
 * The id changes before the subscribers run, because the session watch reads it again inside its
 * listener.
 */
const signIn = (user: string | null) => {
  uid = user;
  for (const subscriber of subscribers) subscriber();
};
/** Whatever waits for the lock goes on after the call that opened it. */
const settled = () => vi.advanceTimersByTimeAsync(0);

// The clock starts at 0, so the first departure is stored as 0, which the lock has to tell apart
// from null.
beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  uid = 'ann';
  lock.enable('ann');
  vi.spyOn(biometrics, 'enrolledLevel').mockResolvedValue('code');
});
afterEach(() => {
  lock.resetTransient();
  lock.disable('ann');
  vi.mocked(NavigationService.navigate).mockClear();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

// The device's measure wins whenever it isn't null: 0 keeps the app open after 1,200,000 ms by the
// clock, and 900,000 locks it after none.
test.each([
  [900_000, true, null, true],
  [899_999, true, null, false],
  [900_000, false, null, false],
  [1_200_000, true, 0, false],
  [0, true, 900_000, true],
])('away for %i ms, armed: %s, by the device’s own measure: %s', (away, armed, measured, isLocked) => {
  lock.handleAppStateChange('inactive', armed);
  lock.handleAppStateChange('background', armed);
  vi.advanceTimersByTime(away / 2);
  // A repeated background event must not restart the measurement, or 900,000 ms away would count
  // as 450,000 and leave the app open.
  lock.handleAppStateChange('background', armed);
  vi.advanceTimersByTime(away / 2);
  expect(lock.getLockState()).toMatchObject({ isLocked: false, appHidden: true });
  lock.handleAppStateChange('active', armed, measured);
  expect(lock.getLockState()).toMatchObject({ isLocked, appHidden: false, lastBackgroundedAt: null });
});

test('what comes while the app is locked waits, the latest place to go alone, and in order', async () => {
  const done: string[] = [];
  vi.mocked(NavigationService.navigate).mockImplementation((name) => {
    done.push(name);
    return name !== 'Artists';
  });
  const stop = lock.subscribeHeldUrls((url) => done.push(url));
  lock.lock();
  lock.runWhenUnlocked(() => done.push('first'));
  device.send('link', 'old link');
  expect(lock.navigateOrHold('Sets')).toBe('held');
  device.send('link', 'new link');
  lock.navigateOrHold('Artists', undefined, () => done.push('failed'));
  lock.runWhenUnlocked(() => done.push('last'));
  expect(done).toEqual([]);
  lock.unlock();
  expect(lock.navigateOrHold('Search')).toBe('navigated');
  await settled();
  // Search goes first because unlocking opens the lock at once, while the waiting work resumes in
  // later microtasks. The new link keeps the old one's place in the queue, and Artists replaces
  // Sets the same way.
  expect(done).toEqual(['Search', 'first', 'new link', 'Artists', 'failed', 'last']);
  stop();
});

test('nothing of it is left for the next user', async () => {
  const stop = lock.startBiometricSessionWatch();
  expect(lock.startBiometricSessionWatch()).toBe(stop);
  const work = vi.fn();
  lock.lock();
  lock.runWhenUnlocked(work);
  lock.navigateOrHold('Card', {}, work);
  signIn('ben');
  await settled();
  expect(lock.getLockState().isLocked).toBe(false);
  // Dropped requests don't run their failure callback either, so work stays uncalled for both
  // holds.
  expect([work, NavigationService.navigate].map((called) => vi.mocked(called).mock.calls)).toEqual([[], []]);
  signIn(null);
  lock.lock();
  // Signing in from nobody isn't a change of user, so the watch leaves the lock closed.
  signIn('ann');
  expect(lock.getLockState().isLocked).toBe(true);
  stop();
});

test('the app starts locked for whom it should, also when the device doesn’t answer', async () => {
  expect(await lock.runColdStartGate()).toBe(true);
  lock.resetTransient();
  uid = 'ben';
  expect(await lock.runColdStartGate()).toBe(false);

  uid = 'ann';
  // This promise never settles, so only the gate's 2000 ms limit ends the wait; it counts as "can
  // still ask", and the app locks.
  vi.mocked(biometrics.enrolledLevel).mockReturnValue(new Promise(() => {}));
  const gate = lock.runColdStartGate();
  await vi.advanceTimersByTimeAsync(1999);
  expect(lock.getLockState().isLocked).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(await gate).toBe(true);
});

test('a device that can no longer ask anybody loses the lock instead of its user', async () => {
  vi.mocked(biometrics.enrolledLevel).mockResolvedValue('none');
  expect(await lock.runColdStartGate()).toBe(false);
  expect(lock.isBiometricLockArmed()).toBe(false);
  expect(notify).toHaveBeenCalledTimes(1);
});
