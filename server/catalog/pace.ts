import { setTimeout } from 'node:timers/promises';

/** Long work pauses now and then, so that the server goes on answering meanwhile, and ends when it is told to. */
export class Pace {
  readonly #stop: AbortSignal;
  readonly #stretch: number;
  #since = performance.now();

  /** `stretch` is for how many milliseconds everybody else may have to wait at a time. */
  constructor(stop: AbortSignal, stretch = 12) {
    this.#stop = stop;
    this.#stretch = stretch;
  }

  /** Cheap enough to be asked at every row. */
  get due(): boolean {
    return performance.now() - this.#since > this.#stretch;
  }

  async rest(): Promise<void> {
    // A moment of real time: an answer takes several steps, each of which waits for a file or a socket.
    await setTimeout(1);
    this.#stop.throwIfAborted();
    this.#since = performance.now();
  }
}
