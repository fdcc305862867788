/*
 * Runs the catalogue scheduler on a fake clock with a fake phone, and counts how often it calls
 * the mocked `startOrJoinRun`. `beforeEach` builds an environment whose state and listeners live
 * in `phone`; `start` hands it to the scheduler and keeps the returned function in `stop`. A test
 * sets `succeeds` before it calls `start`, then turns the phone or the connection and lets time
 * pass.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLastCheckAt } from '../status';
import { startOrJoinRun } from './run';
import { startCatalogScheduler, type SchedulerEnvironment } from '.';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('./run');

const MINUTE = 60_000;
let succeeds: boolean;
let start: () => void;
let stop: () => void;
let phone: {
  state: 'active' | 'background';
  online: boolean;
  changed(): void;
  connected(online: boolean): void;
};

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 24) });
  setLastCheckAt(0);
  vi.mocked(startOrJoinRun).mockReset();
  // A run that succeeds stamps the last check with the fake time; a failed one leaves the 0 from
  // above.
  vi.mocked(startOrJoinRun).mockImplementation(async () => {
    if (succeeds) setLastCheckAt(Date.now());
    return succeeds;
  });
  phone = { state: 'active', online: true, changed() {}, connected() {} };
  const environment: SchedulerEnvironment = {
    appState: {
      // A getter, so that a state set after the start is seen too.
      get current() {
        return phone.state;
      },
      watch: (watcher) => ((phone.changed = watcher), () => {}),
    },
    isOnline: () => phone.online,
    addOnlineListener: (listener) => ((phone.connected = listener), { remove() {} }),
    // Idle work runs at once, so the first run has begun when `start` returns.
    whenIdle: (work) => (work(), () => {}),
  };
  // Lets `afterEach` call `stop` even if a test broke off before its start.
  stop = () => {};
  start = () => (stop = startCatalogScheduler(environment));
});

afterEach(() => {
  stop();
  vi.useRealTimers();
});

const runs = () => vi.mocked(startOrJoinRun).mock.calls.length;
/**
 * The async form also lets promises settle, so `pass(0)` is enough to finish a run that has begun.
 */
const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE);
function turn(state: 'active' | 'background') {
  // The state comes first, because the watcher is called without it and has to read it from the
  // environment.
  phone.state = state;
  phone.changed();
}
function connect(online: boolean) {
  phone.online = online;
  phone.connected(online);
}

test('looks again only for who was away for more than ten minutes', async () => {
  succeeds = true;
  start();
  await pass(0);
  turn('background');
  await pass(10);
  turn('active');
  expect(runs()).toBe(1);
  turn('background');
  // This absence lasts only 600 ms, but it ends 10 minutes and 600 ms after the check; the one
  // before ended at exactly 10, which is not yet enough.
  await pass(0.01);
  turn('active');
  expect(runs()).toBe(2);
});

test('tries a failed check five times more, and then leaves the service alone for a while', async () => {
  succeeds = false;
  start();
  await pass(3);
  expect(vi.mocked(startOrJoinRun).mock.calls.map(([{ isRetry }]) => isRetry)).toEqual([
    false,
    ...Array<boolean>(5).fill(true),
  ]);
  // With the retries used up, a short absence starts nothing; the one of 11 minutes below does.
  turn('background');
  turn('active');
  expect(runs()).toBe(6);
  turn('background');
  await pass(11);
  turn('active');
  expect(runs()).toBe(7);
});

test('retries nothing while nobody looks or nothing can be reached, and makes up for it afterwards', async () => {
  succeeds = false;
  start();
  turn('background');
  await pass(1);
  expect(runs()).toBe(1);
  turn('active');
  expect(runs()).toBe(2);

  connect(false);
  await pass(1);
  expect(runs()).toBe(2);
  // Set before the connection returns, so that the third run succeeds and the minute after it
  // brings no further retry.
  succeeds = true;
  connect(true);
  await pass(1);
  expect(runs()).toBe(3);
});
