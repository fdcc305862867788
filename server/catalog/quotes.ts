/** What cards cost and how that moved within a week, as the home-screen widgets tell it. */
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

/** A card in one of its versions; without a printing its usual one. */
export interface Version {
  itemId: number;
  printing?: string | null;
  grade?: GradeName | null;
}

export interface Quote {
  name: string;
  /** As it is printed on the card, where that isn't in English. */
  localName: string | null;
  set: string;
  /** The asked printing's name. */
  printing: string | null;
  /** As the catalogue names it. */
  picture: string | null;
  /** US dollars; null while nobody asks a price. */
  price: number | null;
  /** In percent, over a week. */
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

/** Null for what the catalogue doesn't list. */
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

/** Null for a grade that nobody prices. */
function listingOf(card: Card, { printing, grade }: Version): Listing | null {
  const usual = { source: mainSource(card), printing: printing ?? mainPrinting(card) };
  if (!grade) return usual;
  const tier = gradeTierKey(grade);
  return isGradeTier(tier) ? { ...usual, source: 'pc', state: tier } : null;
}

/** Prices of the days that the change is computed over, so that line and change agree in their direction. */
function weekOf(card: Card, listing: Listing, prices: Prices, now: Moment): number[] {
  const priced = prices.lastPriced(card, now) ?? now;
  const days = Array.from({ length: WEEK + 1 }, (_, day) => priced - (WEEK - day) * DAY);
  return days.map((at) => prices.price(card, listing, at)).filter((price) => price !== null);
}

/** More than any widget shows. */
const MOST_MOVERS = 50;

/** The market's movers stay the same until prices change. */
const known = new WeakMap<Prices, Map<CategoryId, { upTo: Moment; movers: Promise<MoverItem[]> }>>();

/** The cards whose prices have moved most, in a category or in all, also among the given ones alone. */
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
