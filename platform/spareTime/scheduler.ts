/**
 * A scheduler for work that fits into the time that frames leave over. Most of the cost of changing a page comes after
 * the script, in layout, painting and the network. It is estimated as a multiple of the script's time: a fast phone
 * does several steps in each frame, a slow one a step every few frames, and neither drops a frame.
 */

/** In milliseconds. A page that stands still has more, but may move at any moment. */
const FRAME = 16;
/** Milliseconds that a frame must have left to run a step. */
const LEAST_LEFT = 8;
/** Even a page that never has time does a step this often. */
const LONGEST_WAIT = 100;

/** In the order in which they were scheduled, so that the longest waiting one runs first. */
const waiting = new Set<FrameTask>();
/** Milliseconds by which steps have overrun the spare time that they had. */
let debt = 0;
let lastStep = 0;
let isPlanned = false;

/** A task in steps, each of which has to be scheduled. */
export class FrameTask {
  /** Urgent tasks run before all others. */
  isUrgent = false;
  /** How long the last step took, in milliseconds. */
  cost = 0;
  readonly #step: () => void;
  readonly #weight: number;

  /** @param weight How many times its own script a step costs in all. */
  constructor(step: () => void, weight: number) {
    this.#step = step;
    this.#weight = weight;
  }

  schedule(): void {
    waiting.add(this);
    plan();
  }

  cancel(): void {
    waiting.delete(this);
  }

  async run(): Promise<void> {
    waiting.delete(this);
    const start = performance.now();
    // Browsers begin a download only when the script has paused.
    await this.#step();
    lastStep = performance.now();
    // The limits correct for a clock that is too coarse, and for a delay that the step didn't cause.
    this.cost = Math.min(Math.max((lastStep - start) * this.#weight, 1), 3 * FRAME);
  }
}

function plan(): void {
  if (isPlanned || waiting.size === 0) return;
  isPlanned = true;
  if (typeof requestIdleCallback === 'function')
    requestIdleCallback((idle) => spend(Math.min(idle.timeRemaining(), FRAME)), { timeout: LONGEST_WAIT });
  else requestAnimationFrame(() => spend(FRAME / 2));
}

const next = (): FrameTask | undefined => [...waiting].find(({ isUrgent }) => isUrgent) ?? [...waiting][0];

async function spend(timeLeft: number): Promise<void> {
  const isOverdue = performance.now() - lastStep >= LONGEST_WAIT;
  let credit = timeLeft - (isOverdue ? 0 : debt);
  try {
    // Only a frame's first step may take longer than the time that is left.
    let isAffordable = isOverdue || (debt === 0 && timeLeft >= LEAST_LEFT);
    for (let task = next(); task && isAffordable; task = next()) {
      await task.run();
      credit -= task.cost;
      isAffordable = credit >= Math.max(next()?.cost ?? 0, LEAST_LEFT / 2);
    }
  } finally {
    debt = Math.max(0, -credit);
    isPlanned = false;
    plan();
  }
}
