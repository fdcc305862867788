/**
 * The card-data service: the made-up catalogue, its prices and pictures, as the app downloads them. It speaks the
 * protocol of the hosted service that it stands in for. `cards/` generates the cards, `prices.ts` their prices, and
 * `updates/` provides both, as whole files and as changes.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import type { MoverItem } from '@formats/movers';
import type { Clock } from '../clock.ts';
import type { Service } from '../service.ts';
import { cardById, composeCards, isListed, publishedCards } from './cards/catalogue.ts';
import type { Card } from './cards/model.ts';
import { Corrections } from './corrections.ts';
import { momentOf } from './moments.ts';
import { Pace } from './pace.ts';
import { portrait } from './portraits.ts';
import { mainPrinting, mainSource, Prices } from './prices.ts';
import { movers, quotes, type Quote, type Version } from './quotes.ts';
import { openRoutes, PUBLIC } from './routes.ts';
import { contentsOf } from './updates/contents.ts';
import { Downloads, type PublishedSince } from './updates/downloads.ts';
import { picturePath } from './updates/rows.ts';
import { appraise, worthByDay, type Appraisal, type Copy, type Holding, type Worth } from './worth.ts';

interface CardServiceOptions {
  /** The folder for built files and corrections. */
  data: string;
  clock: Clock;
  /** The publishable key that tables and functions ask for. */
  key: string;
  /** The path under which the service answers. */
  base: '/stravo';
  publishedSince?: PublishedSince;
  /** Is told the progress of the first start, which takes a while. */
  say(progress: string): void;
}

export interface CardSummary {
  id: number;
  name: string;
  set: string | null;
  number: string | null;
  /** US dollars. */
  price: number | null;
  /** The address of the picture on this server. */
  picture: string | null;
}

export interface CardService extends Service {
  /** Finds up to 50 cards whose name, number or set contains the text. */
  find(text: string): Promise<CardSummary[]>;
  /** Corrects a card by hand, so that an update can be watched arriving. */
  change(id: number, to: { name?: string; price?: number }): Promise<void>;
  /** The value of the copies on each of the last `days` days, including today. */
  worthByDay(holdings: readonly Holding[], days: number): Promise<Worth>;
  appraise(copies: readonly Copy[]): Promise<Appraisal[]>;
  /** Prices of cards now and over the last week; null for cards that the catalogue doesn't contain. */
  quotes(versions: readonly Version[]): Promise<(Quote | null)[]>;
  /**
   * The cards whose price has changed most in a week, in one category or all, optionally only among the given cards.
   */
  movers(category: CategoryId | null, among: readonly number[] | null): Promise<MoverItem[]>;
  /**
   * All published English cards that collectors are compared by, the newest sets first. Promos and decks don't count.
   */
  collectibles(): Promise<Collectible[]>;
  /** A square picture of a species, by its national number. Different values of `drawing` give different pictures. */
  portrait(speciesNumber: number, drawing: number): Promise<Uint8Array | undefined>;
  /** The set and category of each card; null for unknown ids. */
  placesOf(ids: readonly number[]): Promise<(CardPlace | null)[]>;
}

export interface CardPlace {
  category: CategoryId;
  set: number;
  sealed: boolean;
  printings: readonly string[];
}

export interface Collectible {
  id: number;
  set: number;
  printings: string[];
  sealed: boolean;
}

const placeOf = ({ set, sealed, printings }: Card): CardPlace => {
  return { category: set.category, set: set.id, sealed, printings };
};

/**
 * Milliseconds for which pricing collections may block other requests. It is short, since that happens all the time;
 * the catalogue is built only now and then.
 */
const COLLECTION_STRETCH = 3;
/** The most search results. */
const FOUND = 50;

export async function openCardService(options: CardServiceOptions): Promise<CardService> {
  const { data, clock, key, base, publishedSince, say } = options;
  await mkdir(data, { recursive: true });
  const corrections = await Corrections.open(data);
  const prices = new Prices(corrections);
  const contents = contentsOf(corrections, prices);
  const downloads = await Downloads.open(join(data, 'downloads'), { clock, contents, publishedSince }, say);
  const closing = new AbortController();
  const now = () => momentOf(clock.now());
  const source = () => ({ corrections, prices, now: now(), pace: new Pace(closing.signal) });

  return {
    handle: openRoutes({ downloads, corrections, prices, now, stop: closing.signal }, base, key),

    async close() {
      closing.abort();
      await downloads.close();
    },

    async find(text) {
      const words = text.toLowerCase().split(/\s+/).filter(Boolean);
      const at = now();
      const found: CardSummary[] = [];
      for (const category of CATEGORY_IDS) {
        await composeCards(category, at, new Pace(closing.signal));
        for (const card of publishedCards(category, at)) {
          const name = corrections.name(card.id, at)?.name ?? card.name;
          const told = `${name} ${card.number ?? ''} ${card.set.name}`.toLowerCase();
          if (!words.every((word) => told.includes(word))) continue;
          const price = prices.price(card, { source: mainSource(card), printing: mainPrinting(card) }, at);
          const picture = card.hasPicture ? `${base}${PUBLIC}/assets/${picturePath(card)}` : null;
          found.push({ id: card.id, name, set: card.set.name, number: card.number, price, picture });
          if (found.length === FOUND) return found;
        }
      }
      return found;
    },

    async change(id, { name, price }) {
      const card = cardById(id);
      if (!card || !isListed(card, now())) throw new Error(`There is no card ${id}.`);
      if (name !== undefined && !name.trim()) throw new Error('A card needs a name.');
      if (price !== undefined && !(price > 0 && price < Infinity)) throw new Error('A price is more than 0.');
      await corrections.add(id, { name: name?.trim(), price }, clock.now());
    },

    worthByDay: (holdings, days) =>
      worthByDay(holdings, days, prices, now(), new Pace(closing.signal, COLLECTION_STRETCH)),
    appraise: (copies) => appraise(copies, prices, now(), new Pace(closing.signal, COLLECTION_STRETCH)),

    quotes: (versions) => quotes(versions, source()),
    movers: (category, among) => movers(category, among, source()),

    portrait,

    async placesOf(ids) {
      const pace = new Pace(closing.signal);
      const places: (CardPlace | null)[] = [];
      for (const id of ids) {
        const card = cardById(id);
        places.push(card ? placeOf(card) : null);
        if (pace.due) await pace.rest();
      }
      return places;
    },

    async collectibles() {
      const at = now();
      await composeCards(3, at, new Pace(closing.signal));
      return publishedCards(3, at)
        .filter(({ set }) => set.kind === 'expansion' || set.kind === 'special')
        .map(({ id, set, printings, sealed }) => ({ id, set: set.id, printings, sealed, day: set.day }))
        .sort((a, b) => b.day - a.day || a.id - b.id);
    },
  };
}
