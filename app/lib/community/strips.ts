/** Which rankings are worth showing, and what each holds. Without enough collectors there are none. */
import type { CatalogSet } from '@app/lib/catalog/queries';
import { HOT_IN_SET_CHIPS, SET_RANK_MAX, STRIP_MIN, WANTED_MIN, YOUR_TRENDING_TOP } from './constants';
import { weeklyFresh, type CommunityIndex, type CommunityMetric } from './ranking';

/** Rankings of cards, each by what it counts. */
const METRICS = {
  trending: 'adders7d',
  wanted: 'watchAdders7d',
  watched: 'watchers',
  collected: 'owners',
  newest: 'owners',
} as const satisfies Record<string, CommunityMetric>;

export type CardRankingKind = keyof typeof METRICS;
export const isCardRankingKind = (kind: unknown): kind is CardRankingKind =>
  typeof kind === 'string' && Object.hasOwn(METRICS, kind);
export type CommunityKind = CardRankingKind | 'yourTrending' | 'sets';

/** Only rare cards are ranked: everybody has the others. */
type Keep = (itemId: number) => boolean;

export interface CommunityStrip {
  kind: CardRankingKind;
  ids: number[];
  /** The set that is ranked, for the newest cards. */
  setId?: number;
}

const CARDS = 1;

export function rankedIds(
  index: CommunityIndex,
  kind: CardRankingKind,
  setId: number | null | undefined,
  limit: number,
  keep: Keep,
): number[] {
  if (kind === 'newest' && setId == null) return [];
  const scope = kind === 'newest' ? { setId } : {};
  return index.top(METRICS[kind], { productType: CARDS, limit, keep, ...scope });
}

const isEligible = (set: CatalogSet | undefined): set is CatalogSet =>
  set?.setType === 'expansion' || set?.setType === 'special';

/** The latest sets of which enough is known; `today` is a day such as "2026-05-04". */
export function pickNewestSets(
  sets: readonly CatalogSet[],
  index: CommunityIndex,
  today: string,
  keep: Keep,
  max = HOT_IN_SET_CHIPS,
): CatalogSet[] {
  const released = sets
    .filter((set) => isEligible(set) && set.itemCountCards > 0 && set.releaseDate !== null)
    .filter(({ releaseDate }) => releaseDate!.slice(0, 10) <= today)
    .sort((a, b) =>
      a.releaseDate! < b.releaseDate! ? 1 : a.releaseDate! > b.releaseDate! ? -1 : b.id - a.id,
    );
  const picked: CatalogSet[] = [];
  for (const set of released) {
    if (picked.length >= max) break;
    if (rankedIds(index, 'newest', set.id, STRIP_MIN, keep).length === STRIP_MIN) picked.push(set);
  }
  return picked;
}

export function communityStrips(
  index: CommunityIndex | null,
  newestSet: CatalogSet | null | undefined,
  limit: number,
  now: number,
  keep: Keep,
): CommunityStrip[] {
  if (!index?.ranked) return [];
  const isFresh = weeklyFresh(index, now);
  const isWanted = isFresh && rankedIds(index, 'wanted', null, WANTED_MIN, keep).length === WANTED_MIN;
  const kinds: CardRankingKind[] = [
    ...(isFresh ? ['trending' as const] : []),
    isWanted ? 'wanted' : 'watched',
    ...(newestSet ? ['newest' as const] : []),
    'collected',
  ];
  return kinds
    .map((kind) => ({
      kind,
      ids: rankedIds(index, kind, newestSet?.id, limit, keep),
      ...(kind === 'newest' && { setId: newestSet!.id }),
    }))
    .filter(({ ids }) => ids.length >= STRIP_MIN);
}

export interface RankedCard {
  id: number;
  /** Its place among all trending cards. */
  rank: number;
}

/** The user's own cards among those that most have just added. */
export function yourTrending(
  index: CommunityIndex | null,
  keep: Keep,
  owned: Pick<ReadonlyMap<string, unknown>, 'size' | 'has'>,
  limit: number,
  now: number,
): RankedCard[] {
  if (!index?.ranked || owned.size === 0 || !weeklyFresh(index, now)) return [];
  const trending = rankedIds(index, 'trending', null, YOUR_TRENDING_TOP, keep);
  if (trending.length < STRIP_MIN) return [];
  return trending
    .map((id, place) => ({ id, rank: place + 1 }))
    .filter(({ id }) => owned.has(String(id)))
    .slice(0, limit);
}

export interface RankedSet {
  setId: number;
  rank: number;
}

/** The sets that most collect, as far as a rank among them is an honour. */
export function collectedSets(
  index: CommunityIndex | null,
  sets: ReadonlyMap<number, CatalogSet>,
  limit: number,
): RankedSet[] {
  if (!index?.ranked) return [];
  const ordered = index.topSets();
  const lowest = Math.min(SET_RANK_MAX, Math.ceil(ordered.length / 4));
  const ranked = ordered
    .map((setId) => ({ setId, rank: index.setRank(setId)!.rank }))
    .filter(({ setId, rank }) => rank <= lowest && isEligible(sets.get(setId)))
    .slice(0, limit);
  return ranked.length >= STRIP_MIN ? ranked : [];
}
