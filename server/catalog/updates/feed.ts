/** Updates for devices: the changes since a moment, page by page. */
import type { CatalogDeltaPage, CategoryId, ValuesDeltaPage } from '@formats/cardData';
import { isListed, publishedCards, publishedSets } from '../cards/catalogue.ts';
import { CHANGES_END, CHANGES_START, type Card, type CardSet } from '../cards/model.ts';
import type { Corrections } from '../corrections.ts';
import { DAY, momentText, SECOND, type Moment } from '../moments.ts';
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

export function cataloguePage(
  category: CategoryId,
  since: Moment,
  until: Moment,
  corrections: Corrections,
): CatalogDeltaPage {
  type Found = { set: CardSet } | { card: Card } | { deleted: number };
  const sets = publishedSets(category, until);
  const changes: Change<Found>[] = sets.map((set) => ({ at: setChanged(set, until), what: { set } }));
  for (const card of sets.flatMap((set) => set.items())) {
    if (isListed(card, until)) changes.push({ at: lastChanged(card, corrections, until), what: { card } });
    else if (card.removed && card.removed <= until)
      changes.push({ at: card.removed, what: { deleted: card.id } });
  }
  const { found, truncated, nextCursor } = cut(changes, since, until);
  return {
    sets: found.flatMap((each) => ('set' in each ? [setRow(each.set, until)] : [])),
    items: found.flatMap((each) => ('card' in each ? [itemRow(each.card, corrections, until)] : [])),
    variantTypes: printingTypes(),
    deletedItems: found.flatMap((each) => ('deleted' in each ? [each.deleted] : [])),
    truncated,
    nextCursor,
  };
}

/** Each card comes with its summary and all its printings, changed or not, so that none is split over pages. */
export function valuesPage(
  category: CategoryId,
  since: Moment,
  until: Moment,
  now: Moment,
  prices: Prices,
): ValuesDeltaPage {
  // A deleted card is gone from the client's catalogue too, and its prices must not come back.
  const changes = publishedCards(category, until)
    .filter((card) => isListed(card, now))
    .map((card) => ({ at: prices.lastPriced(card, until) ?? 0, what: card }));
  const { found, truncated, nextCursor } = cut(changes, since, until);
  const rows = found.flatMap((card) => priceRows(card, prices, until) ?? []);
  return {
    valuesSummary: rows.map(({ summary }) => summary),
    valuesVariants: rows.flatMap(({ printings }) => printings),
    truncated,
    nextCursor,
  };
}

interface Change<What> {
  at: Moment;
  what: What;
}

/** The oldest changes that fill a page. Changes of one moment stay together, so that the next page starts after it. */
function cut<What>(changes: Change<What>[], since: Moment, until: Moment) {
  const due = changes.filter(({ at }) => at > since && at <= until).sort((a, b) => a.at - b.at);
  let end = Math.min(PAGE, due.length);
  while (end < due.length && due[end]!.at === due[end - 1]!.at) end++;
  const truncated = end < due.length;
  return {
    found: due.slice(0, end).map(({ what }) => what),
    truncated,
    nextCursor: truncated ? momentText(due[end - 1]!.at) : null,
  };
}
