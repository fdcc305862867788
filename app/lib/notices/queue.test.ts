/*
 * Tests the queue of notices through its exported functions, on fake timers and with a fresh copy
 * of the module for each test. No layer draws anything here, so the tests call markShown
 * themselves to start a notice's time. They then look at the ids left in the queue, or at how many
 * changes subscribers heard of.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

type Queue = typeof import('./queue');

let queue: Queue;
let changes: number;

beforeEach(async () => {
  vi.useFakeTimers();
  // The queue, the next id and the timer live in the module. Without the reset, notices of one
  // test would turn up in the next.
  vi.resetModules();
  queue = await import('./queue');
  changes = 0;
  queue.subscribeNotices(() => changes++);
});
afterEach(() => vi.useRealTimers());

const ids = () => queue.getNotices().queue.map(({ id }) => id);
const star = { kind: 'added', watchlistId: '1', itemId: '5' } as const;

test('repeats become one notice, and what only looks alike does not', () => {
  const { notify } = queue;
  const first = notify('Saved!', 'success');
  queue.markShown(first);
  vi.advanceTimersByTime(2000);
  expect(notify('Saved!', 'success', { long: true })).toBe(first);
  const byKey = { messageKey: 'toasts:saved' };
  // These differ from the first in kind, or from each other in form or parameters, so each gets an
  // id of its own.
  const others = [
    notify('Saved!'),
    notify(byKey),
    notify({ ...byKey, params: { n: 1 } }),
    notify({ ...byKey, params: { n: 2 } }),
  ];
  // Null parameters count the same as none.
  expect(notify({ ...byKey, params: null })).toBe(others[1]);
  expect(ids()).toEqual([first, ...others]);
  // The repeat has not made it longer.
  vi.advanceTimersByTime(500);
  // 2000 + 500 ms is the short time, counted from markShown. The repeat asked for `long` in vain.
  expect(ids()).toEqual(others);
});

test.each([[''], ['  \n'], [{ messageKey: ' ' }], [null], [undefined]])('%j says nothing', (message) => {
  expect(queue.notify(message as string)).toBe(-1);
  expect(changes).toBe(0);
});

test('the time of a notice begins when it comes on screen', () => {
  const { notify, markShown } = queue;
  const waits = [
    [notify('short'), 2500],
    [notify('long', 'info', { long: true }), 4000],
    [notify('failed', 'error'), 4000],
  ] as const;
  for (const [id, time] of waits) {
    // Nothing runs out while the head hasn't been marked as shown, however long that takes.
    vi.advanceTimersByTime(10_000);
    expect(ids()[0]).toBe(id);
    markShown(id);
    vi.advanceTimersByTime(time - 1);
    expect(ids()[0]).toBe(id);
    vi.advanceTimersByTime(1);
    expect(ids()).not.toContain(id);
  }
});

test('the time of a notice stands still while somebody is at its buttons', () => {
  const id = queue.notifyWatchlist(star);
  queue.markShown(id);
  vi.advanceTimersByTime(3000);
  queue.holdTime(true);
  vi.advanceTimersByTime(60_000);
  queue.holdTime(false);
  // 3000 of the 4000 ms had passed before the hold, so 1000 are left after it. The minute in
  // between doesn't count.
  vi.advanceTimersByTime(999);
  expect(ids()).toEqual([id]);
  vi.advanceTimersByTime(1);
  expect(ids()).toEqual([]);
});

test('a newer star takes the place of the older one, with its whole time', () => {
  const first = queue.notifyWatchlist(star);
  const text = queue.notify('Saved!');
  queue.markShown(first);
  vi.advanceTimersByTime(3000);
  const second = queue.notifyWatchlist({ ...star, kind: 'removed' });
  expect(queue.getNotices()).toMatchObject({ shownId: second });
  expect(ids()).toEqual([second, text]);
  // The older star had 1000 ms left, but its timer was replaced by one of 4000 for the newer.
  vi.advanceTimersByTime(3999);
  expect(ids()).toEqual([second, text]);
  vi.advanceTimersByTime(1);
  expect(ids()).toEqual([text]);
});

test('another account sees no stars of the last one, and a text goes on undisturbed', () => {
  const text = queue.notify('Saved!');
  queue.notifyWatchlist(star);
  queue.markShown(text);
  queue.dropAccountNotices();
  expect(queue.getNotices()).toMatchObject({ shownId: text });
  // None of the next four calls has anything to change: no star is left, no notice has the id 99,
  // the text is already shown, and the background is null already. Subscribers must not hear of
  // them.
  const before = changes;
  queue.dropAccountNotices();
  queue.dismissNotice(99);
  queue.markShown(text);
  queue.setBackgroundNotice(null);
  expect(changes).toBe(before);
  vi.advanceTimersByTime(2500);
  expect(ids()).toEqual([]);
});
