/*
 * Drives `takeNewVersion` with a fake container whose waiting worker ignores the message, so that
 * only the timeout can settle it.
 */
import { expect, test, vi } from 'vitest';
import { restart } from '@platform/restart';
import { takeNewVersion } from '.';

vi.mock('@platform/restart', () => ({ restart: vi.fn() }));

test('a new version that takes over too late for the start begins another one', async () => {
  vi.useFakeTimers();
  const container = Object.assign(new EventTarget(), {
    controller: {},
    getRegistration: async () => ({ waiting: { postMessage() {} } }),
  });
  vi.stubGlobal('navigator', { serviceWorker: container });
  const isTaken = takeNewVersion();
  // The async variant also lets the awaited registration resolve, so the 3000 ms timer gets set
  // and fires within these 10,000.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await isTaken).toBe(false);
  expect(restart).not.toHaveBeenCalled();
  container.dispatchEvent(new Event('controllerchange'));
  expect(restart).toHaveBeenCalledTimes(1);
});
