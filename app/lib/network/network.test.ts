import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { bindStore, type AppStore } from '@app/store/handle';
import { isNetworkOnline } from './index';
import { watchNetwork } from './useNetworkStatus';

let told: string[] = [];
let stop = () => {};

bindStore({
  dispatch: ({ type, offline, reason }: { type: string; offline?: boolean; reason?: string }) =>
    told.push(`${type} ${offline ?? reason}`),
} as unknown as AppStore);

beforeEach(() => {
  vi.useFakeTimers();
  device.change({ online: true, appState: 'active' });
  stop = watchNetwork();
  vi.advanceTimersByTime(500);
  expect(told).toEqual(['SET_OFFLINE false']);
  told = [];
});

afterEach(() => {
  device.change({ online: true });
  stop();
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
  vi.advanceTimersByTime(1500);
  expect(told).toEqual(['SET_OFFLINE true']);
});
