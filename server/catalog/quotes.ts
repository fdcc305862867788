/** Card prices and their changes within a week, for home-screen widgets. */
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { gradeTierKey, isGradeTier, type GradeName } from '@formats/copyValue';
import { rankMovers, type MoverItem, type PriceChangeRow } from '@formats/movers';
import { cardById, composeCards, isListed, publishedCards } from './cards/catalogue.ts';
import { PRINTINGS } from './cards/content/printings.ts';
import type { Card } from './cards/model.ts';
import type { Corrections } from './corrections.ts';
import { isRarelySold } from './marketIndexes.ts';
import { DAY, type Moment } from './moments.ts';
import type { Pace } from './pace.ts';
import { mainPrinting, mainSource, type Listing, type Prices } from './prices.ts';
import { valuesWatermark } from './updates/feed.ts';
import { changeSince, itemRow } from './updates/rows.ts';

const WEEK = 7;

/** A card in a certain printing and grade. Without a printing the usual one is meant. */
export interface Version {
  itemId: number;
  printing?: string | null;
  grade?: GradeName | null;
}

export interface Quote {
  name: string;
  /** The name in the card's own language, if that isn't English. */
  localName: string | null;
  set: string;
  /** The full name of the printing. */
  printing: string | null;
  /** The picture's path in the catalogue. */
  picture: string | null;
  /** The price in US dollars; null when there is none. */
  price: number | null;
  /** The change within a week, in percent. */
  change: number | null;
  /** The price on each day of the week, the latest last. */
  week: number[];
}

interface Source {
  corrections: Corrections;
  prices: Prices;
  now: Moment;
  pace: Pace;
}

/** Returns null for cards that the catalogue doesn't contain. */
export async function quotes(
  versions: readonly Version[],
  { corrections, prices, now, pace }: Source,
): Promise<(Quote | null)[]> {
  const found: (Quote | null)[] = [];
  for (const version of versions) {
    if (pace.due) await pace.rest();
    const card = cardById(version.itemId);
    if (!card || !isListed(card, now)) {
      found.push(null);
      continue;
    }
    const { name, name_local, image } = itemRow(card, corrections, now);
    const listing = listingOf(card, version);
    const price = listing && prices.price(card, listing, now);
    found.push({
      name,
      localName: name_local,
      set: card.set.name,
      printing: (version.printing && PRINTINGS[version.printing]) ?? null,
      picture: image,
      price,
      change: listing && changeSince(WEEK, card, listing, prices, now),
      week: listing && price !== null ? weekOf(card, listing, prices, now) : [],
    });
  }
  return found;
}

/** Returns null for a grade that has no prices. */
function listingOf(card: Card, { printing, grade }: Version): Listing | null {
  const usual = { source: mainSource(card), printing: printing ?? mainPrinting(card) };
  if (!grade) return usual;
  const tier = gradeTierKey(grade);
  return isGradeTier(tier) ? { ...usual, source: 'pc', state: tier } : null;
}

/**
 * The prices of the days that the change is computed over, so that the line and the change always point the same way.
 */
function weekOf(card: Card, listing: Listing, prices: Prices, now: Moment): number[] {
  const priced = prices.lastPriced(card, now) ?? now;
  const days = Array.from({ length: WEEK + 1 }, (_, day) => priced - (WEEK - day) * DAY);
  return days.map((at) => prices.price(card, listing, at)).filter((price) => price !== null);
}

/** How many movers are kept, which is more than any widget shows. */
const MOST_MOVERS = 50;

/** Caches the market's movers until prices change. */
const known = new WeakMap<Prices, Map<CategoryId, { upTo: Moment; movers: Promise<MoverItem[]> }>>();

/** The cards whose prices have changed most, in one category or all, optionally only among the given cards. */
export async function movers(
  category: CategoryId | null,
  among: readonly number[] | null,
  source: Source,
): Promise<MoverItem[]> {
  if (among) {
    const cards = among
      .map(cardById)
      .filter((card) => card !== undefined && (category === null || card.set.category === category));
    return rankCards(cards as Card[], source);
  }
  const categories = category === null ? CATEGORY_IDS : [category];
  const ranked = await Promise.all(categories.map((each) => marketMovers(each, source)));
  return ranked.flat().sort((a, b) => Math.abs(b.changePct) - Math.abs(a.changePct));
}

function marketMovers(category: CategoryId, source: Source): Promise<MoverItem[]> {
  const { prices, corrections, now, pace } = source;
  const ofPrices = known.get(prices) ?? new Map();
  known.set(prices, ofPrices);
  const upTo = valuesWatermark(now, corrections);
  const last = ofPrices.get(category);
  if (last?.upTo === upTo) return last.movers;
  const ranking = composeCards(category, now, pace).then(() =>
    rankCards(publishedCards(category, now), source),
  );
  ofPrices.set(category, { upTo, movers: ranking });
  ranking.catch(() => ofPrices.delete(category));
  return ranking;
}

async function rankCards(cards: readonly Card[], { prices, now, pace }: Source): Promise<MoverItem[]> {
  const rows: PriceChangeRow[] = [];
  for (const card of cards) {
    if (pace.due) await pace.rest();
    if (!isListed(card, now)) continue;
    const listing = { source: mainSource(card), printing: mainPrinting(card) };
    const current = prices.price(card, listing, now);
    if (current === null || isRarelySold(card, current)) continue;
    rows.push({ itemId: card.id, current, change: changeSince(WEEK, card, listing, prices, now) });
  }
  return rankMovers(rows, MOST_MOVERS);
}
