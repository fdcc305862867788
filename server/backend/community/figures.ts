/**
 * Keeps the cached figures that collectors are compared by: the cards that they show, what these are worth and which
 * sets they complete. The database marks a collector's figures as stale on every change. They are recomputed here a
 * moment later, since only the card-data service knows prices and sets.
 */
import type { Appraisal, Copy } from '../../catalog/worth.ts';
import type { CardService } from '../../catalog/index.ts';
import { COPY_COLUMNS } from '../copyColumns.ts';
import type { Database } from '../database.ts';

/**
 * How long stale figures wait, so that several changes are counted at once. Users still see their own change almost
 * immediately.
 */
const PAUSE_MS = 2000;
const COLLECTORS_AT_ONCE = 20;
const DAY_MS = 86_400_000;
/** Copies that were added earlier than this don't appear in followers' feeds. */
const NEWS_MS = 30 * DAY_MS;

/** Copies and milestones of at least these values in US dollars appear in followers' feeds. */
const BIG_PULL = 100;
const MILESTONES = [
  100, 250, 500, 1000, 2500, 5000, 10_000, 25_000, 50_000, 100_000, 250_000, 500_000, 1_000_000,
];

interface ShownRow extends Copy {
  id: string;
  quantity: number;
  /** Milliseconds since the epoch. */
  added: number;
}

const SHOWN_ROWS = `
  select copy.id::text, quantity, extract(epoch from copy.created_at)::float8 * 1000 as added, ${COPY_COLUMNS}
  from public.collection_items as copy join public.collections as list on list.id = collection_id
  where copy.user_id = $1 and copy.deleted_at is null and list.is_public`;

export class Figures {
  readonly #database: Database;
  readonly #appraise: CardService['appraise'];
  #day = 0;
  #started = false;
  #stopped = false;
  /** Whether something may have changed since the last refresh began. */
  #isStale = false;
  #running: Promise<void> | undefined;
  #timer: NodeJS.Timeout | undefined;

  constructor(database: Database, appraise: CardService['appraise']) {
    this.#database = database;
    this.#appraise = appraise;
  }

  start(): void {
    this.#started = true;
    void this.#refreshStale();
  }

  /** Plans a refresh. To be called after every request that may have changed a collection. */
  refreshSoon(): void {
    // A planned refresh is not postponed (this is a throttle, no debounce), so a stream of changes can't put it off for
    // ever.
    if (this.#isStale) return;
    this.#isStale = true;
    if (this.#started && !this.#stopped && !this.#running) this.#refreshIn(PAUSE_MS);
  }

  async #refreshStale(): Promise<void> {
    this.#isStale = false;
    this.#running = this.refresh().catch((error: Error) => {
      this.#isStale = true;
      if (!this.#stopped) console.error(error.stack);
    });
    await this.#running;
    this.#running = undefined;
    if (!this.#stopped) this.#refreshIn(this.#isStale ? PAUSE_MS : DAY_MS - (Date.now() % DAY_MS));
  }

  #refreshIn(milliseconds: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#refreshStale(), milliseconds);
  }

  async close(): Promise<void> {
    this.#stopped = true;
    clearTimeout(this.#timer);
    await this.#running;
  }

  /** Recomputes all stale figures. */
  async refresh(): Promise<void> {
    // Prices change at midnight (UTC), which makes all figures stale.
    const today = Math.floor(Date.now() / DAY_MS);
    if (today !== this.#day) {
      this.#day = today;
      await this.#database.query(`insert into private.stale_collectors (user_id)
        select user_id from private.collector_figures where as_of < date_trunc('day', now(), 'UTC')
        on conflict do nothing`);
    }
    for (;;) {
      // The stale marks are removed before the figures are computed, so that a change in the meantime sets a new one.
      const { rows: stale } = await this.#database.query<{ user_id: string }>(
        `delete from private.stale_collectors where user_id in
          (select user_id from private.stale_collectors order by since limit $1) returning user_id`,
        [COLLECTORS_AT_ONCE],
      );
      for (const { user_id } of stale) {
        if (this.#stopped) return;
        await this.#refreshCollector(user_id);
      }
      if (stale.length < COLLECTORS_AT_ONCE) return;
    }
  }

  async #refreshCollector(user: string): Promise<void> {
    const { rows } = await this.#database.query<ShownRow>(SHOWN_ROWS, [user]);
    const appraisals = await this.#appraise(rows);
    const { figures, sets, news } = countUp(rows, appraisals, Date.now());
    await this.#database.transaction(async (transaction) => {
      // A collection that changed while it was counted has been marked as stale again. Its outdated figures are
      // dropped: they could show something that was hidden in the meantime.
      const { rows: changed } = await transaction.query(
        'select from private.stale_collectors where user_id = $1 for update',
        [user],
      );
      if (changed.length > 0) return;
      await transaction.query('select private.store_figures($1, $2, $3, $4)', [
        user,
        JSON.stringify(figures),
        JSON.stringify(sets),
        JSON.stringify(news),
      ]);
    });
  }
}

function countUp(rows: readonly ShownRow[], appraisals: readonly Appraisal[], now: number) {
  const sets = new Map<number, { cards: number; owned: Set<number>; latest: number }>();
  const news: { row: string; usd: number | null; added: string; isBigPull: boolean }[] = [];
  const monthBegan = new Date(now).setUTCHours(0, 0, 0, 0) - (new Date(now).getUTCDate() - 1) * DAY_MS;
  let value = 0;
  let cards = 0;
  let added = 0;
  let latest = 0;
  rows.forEach((row, index) => {
    const { usd, set } = appraisals[index]!;
    value += (usd ?? 0) * row.quantity;
    cards += row.quantity;
    if (row.added >= monthBegan) added += row.quantity;
    latest = Math.max(latest, row.added);
    if (row.added > now - NEWS_MS) {
      const isBigPull = usd !== null && usd >= BIG_PULL;
      news.push({ row: row.id, usd, added: new Date(row.added).toISOString(), isBigPull });
    }
    if (!set) return;
    const known = sets.get(set.id) ?? { cards: set.cards, owned: new Set(), latest: 0 };
    sets.set(set.id, known);
    known.owned.add(row.itemId);
    known.latest = Math.max(known.latest, row.added);
  });
  const gathered = [...sets].map(([id, { cards, owned, latest }]) => ({
    id,
    isComplete: owned.size >= cards,
    at: new Date(latest).toISOString(),
  }));
  return {
    figures: {
      value,
      cards,
      unique: new Set(rows.map(({ itemId }) => itemId)).size,
      added,
      setsCompleted: gathered.filter(({ isComplete }) => isComplete).length,
      milestone: MILESTONES.findLast((step) => value >= step) ?? null,
      latest: latest ? new Date(latest).toISOString() : null,
    },
    sets: gathered,
    news,
  };
}
