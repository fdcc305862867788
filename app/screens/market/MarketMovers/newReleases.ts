/** The latest sets, and how each has done since it came out. */
import type { CatalogSet } from '@app/lib/catalog/queries';
import { DAY_MS } from '@app/lib/market/chart';
import {
  dayToMs,
  SEALED_MOVERS_MIN_PRODUCTS,
  type IndexSeries,
  type MarketProduct,
  type SetIndexPayload,
} from '@app/lib/market/indexes';

export interface NewRelease {
  set: CatalogSet;
  releaseDay: string;
  /** In percent, since the first price after the release. */
  changePct: number;
  /** The day of that first price, if it came long after the release. Otherwise null. */
  trackedFrom: string | null;
  /** US dollars; null for sealed products. */
  valueUsd: number | null;
}

export const NEW_RELEASES_MAX = 5;
/**
 * A first price exactly 7 days after the release still counts as on time; at 8 days trackedFrom is
 * filled in.
 */
const MAX_START_LAG_DAYS = 7;

type Tracked = Map<number, { series: IndexSeries; value: number | null }>;

/**
 * Sealed sets with too few priced products get no entry here, and so drop out of the selection.
 */
const trackedSets = ({ sets, sealedSets }: SetIndexPayload, product: MarketProduct): Tracked =>
  product === 'sealed'
    ? new Map(
        sealedSets
          .filter(({ pricedCount }) => pricedCount >= SEALED_MOVERS_MIN_PRODUCTS)
          .map(({ setId, series }) => [setId, { series, value: null }]),
      )
    : new Map(sets.map(({ setId, series, value }) => [setId, { series, value }]));

export function selectNewReleases(
  sets: readonly CatalogSet[],
  payload: SetIndexPayload | null,
  product: MarketProduct,
  now: number,
): NewRelease[] {
  if (!payload) return [];
  const tracked = trackedSets(payload, product);
  // Unusable sets go first, then come the sort and the cut, so the places go to the newest
  // releases that have a change to show. Equal days are ordered by set id.
  return sets
    .flatMap((set): NewRelease[] => {
      const releaseDay = /^\d{4}-\d\d-\d\d/.exec(set.releaseDate ?? '')?.[0];
      const index = tracked.get(set.id);
      // The negated `<=` drops a NaN time as well as a day in the future.
      if (!releaseDay || !index || !(dayToMs(releaseDay) <= now)) return [];
      // Days in YYYY-MM-DD form sort the same as text and as dates.
      const since = index.series.filter(([day]) => day >= releaseDay);
      const start = since.findIndex(([, value]) => value > 0);
      // A change needs a first price above zero, which is the divisor below, and at least one
      // later point.
      if (start < 0 || since.length - start < 2) return [];
      const [firstDay, first] = since[start]!;
      const isLate = dayToMs(firstDay) - dayToMs(releaseDay) > MAX_START_LAG_DAYS * DAY_MS;
      // From a first value of 80 to a last of 100: (100 / 80 - 1) * 100 = 25.
      const changePct = (since.at(-1)![1] / first - 1) * 100;
      return [{ set, releaseDay, changePct, trackedFrom: isLate ? firstDay : null, valueUsd: index.value }];
    })
    .sort((a, b) =>
      a.releaseDay < b.releaseDay ? 1 : a.releaseDay > b.releaseDay ? -1 : a.set.id - b.set.id,
    )
    .slice(0, NEW_RELEASES_MAX);
}
