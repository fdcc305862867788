/**
 * The card-data service: the made-up catalogue, its prices and pictures, as the app downloads them. It answers in
 * the forms of the hosted service that it stands in for. `catalogue.ts` makes the cards up, `prices.ts` prices them,
 * `rows.ts` turns both into table rows; `downloads.ts` and `feed.ts` hand these out whole and as changes.
 */
import { mkdir, open } from 'node:fs/promises';
import { Readable } from 'node:stream';
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import type { Clock } from '../clock.ts';
import type { Service } from '../service.ts';
import { Assets } from './assets.ts';
import { cardById, composeCards, isListed, publishedCards } from './cards/catalogue.ts';
import { Corrections } from './corrections.ts';
import { badRequest, checkKey, noObject, noRoute } from './errors.ts';
import { priceHistory } from './history.ts';
import { momentOf, readMoment } from './moments.ts';
import { Pace } from './pace.ts';
import { mainPrinting, mainSource, Prices } from './prices.ts';
import { readTable } from './tables.ts';
import { contentsOf } from './updates/contents.ts';
import { Downloads } from './updates/downloads.ts';
import { cataloguePage, valuesPage } from './updates/feed.ts';
import { dataManifest } from './updates/manifest.ts';
import { picturePath } from './updates/rows.ts';

export interface CardServiceOptions {
  /** The folder that keeps what the service has built and what was changed by hand. */
  data: string;
  clock: Clock;
  /** The publishable key that tables and functions ask for. */
  key: string;
  /** The path under which the service answers. */
  base: '/stravo';
  /** Told how far the first start is. */
  say(progress: string): void;
}

export interface CardSummary {
  id: number;
  name: string;
  set: string | null;
  number: string | null;
  /** US dollars. */
  price: number | null;
  /** Where the picture stands on this server. */
  picture: string | null;
}

export interface CardService extends Service {
  /** The cards whose name, number or set match, some 50 at most. */
  find(text: string): Promise<CardSummary[]>;
  /** Corrects a card by hand, so that an update can be watched arriving. */
  change(id: number, to: { name?: string; price?: number }): Promise<void>;
}

const FOUND = 50;
const PUBLIC = '/storage/v1/object/public';
const FOR_EVER = 'public, max-age=31536000, immutable';

export async function openCardService({
  data,
  clock,
  key,
  base,
  say,
}: CardServiceOptions): Promise<CardService> {
  await mkdir(data, { recursive: true });
  const corrections = await Corrections.open(data);
  const prices = new Prices(corrections);
  const downloads = await Downloads.open(
    `${data}/downloads`,
    { clock, contents: contentsOf(corrections, prices) },
    say,
  );
  const assets = new Assets();
  const closing = new AbortController();
  const now = () => momentOf(clock.now());

  /** What answers below each path, given the rest of it. */
  const routes: [string, (rest: string, request: Request, url: URL) => Response | Promise<Response>][] = [
    [`GET ${PUBLIC}/data-manifest/v1/manifest.json`, (_, __, url) => answerManifest(url)],
    [`GET ${PUBLIC}/data-files/`, (name) => answerFile(name)],
    [`GET ${PUBLIC}/assets/`, (path) => answerPicture(path)],
    [`GET ${PUBLIC}/`, noObject],
    ['GET /v1/get-catalog-delta', (_, __, url) => answerChanges(url, 'catalogue')],
    ['GET /v1/get-values-delta', (_, __, url) => answerChanges(url, 'values')],
    [
      'GET /rest/v1/',
      (table, request, url) => checkKey(request, key) ?? readTable(table, url.searchParams, now()),
    ],
    [
      'POST /functions/v1/get-price-history',
      (_, request) => checkKey(request, key) ?? priceHistory(request, prices, now()),
    ],
  ];

  function answerManifest({ origin }: URL): Response {
    downloads.refresh();
    const at = { files: `${origin}${base}${PUBLIC}/data-files`, deltas: `${origin}${base}/v1` };
    return Response.json(dataManifest(at, downloads, corrections, now()), {
      headers: { 'cache-control': 'no-cache' },
    });
  }

  async function answerFile(name: string): Promise<Response> {
    const path = await downloads.path(name);
    // Once open, it can be read to its end, even when a newer file takes its place meanwhile.
    const file = path && (await open(path).catch(() => undefined));
    if (!file) return noObject();
    const { size } = await file.stat();
    return new Response(Readable.toWeb(file.createReadStream()) as ReadableStream, {
      headers: {
        'content-type': name.endsWith('.json') ? 'application/json' : 'application/vnd.sqlite3',
        'content-length': String(size),
        // The app checks the size that the manifest tells: nothing on the way may compress the file.
        'cache-control': `${FOR_EVER}, no-transform`,
      },
    });
  }

  async function answerPicture(path: string): Promise<Response> {
    const picture = await assets.picture(path);
    if (!picture) return noObject();
    return new Response(picture as Uint8Array<ArrayBuffer>, {
      headers: { 'content-type': 'image/webp', 'cache-control': FOR_EVER },
    });
  }

  async function answerChanges({ searchParams }: URL, what: 'catalogue' | 'values'): Promise<Response> {
    const category = Number(searchParams.get('categoryId')) as CategoryId;
    const since = readMoment(searchParams.get('since'));
    const until = readMoment(searchParams.get('until'));
    if (!CATEGORY_IDS.includes(category)) return badRequest('unknown categoryId');
    if (since === null || until === null) return badRequest('since and until must be times');
    await composeCards(category, now(), new Pace(closing.signal));
    const page =
      what === 'catalogue'
        ? cataloguePage(category, since, Math.min(until, now()), corrections)
        : valuesPage(category, since, Math.min(until, now()), now(), prices);
    return Response.json(page, { headers: { 'cache-control': 'no-store' } });
  }

  return {
    async handle(request) {
      const url = new URL(request.url);
      const asked = `${request.method} ${url.pathname.slice(base.length)}`;
      const [path, answer] = routes.find(([path]) => asked.startsWith(path)) ?? [];
      return path && answer ? answer(asked.slice(path.length), request, url) : noRoute();
    },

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
  };
}
