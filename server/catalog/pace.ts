import { setTimeout } from 'node:timers/promises';

/**
 * Keeps long computations from blocking the server: they check `due` at every step and then await `rest()`, which lets
 * other requests run. An abort signal ends them.
 */
export class Pace {
  readonly #stop: AbortSignal;
  readonly #stretch: number;
  readonly #rest: number;
  #since = performance.now();

  /**
   * `stretch` is how many milliseconds may pass between two rests, and thus how long other requests may have to wait.
   * `rest` is how many a rest takes: an answer has many steps, and each of them may have to wait for a stretch.
   */
  constructor(stop: AbortSignal, stretch = 12, rest = 1) {
    this.#stop = stop;
    this.#stretch = stretch;
    this.#rest = rest;
  }

  /** Whether it is time to rest. Cheap enough to be checked for every row. */
  get due(): boolean {
    return performance.now() - this.#since > this.#stretch;
  }

  async rest(): Promise<void> {
    // A real timer instead of `setImmediate`: an answer takes several steps, each of which waits for a file or a
    // socket.
    await setTimeout(this.#rest);
    this.#stop.throwIfAborted();
    this.#since = performance.now();
  }
}
