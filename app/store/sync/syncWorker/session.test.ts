/*
 * Starts the workers on a database that still has an owner and a list while the store has no user,
 * and expects both to be gone afterwards.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { openUserDataDb } from '@app/lib/userData/db';
import { getListRecords, getSyncState } from '@app/lib/userData/reads';
import { aList } from '@app/lib/userData/testing/collection';
import { createList, setSyncUser } from '@app/lib/userData/writes';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));

test('a sign-out that was cut short is finished by the next start', async () => {
  openUserDataDb();
  // Gives the database an owner without any sign-in reaching the store, the mismatch that
  // reconcileOnRehydrate answers with clearData.
  setSyncUser('ann', null);
  createList(aList('7'));
  expect(getListRecords()).toHaveLength(1);

  // The page went after the user had left, and before their collection did.
  const { startWorkers } = await import('../../index');
  await startWorkers();
  expect(getListRecords()).toEqual([]);
  expect(getSyncState().userId).toBeNull();
});
