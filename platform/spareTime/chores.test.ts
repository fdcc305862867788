/*
 * Checks how `Chore` shares out idle time, on a clock that moves only when a step or a frame moves
 * it. An endless chore logs its letter at each step and asks again, while `frames` plays the
 * browser and gathers the letters frame by frame.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let now: number;
let onIdle: ((idle: { timeRemaining(): number }) => void) | undefined;
let steps: string[];
let Chore: typeof import('./chores').Chore;

beforeEach(async () => {
  now = 0;
  steps = [];
  onIdle = undefined;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.stubGlobal('requestIdleCallback', (callback: typeof onIdle) => (onIdle = callback));
  vi.resetModules();
  ({ Chore } = await import('./chores'));
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Work without an end, each step of which costs three times the given script time. */
function endless(name: string, milliseconds: number) {
  const chore = new Chore(() => {
    now += milliseconds;
    steps.push(name);
    chore.ask();
  }, 3);
  chore.ask();
  return chore;
}

/** The steps that were done in each of so many frames. */
const frames = (count: number, timeLeft: number) =>
  Array.from({ length: count }, () => {
    now += 16;
    onIdle!({ timeRemaining: () => timeLeft });
    return steps.splice(0).join('');
  });

// With the weight of 3, a step of 8 ms counts as 24 ms against 10 ms a frame, so empty frames
// follow it. Without any time left, the step comes in the seventh frame, at 112 ms.
test.each([
  ['a fast phone does several steps in a frame', 1, 12, ['aaa', 'aaa']],
  ['a slow one pays for a step with the frames after it', 8, 10, ['a', '', 'a', '', '', 'a']],
  ['one without any time still gets on', 1, 0, ['', '', '', '', '', '', 'a', '']],
])('%s', (_, milliseconds, timeLeft, expected) => {
  endless('a', milliseconds);
  expect(frames(expected.length, timeLeft)).toEqual(expected);
});

test('chores take turns, unless one is urgent or has been cancelled', () => {
  endless('a', 2);
  const other = endless('b', 2);
  expect(frames(2, 12)).toEqual(['ab', 'ab']);
  other.isUrgent = true;
  expect(frames(1, 12)).toEqual(['bb']);
  // The last step of b has asked for another, so cancelling must drop a request that already
  // waits.
  other.cancel();
  expect(frames(1, 12)).toEqual(['aa']);
});
