/** Updates for devices: the changes since a moment, page by page. */
import type { CatalogDeltaPage, CategoryId, ValuesDeltaPage } from '@formats/cardData';
import { FairQueue, type Who } from '../../fairQueue.ts';
import { isListed, publishedSets } from '../cards/catalogue.ts';
import { CHANGES_END, CHANGES_START, type Card, type CardSet } from '../cards/model.ts';
import type { Corrections } from '../corrections.ts';
import { DAY, momentText, SECOND, type Moment } from '../moments.ts';
import { Pace } from '../pace.ts';
import { PRICING_END, PRICING_START, type Prices } from '../prices.ts';
import { itemRow, lastChanged, priceRows, printingTypes, setChanged, setRow } from './rows.ts';

const PAGE = 1000;

/**
 * The time up to which all changes are published (a watermark). Nothing is ever added before a watermark that a client
 * may have seen. A new edition of the catalogue counts as a change, too.
 */
export const catalogueWatermark = (now: Moment, edition: Moment, corrections: Corrections): Moment =>
  Math.max(
    endOfWork(now, CHANGES_START, CHANGES_END),
    // Ignored if the clock was set back to before the edition.
    edition <= now ? edition : 0,
    corrections.latest('name', now) ?? 0,
  );

export const valuesWatermark = (now: Moment, corrections: Corrections): Moment =>
  Math.max(endOfWork(now, PRICING_START, PRICING_END), corrections.latest('price', now) ?? 0);

/** The watermark for changes that happen within certain hours of the day: during these it moves on every minute. */
function endOfWork(now: Moment, start: Moment, end: Moment): Moment {
  const midnight = Math.floor(now / DAY) * DAY;
  const today = now - midnight;
  if (today >= end) return midnight + end;
  if (today <= start) return midnight - DAY + end;
  const minute = 60 * SECOND;
  return Math.floor((now - 1) / minute) * minute;
}

/** What a device asks for: the changes after `since` and up to `until`. */
interface Asked {
  category: CategoryId;
  since: Moment;
  until: Moment;
  now: Moment;
}

interface Change<What> {
  at: Moment;
  what: What;
}

type Content = { set: CardSet } | { card: Card } | { deleted: number };

function contentChanges(set: CardSet, until: Moment, corrections: Corrections): Change<Content>[] {
  const changes: Change<Content>[] = [{ at: setChanged(set, until), what: { set } }];
  for (const card of set.items()) {
    if (isListed(card, until)) changes.push({ at: lastChanged(card, corrections, until), what: { card } });
    else if (card.removed && card.removed <= until)
      changes.push({ at: card.removed, what: { deleted: card.id } });
  }
  return changes;
}

function priceChanges(set: CardSet, until: Moment, prices: Prices): Change<Card>[] {
  const changes: Change<Card>[] = [];
  for (const card of set.items()) {
    const at = isListed(card, until) ? prices.lastPriced(card, until) : null;
    if (at !== null) changes.push({ at, what: card });
  }
  return changes;
}

interface Source {
  corrections: Corrections;
  prices: Prices;
  /** When this edition of the catalogue was published. */
  edition: Moment;
  stop: AbortSignal;
}

/**
 * Milliseconds for which a page is worked at, and then left alone. Anybody may ask for many pages, which must not keep
 * the server busy all the time.
 */
const [STRETCH, REST] = [3, 3];

/** Makes the pages, one at a time and in turn: each takes a moment, and needs no account. */
export class Feed {
  readonly #source: Source;
  readonly #pages = new FairQueue({ each: 1, total: 1, waiting: 500 });
  readonly #catalogue: Timeline<Content>;
  readonly #values: Timeline<Card>;

  constructor(source: Source) {
    const { corrections, prices } = source;
    this.#source = source;
    this.#catalogue = new Timeline(corrections, (set, until) => contentChanges(set, until, corrections));
    this.#values = new Timeline(corrections, (set, until) => priceChanges(set, until, prices));
  }

