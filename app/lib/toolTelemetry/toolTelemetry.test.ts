/*
 * Drives sessions with times counted from one fixed `NOW`, then reads the rows that land in the
 * stored queue. Storage, network and idle scheduling are replaced, so rows are sent only when a
 * test flushes them itself. The module's state lasts from one test to the next, so each test ends
 * the sessions it begins and starts with an empty queue.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { beginSession, endSession, flushToolTelemetry, setTimeState, startToolTelemetry, track } from '.';
import { endReasonFor } from './useToolSession';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
/**
 * Hoisted, because `vi.mock` factories run before ordinary constants are set.
 */
const post = vi.hoisted(() => vi.fn());
vi.mock('@platform/http', () => ({ request: post }));
// Drops the callback, so the flush scheduled at a session's end can't run beside the one that a
// test awaits.
vi.mock('@platform/idle', () => ({ whenIdle: () => () => {} }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

type Row = Record<string, unknown> & { stats: Record<string, unknown> };
const queued = (): Row[] => JSON.parse(keyValueStore().getText('toolTelemetry.queue') || '[]');
const NOW = Date.now();
const scan = (mode = 'auto') => beginSession({ tool: 'scanner', mode, extra: {} }, NOW);

beforeEach(() => {
  keyValueStore().set('toolTelemetry.queue', '[]');
  post.mockReset().mockImplementation(async () => new Response('1'));
});

// The detections at 100 and 400 ms form one matched episode; those from 1000 to 2200 form a second
// without a match, 1200 ms long. The card added by hand is dated 8000, but active time is booked
// by `setTimeState` at 3000, which leaves 7000 ms of pause.
test('counts what was seen, and the time at work without pauses', () => {
  scan();
  track({ k: 'detect', detected: true, matched: false }, NOW + 100);
  track({ k: 'detect', detected: true, matched: true }, NOW + 400);
  for (const at of [1000, 1400, 1800, 2200]) track({ k: 'detect', detected: true, matched: false }, NOW + at);
  track({ k: 'manual_add', modalOpenedAt: NOW + 5000 }, NOW + 8000);
  setTimeState('paused', NOW + 3000);
  endSession('blur', NOW + 10_000);
  expect(queued()[0]).toMatchObject({
    active_ms: 3000,
    paused_ms: 7000,
    end_reason: 'blur',
    stats: { episodes: 2, episodes_matched: 1, misses: 1, miss_ms_total: 1200, manual_after_miss: 1 },
  });
});

// The first session is 1 ms short of the two seconds needed. The tap at 15,000 ms just reaches the
// checkpoint interval, and its row is put back after the proper end to act out a killed app.
test('a short session without any card leaves no trace; a killed one is told at the next start', () => {
  scan();
  endSession('blur', NOW + 1999);
  expect(queued()).toEqual([]);
  scan();
  track({ k: 'tap', status: 'none' }, NOW + 15_000);
  const checkpoint = keyValueStore().getText('toolTelemetry.live')!;
  endSession('blur', NOW + 16_000);
  keyValueStore().set('toolTelemetry.queue', '[]');
  keyValueStore().set('toolTelemetry.live', checkpoint);
  startToolTelemetry()();
  expect(queued()).toMatchObject([{ end_reason: 'killed', stats: { shutters: 1 } }]);
});

/**
 * Three seconds are above the minimum, so each session is queued without any fact.
 */
const fill = (count: number) => {
  for (let at = 0; at < count; at++) {
    scan();
    endSession('blur', NOW + 3000);
  }
};

// Of 45 rows the first 20 go and the 503 leaves 25. A 400 is a final refusal, so the batches of 20
// and 5 that follow are dropped.
test('sends batches of twenty, and keeps what the backend can take later', async () => {
  fill(45);
  post.mockResolvedValueOnce(new Response('20')).mockResolvedValueOnce(new Response('', { status: 503 }));
  await flushToolTelemetry();
  expect([post.mock.calls.length, queued().length]).toEqual([2, 25]);
  post.mockImplementation(async () => new Response('', { status: 400 }));
  await flushToolTelemetry();
  expect(queued()).toEqual([]);
});

test('stops when the device does not let go of rows that have arrived', async () => {
  fill(3);
  const store = keyValueStore();
  const stored = store.getText('toolTelemetry.queue')!;
  // Puts the old rows back after a change. The comparison keeps the watcher from answering its own
  // write without end.
  const stop = store.watch('toolTelemetry.queue', () => {
    if (store.getText('toolTelemetry.queue') !== stored) store.set('toolTelemetry.queue', stored);
  });
  await flushToolTelemetry();
  stop();
  expect(post).toHaveBeenCalledTimes(1);
});

test.each([
  [{ mode: 'tap' }, 'mode_change'],
  [{ isOn: false, isAppActive: false }, 'background'],
  [{ isOn: false, hostTool: 'centering' }, 'tool_switch'],
  [{ isOn: false }, 'blur'],
  [{}, null],
])('after %o a session ends with %s', (change, reason) => {
  const before = {
    isOn: true,
    tool: 'scanner',
    mode: 'auto',
    hostTool: 'scanner',
    isAppActive: true,
  } as const;
  expect(endReasonFor(before, { ...before, ...change })).toBe(reason);
});
