/**
 * Public statistics: how many collectors own, want or have lately added each card. They are JSON files, one for each
 * category and a manifest that lists them. They name no user, and count only what users show to others.
 */
import { createHash } from 'node:crypto';
import type { CommunityManifest, CommunityStatRow, CommunityStatsPayload } from '@formats/marketFiles';
import type { CardPlace, CardService } from '../../catalog/index.ts';
import type { Database } from '../database.ts';

/** The storage path below which the app looks for the files. */
export const STATISTICS_PATH = 'object/public/community-stats/';
const COUNTED_FOR_MS = 3_600_000;

interface Counts {
  item: number;
  owners: number;
  watchers: number;
  adders: number;
  watch_adders: number;
}

const SHOWN = `
  with owned as (
    select copy.user_id, copy.item_id, max(copy.created_at) as added
    from public.collection_items as copy join public.collections as list on list.id = copy.collection_id
    where copy.deleted_at is null and list.deleted_at is null and list.is_public
    group by copy.user_id, copy.item_id
  ), wanted as (
    select wish.user_id, wish.item_id, max(wish.created_at) as added
    from public.watchlist as wish join public.watchlists as list on list.id = wish.watchlist_id
    where wish.deleted_at is null and list.deleted_at is null and list.is_public
    group by wish.user_id, wish.item_id
  )`;

const COUNT_ITEMS = `${SHOWN}
  select item_id::float8 as item, count(owned.user_id)::int as owners, count(wanted.user_id)::int as watchers,
    count(*) filter (where owned.added > now() - interval '7 days')::int as adders,
    count(*) filter (where wanted.added > now() - interval '7 days')::int as watch_adders
  from owned full join wanted using (user_id, item_id) group by item_id order by item_id`;

const COUNT_SETS = `${SHOWN}
  select place.set_id as set, count(distinct user_id)::int as owners
  from owned join unnest($1::bigint[], $2::int[]) as place (item_id, set_id) using (item_id)
  group by place.set_id order by place.set_id`;

/** Contents by file name. */
type Files = ReadonlyMap<string, string>;

export class Statistics {
  readonly #database: Database;
  readonly #placesOf: CardService['placesOf'];
  #files: Promise<Files> | undefined;
  #countedAt = 0;

  constructor(database: Database, placesOf: CardService['placesOf']) {
    this.#database = database;
    this.#placesOf = placesOf;
  }

  /** Answers a request for a file. A request for the manifest counts anew when the last count is an hour old. */
  async answer(name: string): Promise<Response> {
    if (name === 'manifest.json' && Date.now() - this.#countedAt >= COUNTED_FOR_MS) this.#countAgain();
    const text = (await this.#files)?.get(name);
    if (text === undefined)
      return Response.json(
        { statusCode: '404', error: 'not_found', message: 'Object not found' },
        { status: 404 },
      );
    return new Response(text, { headers: { 'content-type': 'application/json' } });
  }

  /** Makes the cached files stale, so that the next request for the manifest counts anew. */
  forget(): void {
    this.#countedAt = 0;
  }

  #countAgain() {
    this.#countedAt = Date.now();
    const files = this.#count();
    this.#files = files;
    files.catch(() => (this.#countedAt = 0));
  }

  async #count(): Promise<Files> {
    const { rows: items } = await this.#database.query<Counts>(COUNT_ITEMS);
    const places = await this.#placesOf(items.map(({ item }) => item));
    const known = items.flatMap((counts, index) => {
      const place = places[index];
      return place ? [{ counts, place }] : [];
    });
    const { rows: sets } = await this.#database.query<{ set: number; owners: number }>(COUNT_SETS, [
      known.map(({ counts }) => counts.item),
      known.map(({ place }) => place.set),
    ]);
    const ownersOf = new Map(sets.map(({ set, owners }) => [set, owners]));

    const files = new Map<string, string>();
    const listed: Record<string, { path: string; versionLabel: string }> = {};
    for (const category of new Set(known.map(({ place }) => place.category))) {
      const own = known.filter(({ place }) => place.category === category);
      const setIds = [...new Set(own.map(({ place }) => place.set))];
      const text = JSON.stringify({
        schemaVersion: 1,
        categoryId: category,
        builtAt: new Date(this.#countedAt).toISOString(),
        items: own.map(({ counts, place }) => rowOf(counts, place)),
        sets: setIds.flatMap((id) => (ownersOf.has(id) ? [[id, ownersOf.get(id)!] as const] : [])),
      } satisfies CommunityStatsPayload);
      const versionLabel = createHash('sha256').update(text).digest('hex').slice(0, 16);
      const path = `stats-${category}-${versionLabel}.json`;
      files.set(path, text);
      listed[category] = { path, versionLabel };
    }
    return files.set(
      'manifest.json',
      JSON.stringify({ schemaVersion: 1, files: listed } satisfies CommunityManifest),
    );
  }
}

/** A card's row in the file. Null instead of 0 keeps the card out of the ranking for that column. */
const rowOf = (counts: Counts, { set, sealed }: CardPlace): CommunityStatRow => [
  counts.item,
  set,
  sealed ? 2 : 1,
  counts.owners || null,
  counts.watchers || null,
  counts.adders || null,
  counts.watch_adders || null,
];
