/** Short labels that rank a card or a set among all others. */
import type { Translate } from '@app/lib/i18n';
import {
  CARD_PCT_MAX,
  IN_SET_RANK_MAX,
  PCT_BUCKETS,
  SET_PCT_MAX,
  SET_RANK_MAX,
  TRENDING_LABEL_TOP,
} from './constants';
import { weeklyFresh, type CommunityIndex, type CommunityRank } from './ranking';

/**
 * `key` completes the name of a translation, and `params` fills in its numbers and names.
 */
export interface CommunityLabel {
  key:
    | 'inSetRank'
    | 'trending'
    | 'topCollected'
    | 'topWatched'
    | 'setRank'
    | 'setTopPct'
    | 'fewCollectors'
    | 'rarerThan';
  params?: Record<string, string | number>;
}

const MOST_LABELS = 2;

/** "Top 5 %": the next step that the place lies within; null beyond the last. */
export const pctBucket = ({ rank, of }: CommunityRank): number | null =>
  PCT_BUCKETS.find((bucket) => (rank / of) * 100 <= bucket) ?? null;

/** A rank is told only within the first quarter: the third of four sets is nothing to boast of. */
const isHigh = ({ rank, of }: CommunityRank, lowest: number) => rank <= Math.min(lowest, Math.ceil(of / 4));

/**
 * Candidates are listed by weight: place in the set, trending, most collected, most watched. Those
 * beyond `MOST_LABELS` are cut from the end. An index that isn't ranked gives none.
 */
export function cardLabels(
  index: CommunityIndex | null,
  itemId: number,
  setName: string | null,
  now: number,
): CommunityLabel[] {
  if (!index?.ranked) return [];
  const top = (key: 'topCollected' | 'topWatched', metric: 'owners' | 'watchers'): CommunityLabel[] => {
    const place = index.rankOf(itemId, metric, 'region');
    const pct = place && pctBucket(place);
    return pct !== null && pct <= CARD_PCT_MAX ? [{ key, params: { pct } }] : [];
  };
  const inSet = setName ? index.rankOf(itemId, 'owners', 'set') : null;
  // In a set of 10 counted cards the quarter ends at 3, so rank 3 may still pass and rank 4 can't.
  const hasSetRank = inSet !== null && isHigh(inSet, IN_SET_RANK_MAX);
  const added = index.rankOf(itemId, 'adders7d', 'region');
  // The added cards are counted over seven days, so this label goes once the file is too old; the
  // others don't look at its age.
  const isTrending = added !== null && added.rank <= TRENDING_LABEL_TOP && weeklyFresh(index, now);
  // A high place in the set replaces the label for owners in the region, so that two labels don't
  // both tell of ownership.
  const labels: CommunityLabel[] = [
    ...(hasSetRank ? [{ key: 'inSetRank' as const, params: { rank: inSet.rank, set: setName! } }] : []),
    ...(isTrending ? [{ key: 'trending' as const }] : []),
    ...(hasSetRank ? [] : top('topCollected', 'owners')),
    ...top('topWatched', 'watchers'),
  ];
  return labels.slice(0, MOST_LABELS);
}

export function setLabel(index: CommunityIndex | null, setId: number): CommunityLabel | null {
  const place = index?.ranked ? index.setRank(setId) : null;
  if (!place) return null;
  if (isHigh(place, SET_RANK_MAX)) return { key: 'setRank', params: { rank: place.rank } };
  // A set that misses the rank label can still get a share: place 30 of 200 is 15 %, which takes
  // the first bucket of at least 15, if `SET_PCT_MAX` allows it.
  const pct = pctBucket(place);
  return pct !== null && pct <= SET_PCT_MAX ? { key: 'setTopPct', params: { pct } } : null;
}

export const labelText = (t: Translate, { key, params }: CommunityLabel): string =>
  t(`components.community.${key}`, params);
