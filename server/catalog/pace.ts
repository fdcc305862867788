import { setTimeout } from 'node:timers/promises';

/** Long work pauses now and then, so that the server goes on answering meanwhile, and ends when it is told to. */
export class Pace {
  readonly #stop: AbortSignal;
  #since = performance.now();

  constructor(stop: AbortSignal) {
    this.#stop = stop;
  }

  /** Cheap enough to be asked at every row. */
  get due(): boolean {
    return performance.now() - this.#since > 12;
  }

  async rest(): Promise<void> {
    // A moment of real time: an answer takes several steps, each of which waits for a file or a socket.
    await setTimeout(1);
    this.#stop.throwIfAborted();
    this.#since = performance.now();
  }
}
