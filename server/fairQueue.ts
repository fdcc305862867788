// A queue for what many callers share, such as connections to the database. Each caller has a share of its places, and
// those who wait get the next free one in turn: whoever has a thousand tasks keeps the others waiting for one of them.

/**
 * A caller, and the part of it that asks, such as a customer and one of its networks. The parts of a caller take turns
 * as well.
 */
export type Who = readonly [caller: string, part?: string];

interface Most {
  /** How many tasks of one caller run at once. */
  each: number;
  /** How many tasks of all callers together run at once. */
  total?: number;
  /** How many of these belong to slow callers, so that the others always find a place soon. */
  slow?: number;
  /** How many tasks wait. When there is one more, whoever has most of them gives way. */
  waiting?: number;
}

/** Too many tasks are waiting. The caller may try again later. */
export class Crowded extends Error {
  override name = 'Crowded';
}

interface Task {
  start(): void;
  refuse(reason: Crowded): void;
}

/** Milliseconds: a caller is slow for a minute after a task that took longer than a second. */
const SLOW = 1000;
const SLOW_FOR = 60_000;

export class FairQueue {
  readonly #most: Required<Most>;
  /** How many tasks of each caller are running. */
  readonly #running = new Map<string, number>();
  #runningTasks = 0;
  /** The waiting tasks of each caller, by its parts. Callers and parts are in the order of their turns. */
  readonly #waiting = new Map<string, Map<string, Task[]>>();
  #waitingTasks = 0;
  /** The slow callers, with the times at which they no longer are. */
  readonly #slow = new Map<string, number>();

  constructor({ each, total = Infinity, slow = total, waiting = Infinity }: Most) {
    this.#most = { each, total, slow, waiting };
  }

  /**
   * Runs the task when its turn comes. Throws `Crowded` if it has to give way before. With `until`, its place stays
   * taken until then.
   */
  async run<Result>(who: Who, work: () => Promise<Result>, until?: Promise<unknown>): Promise<Result> {
    await new Promise<void>((start, refuse) => this.#add(who, { start, refuse }));
    const [caller] = who;
    const started = performance.now();
    try {
      return await work();
    } finally {
      if (performance.now() - started > SLOW) this.#noteSlow(caller);
      if (until) void until.then(() => this.#leave(caller));
      else this.#leave(caller);
    }
  }

  #add([caller, part = '']: Who, task: Task) {
    const parts = this.#waiting.get(caller) ?? new Map<string, Task[]>();
    const tasks = parts.get(part) ?? [];
    tasks.push(task);
    this.#waiting.set(caller, parts.set(part, tasks));
    this.#waitingTasks++;
    this.#startNext();
    if (this.#waitingTasks > this.#most.waiting) {
      const caller = largest(this.#waiting, (parts) => sum([...parts.values()].map(({ length }) => length)));
      const part = largest(this.#waiting.get(caller)!, ({ length }) => length);
      this.#take(caller, part, 'last').refuse(new Crowded('Too many requests are waiting'));
    }
  }

  /** Starts as many tasks as there are places for. */
  #startNext() {
    for (const [caller, parts] of this.#waiting) {
      if (!this.#hasPlaceFor(caller)) continue;
      this.#running.set(caller, (this.#running.get(caller) ?? 0) + 1);
      this.#runningTasks++;
      this.#take(caller, [...parts.keys()][0]!, 'first').start();
    }
  }

  /** Takes a task out of the line. Its caller and part have had their turn, and go to the end. */
  #take(caller: string, part: string, which: 'first' | 'last'): Task {
    const parts = this.#waiting.get(caller)!;
    const tasks = parts.get(part)!;
    const task = which === 'first' ? tasks.shift()! : tasks.pop()!;
    parts.delete(part);
    if (tasks.length) parts.set(part, tasks);
    this.#waiting.delete(caller);
    if (parts.size) this.#waiting.set(caller, parts);
    this.#waitingTasks--;
    return task;
  }

  #hasPlaceFor(caller: string): boolean {
    const { each, total, slow } = this.#most;
    if ((this.#running.get(caller) ?? 0) >= each || this.#runningTasks >= total) return false;
    if (!this.#isSlow(caller)) return true;
    return sum([...this.#running].map(([other, tasks]) => (this.#isSlow(other) ? tasks : 0))) < slow;
  }

  #leave(caller: string) {
    const left = this.#running.get(caller)! - 1;
    if (left) this.#running.set(caller, left);
    else this.#running.delete(caller);
    this.#runningTasks--;
    this.#startNext();
  }

  #isSlow(caller: string): boolean {
    return (this.#slow.get(caller) ?? 0) > performance.now();
  }

  #noteSlow(caller: string) {
    for (const other of this.#slow.keys()) if (!this.#isSlow(other)) this.#slow.delete(other);
    this.#slow.set(caller, performance.now() + SLOW_FOR);
  }
}

const sum = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + number, 0);

/** The key with the largest value. */
const largest = <Value>(map: ReadonlyMap<string, Value>, sizeOf: (value: Value) => number): string =>
  [...map].reduce((most, next) => (sizeOf(next[1]) > sizeOf(most[1]) ? next : most))[0];
