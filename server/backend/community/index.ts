/**
 * The community's background work and public files. Most of its requests are answered by procedures of the database
 * alone.
 */
import type { CardService } from '../../catalog/index.ts';
import type { Database } from '../database.ts';
import { Figures } from './figures.ts';
import { makeUpCollectors } from './madeUp.ts';
import { Moderation } from './moderation.ts';
import { Portraits } from './portraits.ts';
import { Statistics } from './statistics.ts';

export type { Complaint } from './moderation.ts';
export { isHideable, isPart } from './moderation.ts';

/**
 * Everything that needs the database shares the one handed in here. Made-up collectors are added
 * before the figures are first refreshed, and close() waits for both in the same order.
 */
export class Community {
  readonly figures: Figures;
  readonly moderation: Moderation;
  readonly portraits: Portraits;
  readonly statistics: Statistics;
  readonly #populate: () => Promise<void>;
  #stopped = false;
  /**
   * Settles even when filling the server failed, since start() catches the error. Stays undefined
   * if start() was never called, which close() can await all the same.
   */
  #populated: Promise<void> | undefined;

  constructor(
    database: Database,
    cards: Pick<CardService, 'appraise' | 'collectibles' | 'placesOf' | 'portrait'>,
    { isPopulated }: { isPopulated: boolean },
  ) {
    this.figures = new Figures(database, cards.appraise);
    this.moderation = new Moderation(database);
    this.portraits = new Portraits(database, cards.portrait);
    this.statistics = new Statistics(database, cards.placesOf);
    this.#populate = async () => {
      if (isPopulated) await makeUpCollectors(database, cards, () => this.#stopped);
      this.statistics.forget();
    };
  }

  start(): void {
    this.#populated = this.#populate().catch((error: Error) => {
      if (!this.#stopped) console.error(error.stack);
    });
    // Reads #stopped only once the filling has ended, so a close() in the meantime keeps the
    // figures from starting a timer that nobody would clear.
    void this.#populated.then(() => this.#stopped || this.figures.start());
  }

  async close(): Promise<void> {
    this.#stopped = true;
    await this.#populated;
    await this.figures.close();
  }
}
