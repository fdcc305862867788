/** The routes of the card-data service. */
import { open } from 'node:fs/promises';
import { Readable } from 'node:stream';
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { checkKey } from '../apiKey.ts';
import { Crowded } from '../fairQueue.ts';
import { crowded } from '../http/handler.ts';
import { namesOf, senderAt, type Sender } from '../http/sender.ts';
import type { Service } from '../service.ts';
import { Assets } from './assets.ts';
import type { Corrections } from './corrections.ts';
import { badRequest, noObject, noRoute } from './errors.ts';
import { priceHistory } from './history.ts';
import { readMoment, type Moment } from './moments.ts';
import type { Prices } from './prices.ts';
import { readTable } from './tables.ts';
import type { Downloads } from './updates/downloads.ts';
import { Feed } from './updates/feed.ts';
import { dataManifest } from './updates/manifest.ts';

/**
 * What the routes read from. `now` is a function because each request needs the present moment,
 * while `stop` is handed on to the feed.
 */
interface Sources {
  downloads: Downloads;
  corrections: Corrections;
  prices: Prices;
  now(): Moment;
  stop: AbortSignal;
}

/**
 * The manifest builds its file addresses from this prefix and the routes match against it, so both
 * sides change together.
 */
export const PUBLIC = '/storage/v1/object/public';
/**
 * 31536000 seconds are 365 days. This fits only addresses whose content stays the same, such as
 * file names that contain the moment of their build.
 */
const FOR_EVER = 'public, max-age=31536000, immutable';

/** Answers requests below `base`. Tables and functions need the publishable key; files and pictures are public. */
export function openRoutes(sources: Sources, base: string, key: string): Service['handle'] {
  const { downloads, corrections, prices, now, stop } = sources;
  // One feed serves all requests, and it takes the edition's moment once, when the routes are
  // opened.
  const feed = new Feed({ corrections, prices, edition: downloads.edition, stop });
  const assets = new Assets();

  /** Each handler gets the part of the path that follows its prefix. */
  type Answer = (rest: string, request: Request, url: URL, sender: Sender) => Response | Promise<Response>;
  // The first prefix that fits wins, so the order matters: the general `PUBLIC` entry has to
  // follow the manifest, files and assets, or it would answer "no object" for all of them. Where a
  // key is needed, whatever `checkKey` returns ends the request, and only null or undefined lets
  // the handler after `??` run.
  const routes: [string, Answer][] = [
    [`GET ${PUBLIC}/data-manifest/v1/manifest.json`, (_, __, { origin }) => answerManifest(origin)],
    [`GET ${PUBLIC}/data-files/`, (name) => answerFile(downloads, name)],
    [`GET ${PUBLIC}/assets/`, (path, _, url) => answerPicture(assets, path, url)],
    [`GET ${PUBLIC}/`, noObject],
    [
      'GET /v1/get-',
      (what, _, { searchParams }, sender) => answerChanges({ now: now(), feed }, what, searchParams, sender),
    ],
    [
      'GET /rest/v1/',
      (table, request, { searchParams }) => checkKey(request, key) ?? readTable(table, searchParams, now()),
    ],
    [
      'POST /functions/v1/get-price-history',
      (_, request) => checkKey(request, key) ?? priceHistory(request, prices, now()),
    ],
  ];

  // Reading the manifest is what sets off rebuilding. `refresh` returns at once, so the answer
  // still lists the old files while their successors are being built.
  function answerManifest(origin: string): Response {
    downloads.refresh();
    // The origin comes from the request itself, so a client is sent back to the host name under
    // which it asked.
    const at = { files: `${origin}${base}${PUBLIC}/data-files`, deltas: `${origin}${base}/v1` };
    const manifest = dataManifest(at, downloads, corrections, now());
    // With `no-cache`, a stored manifest has to be checked again before it is used, so clients
    // learn of new file names.
    return Response.json(manifest, { headers: { 'cache-control': 'no-cache' } });
  }

  return async (request, sender = senderAt('')) => {
    const url = new URL(request.url);
    // Method and path are joined so that one prefix covers both. With the base `/cards`, a GET of
    // `/cards/rest/v1/item_maps` becomes `GET /rest/v1/item_maps`, and the table handler receives
    // `item_maps`.
    const asked = `${request.method} ${url.pathname.slice(base.length)}`;
    const [path, answer] = routes.find(([path]) => asked.startsWith(path)) ?? [];
    return path && answer ? answer(asked.slice(path.length), request, url, sender) : noRoute();
  };
}

async function answerFile(downloads: Downloads, name: string): Promise<Response> {
  // Waits if the file is still being built. A name that is not listed gives undefined, so the
  // folder is only read for names in the index.
  const path = await downloads.path(name);
  // An open file stays readable even when a newer one replaces it meanwhile.
  const file = path && (await open(path).catch(() => undefined));
  if (!file) return noObject();
  // The size is taken from the open file and not from its path, so that it belongs to the very
  // bytes that are streamed.
  const { size } = await file.stat();
  // Large chunks are sent fastest, and other requests can still run between two of them.
  const pieces = file.createReadStream({ highWaterMark: 1 << 20 });
  return new Response(Readable.toWeb(pieces) as ReadableStream, {
    headers: {
      'content-type': name.endsWith('.json') ? 'application/json' : 'application/vnd.sqlite3',
      'content-length': String(size),
      // The app checks the size that the manifest tells: nothing on the way may compress the file.
      'cache-control': `${FOR_EVER}, no-transform`,
    },
  });
}

async function answerPicture(assets: Assets, path: string, url: URL): Promise<Response> {
  const picture = await assets.picture(path);
  if (!picture) return noObject();
  // An address without an edition may show another picture after an update of the catalogue.
  const lasting = url.searchParams.has('edition') ? FOR_EVER : 'public, max-age=3600';
  return new Response(picture as Uint8Array<ArrayBuffer>, {
    headers: { 'content-type': 'image/webp', 'cache-control': lasting },
  });
}

/**
 * Checks the query, then asks the feed for one page of catalogue or price changes.
 */
async function answerChanges(
  { now, feed }: { now: Moment; feed: Feed },
  what: string,
  query: URLSearchParams,
  sender: Sender,
): Promise<Response> {
  if (what !== 'catalog-delta' && what !== 'values-delta') return noRoute();
  // A missing `categoryId` becomes 0, which is no category, so the check below refuses it like any
  // other wrong number.
  const category = Number(query.get('categoryId')) as CategoryId;
  const since = readMoment(query.get('since'));
  const until = readMoment(query.get('until'));
  if (!CATEGORY_IDS.includes(category)) return badRequest('unknown categoryId');
  if (since === null || until === null) return badRequest('since and until must be times');
  // The end is held back to the present moment: a client whose clock runs ahead can't ask for a
  // stretch that has yet to happen.
  const asked = { category, since, until: Math.min(until, now), now };
  const who = namesOf(sender);
  try {
    // The `await` has to stay inside the `try`, or a rejected page would pass by the `catch`.
    const page = await (what === 'catalog-delta'
      ? feed.cataloguePage(asked, who)
      : feed.valuesPage(asked, who));
    return Response.json(page, { headers: { 'cache-control': 'no-store' } });
  } catch (error) {
    // Only crowding has an answer of its own here; other errors go on to the caller.
    if (error instanceof Crowded) return crowded();
    throw error;
  }
}
