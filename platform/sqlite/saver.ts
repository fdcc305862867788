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
    this.#send();
    // Retries when the app is hidden or shown: the user may have freed space, and a hidden app may be closed without
    // another chance.
    document.addEventListener('visibilitychange', () => this.#send());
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
    const last = this.#saved + this.#commits.length;
    while (this.#saved < last) await (this.#sending ?? this.#start());
  }

  /** Commits that failed stay queued, and are retried with the next one or when the app is left or comes back. */
  #send(): void {
    if (this.#commits.length && !this.#sending) this.#start().catch((error) => this.#source.onTrouble(error));
  }

  /** Sends what waits now; what is committed meanwhile goes together after that. */
  #start(): Promise<void> {
    const sending = this.#sendWaiting().finally(() => (this.#sending = undefined));
    sending.then(
      () => this.#send(),
      () => {},
    );
    return (this.#sending = sending);
  }

  async #sendWaiting(): Promise<void> {
    // Waits for the end of the current step, so that its commits are sent together.
    await null;
    const patches = this.#commits.filter((entry) => entry !== 'image');
    const first = this.#saved + 1;
    const isPatched =
      patches.length === this.#commits.length &&
      (await call('savePatches', [this.#source.name, first, patches]));
    if (isPatched) this.#arrived(patches.length);
    else await this.#saveImage();
  }

  async #saveImage(): Promise<void> {
    const count = this.#commits.length;
    const image = this.#source.image(this.#saved + count);
    await call('saveImage', [this.#source.name, image], [image.buffer]);
    this.#arrived(count);
  }

  #arrived(count: number): void {
    this.#commits.splice(0, count);
    this.#saved += count;
    this.#source.journal.forget(this.#saved);
  }
}