  cataloguePage({ category, since, until, now }: Asked, who: Who): Promise<CatalogDeltaPage> {
    const { corrections, edition, stop } = this.#source;
    return this.#pages.run(who, async () => {
      const pace = new Pace(stop, STRETCH, REST);
      const isPublished = until === catalogueWatermark(now, edition, corrections);
      const changes = await this.#catalogue.changes(category, until, { isPublished, pace });
      const { found, truncated, nextCursor } = cut(changes, since);
      const page: CatalogDeltaPage = {
        sets: [],
        items: [],
        variantTypes: printingTypes(),
        deletedItems: [],
        truncated,
        nextCursor,
      };
      for (const each of found) {
        if ('set' in each) page.sets.push(setRow(each.set, until));
        else if ('card' in each) page.items.push(itemRow(each.card, corrections, until));
        else page.deletedItems.push(each.deleted);
        if (pace.due) await pace.rest();
      }
      return page;
    });
  }

  /** Each card comes with its summary and all its printings, changed or not, so that none is split over pages. */
  valuesPage({ category, since, until, now }: Asked, who: Who): Promise<ValuesDeltaPage> {
    const { corrections, prices, stop } = this.#source;
    return this.#pages.run(who, async () => {
      const pace = new Pace(stop, STRETCH, REST);
      const isPublished = until === valuesWatermark(now, corrections);
      const changes = await this.#values.changes(category, until, { isPublished, pace });
      const { found, truncated, nextCursor } = cut(changes, since);
      const page: ValuesDeltaPage = { valuesSummary: [], valuesVariants: [], truncated, nextCursor };
      for (const card of found) {
        // A deleted card is gone from the client's catalogue too, and its prices must not come back.
        const rows = isListed(card, now) ? priceRows(card, prices, until) : null;
        if (rows) {
          page.valuesSummary.push(rows.summary);
          page.valuesVariants.push(...rows.printings);
        }
        if (pace.due) await pace.rest();
      }
      return page;
    });
  }
}

/** The last change of each card, in their order. */
class Timeline<What> {
  readonly #corrections: Corrections;
  readonly #changesOf: (set: CardSet, until: Moment) => Change<What>[];
  /** The changes up to the last watermark that was asked for: nearly all devices ask for the present one. */
  readonly #kept = new Map<CategoryId, { version: string; changes: Change<What>[] }>();

  constructor(corrections: Corrections, changesOf: (set: CardSet, until: Moment) => Change<What>[]) {
    this.#corrections = corrections;
    this.#changesOf = changesOf;
  }

  /** The changes up to a moment, the oldest first. Those up to a published one are kept. */
  async changes(
    category: CategoryId,
    until: Moment,
    { isPublished, pace }: { isPublished: boolean; pace: Pace },
  ): Promise<readonly Change<What>[]> {
    // When the clock is set back, a correction may come before a watermark.
    const version = `${until} ${this.#corrections.count}`;
    const kept = this.#kept.get(category);
    if (kept?.version === version) return kept.changes;
    const changes: Change<What>[] = [];
    for (const set of publishedSets(category, until)) {
      changes.push(...this.#changesOf(set, until));
      if (pace.due) await pace.rest();
    }
    changes.sort((a, b) => a.at - b.at);
    if (isPublished) this.#kept.set(category, { version, changes });
    return changes;
  }
}

/** The oldest changes that fill a page. Changes of one moment stay together, so that the next page starts after it. */
function cut<What>(changes: readonly Change<What>[], since: Moment) {
  const start = changes.findIndex(({ at }) => at > since);
  if (start < 0) return { found: [], truncated: false, nextCursor: null };
  let end = Math.min(start + PAGE, changes.length);
  while (end < changes.length && changes[end]!.at === changes[end - 1]!.at) end++;
  const truncated = end < changes.length;
  return {
    found: changes.slice(start, end).map(({ what }) => what),
    truncated,
    nextCursor: truncated ? momentText(changes[end - 1]!.at) : null,
  };
}
