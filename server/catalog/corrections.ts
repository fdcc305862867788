/** Names and prices that were corrected by hand, each with the moment from which it is valid. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { writeAtomically } from '../writeAtomically.ts';
import { momentOf, type Moment } from './moments.ts';

interface Correction {
  id: number;
  at: Moment;
  name?: string;
  price?: number;
}

export class Corrections {
  readonly #file: string;
  readonly #all: Correction[] = [];
  readonly #byCard = new Map<number, Correction[]>();
  #writing: Promise<void> = Promise.resolve();

  private constructor(file: string, all: Correction[]) {
    this.#file = file;
    for (const correction of all) this.#keep(correction);
  }

  static async open(folder: string): Promise<Corrections> {
    const file = join(folder, 'corrections.json');
    const text = await readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return '[]';
      throw error;
    });
    return new Corrections(file, JSON.parse(text) as Correction[]);
  }

  get count(): number {
    return this.#all.length;
  }

  /** Stores a correction; resolves when it is on the disk. */
  async add(id: number, to: { name?: string; price?: number }, now: number): Promise<void> {
    // Clients ask for changes after the last one that they know, so no two may have the same moment.
    let at = momentOf(now);
    while (this.#all.some((other) => other.at === at)) at += 1000;
    this.#keep({ id, at, ...to });
    const text = JSON.stringify(this.#all);
    this.#writing = this.#writing.catch(() => {}).then(() => writeAtomically(this.#file, text));
    await this.#writing;
  }

  name(id: number, at: Moment): (Correction & { name: string }) | undefined {
    return this.#latest(id, at, 'name');
  }

  price(id: number, at: Moment): (Correction & { price: number }) | undefined {
    return this.#latest(id, at, 'price');
  }

  /** When any card's name or price was last corrected, up to the given moment. */
  latest(what: 'name' | 'price', at: Moment): Moment | undefined {
    return this.#all.findLast((correction) => correction[what] !== undefined && correction.at <= at)?.at;
  }

  #keep(correction: Correction) {
    const own = this.#byCard.get(correction.id) ?? [];
    this.#byCard.set(correction.id, own);
    for (const list of [this.#all, own]) {
      list.push(correction);
      // The clock may have been set back since the last one.
      list.sort((a, b) => a.at - b.at);
    }
  }

  #latest<What extends 'name' | 'price'>(id: number, at: Moment, what: What) {
    return this.#byCard
      .get(id)
      ?.findLast((correction) => correction.at <= at && correction[what] !== undefined) as
      (Correction & Record<What, NonNullable<Correction[What]>>) | undefined;
  }
}
