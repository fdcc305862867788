/** What was changed by hand: names and prices, each with the moment from which it holds. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { writeWhole } from '../writeWhole.ts';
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

  /** Resolves once the change would survive the server. */
  async add(id: number, to: { name?: string; price?: number }, now: number): Promise<void> {
    // Readers ask for what came after the last change they know, so each needs a moment of its own.
    let at = momentOf(now);
    while (this.#all.some((other) => other.at === at)) at += 1000;
    this.#keep({ id, at, ...to });
    const text = JSON.stringify(this.#all);
    this.#writing = this.#writing.catch(() => {}).then(() => writeWhole(this.#file, text));
    await this.#writing;
  }

  name(id: number, at: Moment): (Correction & { name: string }) | undefined {
    return this.#latest(id, at, 'name');
  }

  price(id: number, at: Moment): (Correction & { price: number }) | undefined {
    return this.#latest(id, at, 'price');
  }

  /** The last change up to then of any card. */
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
