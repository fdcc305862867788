/*
 * Exercises the status store across restarts of the app, which restart() imitates by dropping the
 * loaded modules and importing the store afresh. What was written to the key-value store is then
 * the only thing that carries over. The tests reach the store through the variable status, so
 * restart() has to run before its first use in a test.
 */
import '@app/testing/browser';
import { keyValueStore } from '@platform/keyValue';
import { beforeEach, expect, test, vi } from 'vitest';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const stored = keyValueStore();
const KEY = 'catalog.bootstrapped';

/** The module as it is after a start of the app. */
let status: typeof import('./status');
const restart = async () => {
  vi.resetModules();
  status = await import('./status');
};
beforeEach(() => stored.keys().forEach(stored.remove));

// Only category 3 counts in the first row: 85 has an older schema version, and 7 is no category.
// The array would pass for category 3 if read by index, since its element 3 is 6.
test.each([
  ['{"3": 6, "85": 5, "7": 6}', [3]],
  ['{"3": "6"}', []],
  ['[6, 6, 6, 6]', []],
  ['{"3": ', []],
  ['null', []],
])('after a start with %s stored, %j is installed', async (text, ready) => {
  stored.set(KEY, text);
  await restart();
  expect(([3, 85, 1001] as const).filter(status.isCategoryReady)).toEqual(ready);
  const phases = Object.values(status.getCatalogStatus().category).map((install) => install.status);
  expect(phases).toEqual(ready.length ? ['ready', 'idle', 'idle'] : ['idle', 'idle', 'idle']);
});

test('an install outlives the app until all are forgotten', async () => {
  await restart();
  status.markBootstrapped(85, 6);
  status.setValuesSyncedAt(85, 1234);
  expect(stored.keys()).toHaveLength(2);
  await restart();
  // Progress alone turns an idle category into a downloading one, while a queued one stays queued.
  status.setBootstrapStatus(1001, { progress: 0.2 });
  status.setBootstrapStatus(3, { status: 'queued' });
  status.setBootstrapStatus(3, { progress: 0.1 });
  const { bootstrapped, category, valuesSyncedAt } = status.getCatalogStatus();
  expect([bootstrapped, valuesSyncedAt]).toEqual([{ 85: 6 }, { 85: 1234 }]);
  expect(category[1001]).toMatchObject({ status: 'downloading', progress: 0.2 });
  expect(category[3]).toMatchObject({ status: 'queued', progress: 0.1 });

  // Forgetting the installs leaves the change counters, so 85 stays at 1.
  status.bumpCatalogVersion(85);
  status.clearBootstrapped();
  expect(stored.keys()).toEqual([]);
  expect(status.getCatalogStatus()).toMatchObject({
    bootstrapped: {},
    valuesSyncedAt: {},
    catalogVersion: { 85: 1 },
  });
  expect(status.getCatalogStatus().category[1001].status).toBe('idle');
});
