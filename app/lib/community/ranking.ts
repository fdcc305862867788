/**
 * Rankings of the cards that collectors have and want most. Each is computed lazily, since most are never asked for.
 */
import type { CategoryId } from '@formats/cardData';
import type { CommunityStatRow, CommunityStatsPayload } from '@formats/marketFiles';
import { rarityAliasMap } from '@app/lib/catalog/rarity';
import type { IndexFileEntry } from '@app/lib/market/files/store';
import { REGION_MIN_RANKED, WEEKLY_STALE_MS } from './constants';

/** The column of each count in a row. */
const COLUMNS = { owners: 3, watchers: 4, adders7d: 5, watchAdders7d: 6 } as const;
export type CommunityMetric = keyof typeof COLUMNS;

/** Among the whole category, which is one region, or among the item's own set. */
type CommunityScope = 'region' | 'set';

export interface CommunityRank {
  /** From 1; equal counts share one. */
  rank: number;
  of: number;
}

interface TopOptions {
  productType: number;
  setId?: number | null;
  limit: number;
  keep?: (itemId: number) => boolean;
}

export interface CommunityIndex {
  readonly categoryId: CategoryId;
  /** Enough is known for rankings to mean something. */
  readonly ranked: boolean;
  readonly builtAtMs: number | null;
  has(itemId: number): boolean;
  setIdOf(itemId: number): number | null;
  rankOf(itemId: number, metric: CommunityMetric, scope: CommunityScope): CommunityRank | null;
  /** Item ids, the first at the front. */
  top(metric: CommunityMetric, options: TopOptions): number[];
  setRank(setId: number): CommunityRank | null;
  topSets(): readonly number[];
}

type Counted = readonly [id: number, count: number];

interface Ranking {
  ids: readonly number[];
  ranks: ReadonlyMap<number, number>;
}

function rankingOf(counted: readonly Counted[]): Ranking {
  const sorted = [...counted].sort((a, b) => b[1] - a[1] || a[0] - b[0]);
  const ranks = new Map<number, number>();
  let rank = 0;
  sorted.forEach(([id, count], place) => {
    if (count !== sorted[place - 1]?.[1]) rank = place + 1;
    ranks.set(id, rank);
  });
  return { ids: sorted.map(([id]) => id), ranks };
}

const rankIn = ({ ids, ranks }: Ranking, id: number): CommunityRank | null => {
  const rank = ranks.get(id);
  return rank === undefined ? null : { rank, of: ids.length };
};

/** Caches the result for each combination of arguments. */
function made<Value>(make: (...parts: [metric: CommunityMetric, type: number, setId?: number]) => Value) {
  const values = new Map<string, Value>();
  return (...parts: [metric: CommunityMetric, type: number, setId?: number]): Value => {
    const key = parts.join();
    if (!values.has(key)) values.set(key, make(...parts));
    return values.get(key)!;
  };
}

export function buildCommunityIndex(payload: CommunityStatsPayload): CommunityIndex {
  const rows = new Map<number, CommunityStatRow>();
  let owned = 0;
  for (const row of payload.items) {
    rows.set(row[0], row);
    if (row[COLUMNS.owners] !== null) owned++;
  }

  const countedOf = (metric: CommunityMetric, type: number) =>
    payload.items.flatMap((row) => {
      const count = row[COLUMNS[metric]];
      return count !== null && row[2] === type
        ? [{ setId: row[1], counted: [row[0], count] as Counted }]
        : [];
    });
  const regionRanking = made((metric, type) =>
    rankingOf(countedOf(metric, type).map(({ counted }) => counted)),
  );
  const bySet = made((metric, type) => {
    const groups = new Map<number, Counted[]>();
    for (const { setId, counted } of countedOf(metric, type)) {
      if (setId === null) continue;
      const group = groups.get(setId);
      if (group) group.push(counted);
      else groups.set(setId, [counted]);
    }
    return groups;
  });
  const setRanking = made((metric, type, setId) => rankingOf(bySet(metric, type).get(setId!) ?? []));
  let sets: Ranking | undefined;
  const rankedSets = () => (sets ??= rankingOf(payload.sets));

  const builtAt = Date.parse(payload.builtAt);
  return {
    categoryId: payload.categoryId as CategoryId,
    ranked: owned >= REGION_MIN_RANKED,
    builtAtMs: Number.isNaN(builtAt) ? null : builtAt,
    has: (itemId) => rows.has(itemId),
    setIdOf: (itemId) => rows.get(itemId)?.[1] ?? null,
    rankOf(itemId, metric, scope) {
      const row = rows.get(itemId);
      if (!row || row[COLUMNS[metric]] === null) return null;
      const [, setId, type] = row;
      if (scope !== 'set') return rankIn(regionRanking(metric, type), itemId);
      return setId === null ? null : rankIn(setRanking(metric, type, setId), itemId);
    },
    top(metric, { productType, setId, limit, keep }) {
      const { ids } =
        setId == null ? regionRanking(metric, productType) : setRanking(metric, productType, setId);
      if (!keep) return ids.slice(0, limit);
      const kept: number[] = [];
      for (const id of ids) {
        if (kept.length >= limit) break;
        if (keep(id)) kept.push(id);
      }
      return kept;
    },
    setRank: (setId) => rankIn(rankedSets(), setId),
    topSets: () => rankedSets().ids,
  };
}

const indexes = new WeakMap<object, CommunityIndex>();

/** The same index for the same file. */
export function communityIndexOf(entry: IndexFileEntry<CommunityStatsPayload> | null): CommunityIndex | null {
  if (!entry) return null;
  const index = indexes.get(entry) ?? buildCommunityIndex(entry.payload);
  indexes.set(entry, index);
  return index;
}

/** 1 for what most have, falling towards 0; null where nothing can be said. */
export function communityScore(
  index: CommunityIndex | null | undefined,
  itemId: number,
  metric: CommunityMetric,
): number | null {
  const place = index?.ranked ? index.rankOf(itemId, metric, 'region') : null;
  return place && 1 - (place.rank - 1) / place.of;
}

/** Whether the figures of the last seven days are still recent enough to be called so. */
export const weeklyFresh = ({ builtAtMs }: CommunityIndex, now?: number): boolean =>
  now === undefined || builtAtMs === null || now - builtAtMs < WEEKLY_STALE_MS;

const UNRANKED = ['None', 'Code Card', 'Unconfirmed'];
const COMMON_BUCKETS = ['C', 'U'];

/** Everybody has the common ones. A rarity that the app doesn't know yet counts as rare. */
export function isRareOrAbove(rarity: string | null | undefined): boolean {
  if (!rarity || UNRANKED.includes(rarity)) return false;
  return !(Object.hasOwn(rarityAliasMap, rarity) && COMMON_BUCKETS.includes(rarityAliasMap[rarity]!));
}
