/** The catalogue and its prices as table rows, as they were at a given moment. */
import { CATEGORY_IDS, GRADE_TIERS, type PrintingRow, type SummaryRow } from '@formats/cardData';
import type { ContentRow } from '@formats/catalogSchema';
import { WINDOW_DAYS, type IndexWindow } from '@formats/marketFiles';
import { isListed } from '../cards/catalogue.ts';
import { PRINTINGS } from '../cards/content/printings.ts';
import { setAppears, type Card, type CardSet } from '../cards/model.ts';
import type { Corrections } from '../corrections.ts';
import { dayText, DAY, momentText, type Moment } from '../moments.ts';
import { mainPrinting, printingsSold, type Listing, type Prices, type Source } from '../prices.ts';
import { EDITION } from './downloads.ts';

/** Adds the edition to a picture's address: phones cache pictures, and must not show those of an older edition. */
const ofEdition = (path: string): string => `${path}?edition=${EDITION}`;

export const picturePath = (card: Card): string =>
  ofEdition(`${card.sealed ? 'sealed' : 'cards'}/${card.id}.webp`);

/** Every category's file contains all printings, because installing one replaces the table. */
export const printingTypes = (): ContentRow<'variant_types'>[] =>
  Object.entries(PRINTINGS).map(([code, name], index) => ({
    code,
    name,
    tcgp_key: name,
    cm_key: null,
    sort_order: index + 1,
    category_ids: [...CATEGORY_IDS],
  }));

/** When the card's own data, without prices, last changed. */
export function lastChanged(card: Card, corrections: Corrections, at: Moment): Moment {
  const completed = card.completed && card.completed <= at ? card.completed : 0;
  return Math.max(card.appears, completed, corrections.name(card.id, at)?.at ?? 0);
}

export function itemRow(card: Card, corrections: Corrections, at: Moment): ContentRow<'items'> {
  const known = !card.completed || card.completed <= at;
  const list = <Each>(values: Each[]) => (values.length > 0 ? values : null);
  const local = { 3: '', 85: card.japanese, 1001: card.chinese }[card.set.category];
  return {
    id: card.id,
    category_id: card.set.category,
    set_id: card.set.id,
    name: corrections.name(card.id, at)?.name ?? card.name,
    image: card.hasPicture ? picturePath(card) : null,
    rarity: known ? card.rarity : null,
    number: card.number,
    dex_number: list(card.dex),
    artist: known ? card.artist : null,
    product_type: card.sealed ? 2 : 1,
    variants: list(card.printings),
    types: list(card.types),
    subtypes: list(card.subtypes),
    active: 1,
    updated_at: momentText(lastChanged(card, corrections, at)),
    name_local: local || null,
    supertype: card.supertype,
    languages: card.languages ?? null,
  };
}

/** A set counts the cards that it has, so it changes whenever one comes or goes. */
export function setChanged(set: CardSet, at: Moment): Moment {
  let last = setAppears(set);
  for (const { appears, removed } of set.items()) {
    if (appears <= at && appears > last) last = appears;
    if (removed && removed <= at && removed > last) last = removed;
  }
  return last;
}

export function setRow(set: CardSet, at: Moment): ContentRow<'sets'> {
  const listed = set.items().filter((card) => isListed(card, at));
  const sealed = listed.filter((card) => card.sealed).length;
  return {
    id: set.id,
    category_id: set.category,
    parent_set_id: set.parent,
    name: set.name,
    code: set.code,
    abbreviation: set.abbreviation,
    logo: ofEdition(`sets/${set.id}/logo.webp`),
    symbol: set.kind === 'series' ? null : ofEdition(`sets/${set.id}/symbol.webp`),
    set_type: set.kind,
    release_date: dayText(set.day),
    has_sealed: sealed > 0 ? 1 : 0,
    active: 1,
    updated_at: momentText(setChanged(set, at)),
    item_count_cards: listed.length - sealed,
    item_count_sealed: sealed,
    languages: set.languages,
  };
}

/**
 * A card's price rows; null if nobody trades it. They depend only on the time of its last price change, so they stay
 * the same until the next one.
 */
export function priceRows(card: Card, prices: Prices, at: Moment) {
  const priced = prices.lastPriced(card, at);
  if (priced === null) return null;
  const printings = printingRows(card, prices, priced);
  return printings.length > 0 ? { summary: summaryRow(card, prices, priced), printings } : null;
}

function summaryRow(card: Card, prices: Prices, priced: Moment): SummaryRow {
  const row: SummaryRow = { item_id: card.id };
  const printing = mainPrinting(card);
  for (const source of ['tcgp', 'pc'] satisfies Source[]) {
    const market = prices.price(card, { source, printing }, priced);
    if (market === null) continue;
    row[`${source}_market`] = market;
    row[`${source}_updated_at`] = momentText(priced);
    for (const [window, days] of Object.entries(WINDOW_DAYS) as [IndexWindow, number][]) {
      const change = changeSince(days, card, { source, printing }, prices, priced);
      if (change !== null) row[`${source}_${window}`] = change;
    }
  }
  return row;
}

/** The change in percent over `days` days up to the last price change; null when a price is missing. */
export function changeSince(
  days: number,
  card: Card,
  listing: Listing,
  prices: Prices,
  at: Moment,
): number | null {
  const priced = prices.lastPriced(card, at);
  if (priced === null) return null;
  const [before, market] = [priced - days * DAY, priced].map((time) => prices.price(card, listing, time));
  return before == null || market == null ? null : Math.round((market / before - 1) * 10_000) / 100;
}

function printingRows(card: Card, prices: Prices, at: Moment): PrintingRow[] {
  return printingsSold(card).flatMap((printing): PrintingRow[] => {
    const row: PrintingRow = { item_id: card.id, variant_code: printing };
    const market = prices.price(card, { source: 'tcgp', printing }, at);
    if (market !== null) {
      row.tcgp_market = market;
      for (const state of ['lp', 'mp', 'hp', 'dmg'] as const) {
        const played = prices.price(card, { source: 'tcgp', printing, state }, at);
        if (played !== null) row[`tcgp_${state}`] = played;
      }
    }
    const other = prices.price(card, { source: 'pc', printing }, at);
    if (other !== null) {
      row.pc_market = other;
      const graded = GRADE_TIERS.flatMap((state) => {
        const price = prices.price(card, { source: 'pc', printing, state }, at);
        return price === null ? [] : [[state, price]];
      });
      if (graded.length > 0) row.pc_graded = Object.fromEntries(graded);
    }
    return market === null && other === null ? [] : [row];
  });
}
