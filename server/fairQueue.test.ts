/*
 * Checks in which order `FairQueue` starts tasks, and whom it makes wait or refuses. Each test
 * asks for tasks through `watch`, which records their starts and keeps them running until the test
 * finishes them by hand. Since starts follow through promises, a test has to await `settled` or
 * `finish` before it looks at the record.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Crowded, FairQueue, type Who } from './fairQueue.ts';

afterEach(() => vi.restoreAllMocks());

/**
 * An immediate runs after all pending promise callbacks, so the queue has started whatever it can
 * by then.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve));

/** Notes which tasks have started, and lets each be finished by hand. */
function watch(queue: FairQueue) {
  const started: string[] = [];
  const finishing = new Map<string, () => void>();
  return {
    started,
    ask: (task: string, who: Who, until?: Promise<void>) =>
      queue.run(
        who,
        () => {
          started.push(task);
          return new Promise<void>((resolve) => finishing.set(task, resolve));
        },
        until,
      ),
    async finish(task: string) {
      // The task must have started, since its resolver is stored at that moment; otherwise this
      // call throws.
      finishing.get(task)!();
      await settled();
    },
  };
}

test('callers get the next place in turn, and so do the parts of each', async () => {
  const { started, ask, finish } = watch(new FairQueue({ each: 1, total: 1 }));
  void ask('running', ['somebody']);
  for (const task of ['a phone 1', 'a phone 2', 'a phone 3']) void ask(task, ['a phone network', 'a phone']);
  void ask('another phone', ['a phone network', 'another phone']);
  void ask('home', ['home']);
  await settled();
  // The list grows during the loop: finishing one task starts the next, whose name is then read
  // from it.
  for (let next = 0; next < 6; next++) await finish(started[next]!);
  // After "a phone 1" the network goes behind "home", and within the network "a phone" goes behind
  // "another phone".
  expect(started).toEqual(['running', 'a phone 1', 'home', 'another phone', 'a phone 2', 'a phone 3']);
});

test('a caller has a share of the places, also while an answer is being read', async () => {
  const { started, ask, finish } = watch(new FairQueue({ each: 2, total: 3 }));
  let read = () => {};
  void ask('ann 1', ['ann'], new Promise((resolve) => (read = resolve)));
  void ask('ann 2', ['ann']);
  void ask('ann 3', ['ann']);
  void ask('bob 1', ['bob']);
  void ask('bob 2', ['bob']);
  await settled();
  expect(started).toEqual(['ann 1', 'ann 2', 'bob 1']);
  // The work of "ann 1" is done, but its place stays taken until `read` is called, so all three
  // places are still in use.
  await finish('ann 1');
  expect(started).toHaveLength(3);
  read();
  await settled();
  expect(started.slice(3)).toEqual(['ann 3']);
  await finish('ann 2');
  expect(started.slice(4)).toEqual(['bob 2']);
});

test('callers with slow tasks leave a place to the others, for a minute', async () => {
  // The queue measures by `performance.now`, so the test moves time by hand instead of waiting.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const { started, ask, finish } = watch(new FairQueue({ each: 1, total: 2, slow: 1 }));
  const both = async (round: number) => {
    for (const caller of ['slow', 'slower']) void ask(`${caller} ${round}`, [caller]);
    await settled();
    // Empties the record, so that each expectation sees just the tasks started since the last one.
    return started.splice(0);
  };
  expect(await both(1)).toEqual(['slow 1', 'slower 1']);
  // 1500 ms is above the limit of 1000, so both callers count as slow until 61,500.
  now += 1500;
  await finish('slow 1');
  await finish('slower 1');
  // "slower 2" waits although one of the two places is free, because slow callers may hold one.
  // "quick" gets the other at once.
  expect(await both(2)).toEqual(['slow 2']);
  void ask('quick', ['quick']);
  await settled();
  expect(started.splice(0)).toEqual(['quick']);
  await finish('quick');
  await finish('slow 2');
  await finish('slower 2');
  expect(started.splice(0)).toEqual(['slower 2']);
  // The clock is now at 62,500, past the minute. The tasks of the second round took no time, so
  // they did not prolong it.
  now += 61_000;
  expect(await both(3)).toEqual(['slow 3', 'slower 3']);
});

test('when too many wait, whoever has most waiting gives way', async () => {
  const { ask } = watch(new FairQueue({ each: 1, total: 1, waiting: 5 }));
  const refused: string[] = [];
  for (const [task, who] of [
    ['running', ['crowd']],
    ['crowd, one 1', ['crowd', 'one']],
    ['crowd, two 1', ['crowd', 'two']],
    ['crowd, two 2', ['crowd', 'two']],
    ['crowd, two 3', ['crowd', 'two']],
    ['ann', ['ann']],
    ['bob', ['bob']],
    ['cleo', ['cleo']],
  ] satisfies [string, Who][]) {
    ask(task, who).catch((error) => {
      expect(error).toBeInstanceOf(Crowded);
      refused.push(task);
    });
  }
  await settled();
  // Six wait when "bob" comes, four of them from the crowd and three of those from its part "two",
  // whose last one goes. With "cleo" it happens again, three against one each.
  expect(refused).toEqual(['crowd, two 3', 'crowd, two 2']);
});
