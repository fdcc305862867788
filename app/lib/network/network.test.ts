/*
 * Runs watchNetwork, and through it watchServer, on fake timers against a faked request and a
 * small store that is bound once for all tests. Before each test the device is online and active,
 * the watch is started and its first dispatch is checked and cleared. The tests then change the
 * device or the answers of the server, move the clock, and compare what was dispatched, which
 * `told` collects as text.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { request } from '@platform/http';
import { setOffline } from '@app/actions/tempActions';
import { bindStore, store, type AppStore } from '@app/store/handle';
import { isNetworkOnline } from './index';
import { watchNetwork } from './useNetworkStatus';

// Vitest lifts this call above the imports, so watchServer gets the fake as well.
vi.mock('@platform/http', () => ({ request: vi.fn() }));

let told: string[] = [];
let stop = () => {};

const tempReducer = { offline: false };
const listeners = new Set<() => void>();
bindStore({
  getState: () => ({ tempReducer }),
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  dispatch({ type, offline, reason }: { type: string; offline?: boolean; reason?: string }) {
    told.push(`${type} ${offline ?? reason}`);
    // Set before the listeners are told, since they read the state anew. A sync action carries no
    // `offline` and leaves the state alone.
    if (offline !== undefined) tempReducer.offline = offline;
    for (const tell of listeners) tell();
  },
} as unknown as AppStore);

beforeEach(() => {
  vi.useFakeTimers();
  device.change({ online: true, appState: 'active' });
  stop = watchNetwork();
  // The watch begins only in whenIdle's callback, for which it passes 500 ms. Its first report is
  // news, but no sync follows, as the app wasn't offline before.
  vi.advanceTimersByTime(500);
  expect(told).toEqual(['SET_OFFLINE false']);
  told = [];
});

afterEach(() => {
  device.change({ online: true });
  stop();
  // Going back online may have dispatched again, and the next beforeEach expects exactly one
  // entry.
  told = [];
  vi.useRealTimers();
});

test('a network counts as lost after a moment, and as back at once', () => {
  device.change({ online: false });
  vi.advanceTimersByTime(1499);
  expect(isNetworkOnline()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(isNetworkOnline()).toBe(false);
  expect(told).toEqual(['SET_OFFLINE true']);
  device.change({ online: true });
  expect(isNetworkOnline()).toBe(true);
  expect(told).toEqual(['SET_OFFLINE true', 'SET_OFFLINE false', 'SYNC_USER_DATA_SAGA online']);
});

test('a short gap is no news, however often it comes', () => {
  // Each gap of 1400 ms is shorter than the 1500 that confirm a loss, and each return cancels the
  // confirmation. Three gaps don't add up.
  for (let gap = 0; gap < 3; gap++) {
    device.change({ online: false });
    vi.advanceTimersByTime(1400);
    device.change({ online: true });
    vi.advanceTimersByTime(1400);
  }
  expect(told).toEqual([]);
});

test('what happens while nobody looks counts once the app is back', () => {
  device.change({ online: false, appState: 'background' });
  vi.advanceTimersByTime(5000);
  expect(isNetworkOnline()).toBe(true);
  device.change({ appState: 'active' });
  // The 5000 ms in the background count for nothing: the confirmation starts on the return and
  // takes its full time.
  vi.advanceTimersByTime(1500);
  expect(told).toEqual(['SET_OFFLINE true']);
});

describe('while requests fail although there is a network', () => {
  const reach = vi.mocked(request);
  beforeEach(() => {
    reach.mockReset().mockRejectedValue(new TypeError('Failed to fetch'));
    // The device itself stays online here. Only the store says offline, which is what starts the
    // polling in watchServer.
    store.dispatch(setOffline(true));
    told = [];
  });

  // Returns the total number of requests so far, not those of this step.
  const asked = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    return reach.mock.calls.length;
  };

  test('the server is asked every three seconds, and later less and less, until it answers', async () => {
    // A connection that was lost on the way never tells.
    reach.mockReturnValueOnce(new Promise(() => {}));
    // The first poll comes after 3000 ms, and 120,000 / 3000 makes 40.
    expect([await asked(2999), await asked(1), await asked(3000), await asked(114_000)]).toEqual([
      0, 1, 2, 40,
    ]);
    // From the 40th poll on the pause doubles: 6 s, 12 s, 24 s, 48 s, then 60 s at most. The last
    // 600 s hold polls after 24, 72 and 132 s and then every 60 s up to 552 s, which makes ten.
    expect([await asked(6000), await asked(12_000), await asked(600_000)]).toEqual([41, 42, 52]);
    for (const standIn of [
      new Response(null, { status: 503 }),
      new Response('', { headers: { 'content-type': 'text/html; charset=utf-8' } }),
    ]) {
      reach.mockResolvedValue(standIn);
      await asked(60_000);
      expect(told).toEqual([]);
    }
    reach.mockResolvedValue(new Response());
    const last = await asked(60_000);
    expect(told).toEqual(['SET_OFFLINE false', 'SYNC_USER_DATA_SAGA online']);
    // The store is online again, so the poll that was already planned has been cancelled.
    expect(await asked(120_000)).toBe(last);
  });

  test('nobody asks for an app that isn’t looked at, and at once again for one that is', async () => {
    device.change({ appState: 'background' });
    await vi.advanceTimersByTimeAsync(120_000);
    expect(reach).not.toHaveBeenCalled();
    device.change({ appState: 'active' });
    expect(await asked(3000)).toBe(1);
  });
});
