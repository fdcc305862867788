/** Brings the commits of a resident database to its durable copy, in order and each of them once. */
import { beforeComingBack } from '@platform/restart';
import { call } from './call';
import type { Entry, Journal } from './journal';

interface Source {
  name: string;
  journal: Journal;
  /** The whole database, bearing the number of its last commit. */
  image(number: number): Uint8Array<ArrayBuffer>;
  onTrouble(error: unknown): void;
}

export class Saver {
  readonly #source: Source;
  /** The number of the last commit that the durable copy has. */
  #saved: number;
  /** Commits that the durable copy doesn't have yet. */
  readonly #commits: Entry[];
  #sending: Promise<void> | undefined;

  /** Continues with the commits that an earlier page left in the journal. */
  constructor(source: Source, saved: number, left: readonly Entry[]) {
    this.#source = source;
    this.#saved = saved;
    this.#commits = [...left];
    this.#sendWaiting();
    // Retries when the app is hidden or shown: the user may have freed space, and a hidden app may be closed without
    // another chance.
    document.addEventListener('visibilitychange', () => this.#sendWaiting());
    // What the journal has no room for would be gone with this page. The first try may be the one that finds the files
    // lost; then another worker opens them.
    beforeComingBack(() => this.settled().catch(() => this.settled()));
  }

  commit(entry: Entry): void {
    this.#commits.push(entry);
    this.#source.journal.write(this.#saved + this.#commits.length, entry);
    this.#send();
  }

  /** Settles once everything committed until now is safe. */
  async settled(): Promise<void> {
    if (this.#commits.length) await (this.#sending ?? this.#start());
  }

  #sendWaiting(): void {
    if (this.#commits.length) this.#send();
  }

  #send(): void {
    // Commits that failed stay queued, and are retried with the next one or when the app is left or comes back.
    if (!this.#sending) this.#start().catch((error) => this.#source.onTrouble(error));
  }

  #start(): Promise<void> {
    this.#sending = this.#sendAll();
    return this.#sending;
  }

  async #sendAll(): Promise<void> {
    const { name, journal, image } = this.#source;
    let whole = false;
    try {
      // Waits for the end of the current step, so that its commits are sent together.
      await null;
      while (this.#commits.length) {
        const commits = [...this.#commits];
        const number = this.#saved + commits.length;
        const patches = commits.filter((entry) => entry !== 'image');
        if (whole || patches.length < commits.length) {
          const bytes = image(number);
          await call('saveImage', [name, bytes], [bytes.buffer]);
        } else if (!(await call('savePatches', [name, this.#saved + 1, patches]))) {
          whole = true;
          continue;
        }
        this.#commits.splice(0, commits.length);
        this.#saved = number;
        journal.forget(number);
        whole = false;
      }
    } finally {
      this.#sending = undefined;
    }
  }
}
