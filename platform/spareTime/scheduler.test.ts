/*
 * Checks which tasks `FrameTask` runs in which frame, without real time or a real browser. Each
 * step moves the fake clock, logs a letter and schedules its task again; `frames` then calls the
 * captured idle callback and turns the log into one string per frame.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let now: number;
let onIdle: ((idle: { timeRemaining(): number }) => Promise<void>) | undefined;
let steps: string[];
let FrameTask: typeof import('./scheduler').FrameTask;

beforeEach(async () => {
  now = 0;
  steps = [];
  onIdle = undefined;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.stubGlobal('requestIdleCallback', (callback: typeof onIdle) => (onIdle = callback));
  // Without a fresh module, tasks that an earlier test left scheduled could take turns in this
  // one.
  vi.resetModules();
  ({ FrameTask } = await import('./scheduler'));
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Work without an end, each step of which costs three times the given script time. */
function endless(name: string, milliseconds: number) {
  const task = new FrameTask(() => {
    now += milliseconds;
    steps.push(name);
    task.schedule();
  }, 3);
  task.schedule();
  return task;
}

/** Runs `count` frames and returns the steps that were done in each. */
async function frames(count: number, timeLeft: number): Promise<string[]> {
  const done: string[] = [];
  while (done.length < count) {
    now += 16;
    // The callback is asynchronous here, so the steps are gathered only after its promise
    // resolves.
    await onIdle!({ timeRemaining: () => timeLeft });
    done.push(steps.splice(0).join(''));
  }
  return done;
}

test.each([
  ['a fast phone does several steps in a frame', 1, 12, ['aaa', 'aaa']],
  ['a slow one pays for a step with the frames after it', 8, 10, ['a', '', '', 'a']],
  ['one without any time still gets on', 1, 0, ['', '', '', '', '', '', 'a', '']],
])('%s', async (_, milliseconds, timeLeft, expected) => {
  endless('a', milliseconds);
  expect(await frames(expected.length, timeLeft)).toEqual(expected);
});

test('tasks take turns, unless one is urgent or has been cancelled', async () => {
  endless('a', 2);
  const other = endless('b', 2);
  // A step of 2 ms counts as 6, so two of them fill the 12 ms of a frame.
  expect(await frames(2, 12)).toEqual(['ab', 'ab']);
  other.isUrgent = true;
  expect(await frames(1, 12)).toEqual(['bb']);
  // It is still urgent, yet a gets both places again.
  other.cancel();
  expect(await frames(1, 12)).toEqual(['aa']);
});
