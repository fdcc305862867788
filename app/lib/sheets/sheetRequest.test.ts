/*
 * Checks the ownership rules of a request store, and counts the calls to its listener to show
 * which actions change nothing.
 */
import { expect, test } from 'vitest';
import { createSheetRequestStore } from './sheetRequest';

test('a screen closes and changes only what it opened itself, and an update is no new opening', () => {
  const store = createSheetRequestStore<{ owner?: object; count: number }>();
  const [mine, theirs] = [{}, {}];
  let calls = 0;
  store.subscribe(() => calls++);

  store.update(mine, { count: 1 });
  store.open({ owner: mine, count: 1 });
  // The smuggled seq of 40 loses to the store's own count, which is 2 at this second opening.
  store.open({ owner: theirs, count: 2, seq: 40 } as never);
  const opened = store.get();
  expect(opened).toEqual({ owner: theirs, count: 2, seq: 2 });
  expect(calls).toBe(2);

  store.close(mine);
  store.update(mine, { count: 9 });
  expect(store.get()).toBe(opened);
  expect(calls).toBe(2);

  store.update(theirs, { count: 3 });
  expect(store.get()).toEqual({ owner: theirs, count: 3, seq: 2 });
  expect(opened?.count).toBe(2);

  store.close();
  store.close();
  expect(store.get()).toBeNull();
  // Two openings, one update and one close.
  expect(calls).toBe(4);
});
