/*
 * Tests the order in which the queue installs categories and how it treats those in back-off. The
 * install itself is mocked: each call is noted in a shared list and stays pending until the test
 * ends it with an error, so the test decides when the queue may go on.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { bootstrapCategory, isBootstrapInflight } from '.';
import { getBootstrapBackoff, recordBootstrapFailure } from './backoff';
import {
  clearBootstrapQueue,
  enqueueBackgroundBootstraps,
  getBootstrapQueue,
  prioritizeCategory,
  retryCategory,
} from './queue';
import type { CategoryId } from '../regions';
import { clearBootstrapped, getCatalogStatus } from '../status';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('.');

/** Installs in the order in which they began, each with the way to end it. */
let installs: [CategoryId, end: () => void][];

beforeEach(() => {
  installs = [];
  vi.mocked(bootstrapCategory).mockImplementation(
    (category) =>
      new Promise((_, fail) => installs.push([category, () => fail(new Error('The network is gone'))])),
  );
  vi.mocked(isBootstrapInflight).mockImplementation((category) => installs.at(-1)?.[0] === category);
});

afterEach(async () => {
  // The queue is emptied first, or ending the running install would start the next one.
  clearBootstrapQueue();
  await endInstall();
  clearBootstrapped();
});

async function endInstall() {
  installs.at(-1)?.[1]();
  // A timer fires after the pending promise callbacks, which gives the queue its chance to begin
  // the next install.
  await new Promise((resolve) => setTimeout(resolve));
}
const order = () => installs.map(([category]) => category);

test('installs one after another, the one that is looked at first, and goes on after a failure', async () => {
  enqueueBackgroundBootstraps([3, 85]);
  expect([order(), getBootstrapQueue()]).toEqual([[3], [85]]);
  // Category 3 is running already, so this adds nothing to the queue.
  prioritizeCategory(3);
  prioritizeCategory(1001);
  expect(getBootstrapQueue()).toEqual([1001, 85]);
  await endInstall();
  await endInstall();
  expect(order()).toEqual([3, 1001, 85]);
});

test('a failure that stays has the category wait, ever longer, unless the user asks', async () => {
  const now = Date.now();
  const waits = Array.from({ length: 7 }, () => {
    recordBootstrapFailure(85, 'It is damaged.', now);
    return (getBootstrapBackoff(85, now)!.nextAt - now) / 60_000;
  });
  // The wait doubles from 15 minutes; the sixth would be 480 and is cut to the limit of 360.
  expect(waits).toEqual([15, 30, 60, 120, 240, 360, 360]);
  // The clock was set back.
  expect(getBootstrapBackoff(85, now - 60_000)).toBeNull();

  enqueueBackgroundBootstraps([85]);
  // Being looked at doesn't lift the back-off: nothing starts, and the stored message shows as the
  // status. Only the retry below gets past it.
  prioritizeCategory(85);
  expect(order()).toEqual([]);
  expect(getCatalogStatus().category[85]).toMatchObject({ status: 'error', error: 'It is damaged.' });
  retryCategory(85);
  expect(order()).toEqual([85]);
});
