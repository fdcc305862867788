/*
 * Groups analytics rows into named buckets for one dimension and holds them back until the names
 * they need have arrived. The set ids come from the rows and are looked up in the catalogue, while
 * usePrintingNames covers the printing dimension. During a wait the bucket list is empty, so
 * callers must check isWaiting before they take an empty list for an empty collection.
 */
import { useEffect, useMemo, useState } from 'react';
import {
  breakdownCtxOf,
  bucketNamesOf,
  foldBuckets,
  type BucketNames,
} from '@app/components/analytics/buckets';
import { breakdown, type AllocationBucket, type AnalyticsDimension } from '@app/lib/analytics/allocation';
import { reloadVariantTypes, useSetsByIds, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { AnalyticsRow } from '@app/lib/userData/joins';

const BY_SET: ReadonlySet<AnalyticsDimension> = new Set(['set', 'series', 'year'] as const);
const NONE: readonly AllocationBucket[] = [];

/** The buckets under the names that the catalogue has for them; none while those are still loading. */
export function useBuckets(
  rows: readonly AnalyticsRow[],
  dimension: AnalyticsDimension,
): { buckets: readonly AllocationBucket[]; names: BucketNames; isWaiting: boolean } {
  const setIds = useMemo(() => [...new Set(rows.flatMap(({ setId }) => setId ?? []))], [rows]);
  const { sets, loading } = useSetsByIds(setIds);
  // The wait ends with the load, even if some ids found no set, so an unknown id can't block the
  // buckets for good.
  const waitsForSets = BY_SET.has(dimension) && loading && setIds.some((id) => !sets.has(id));
  const printings = usePrintingNames(dimension === 'printing');
  const isWaiting = waitsForSets || printings.isWaiting;

  const { names, context } = useMemo(
    () => ({ names: bucketNamesOf([...sets.values()]), context: breakdownCtxOf(sets) }),
    [sets],
  );
  const printingsVersion = printings.version;
  const buckets = useMemo(
    () =>
      isWaiting
        ? NONE
        : foldBuckets(breakdown(rows, dimension, context), dimension, { ...names, printingsVersion }),
    [isWaiting, rows, dimension, context, names, printingsVersion],
  );
  return { buckets, names, isWaiting };
}

/** Asks for what printings are called, if nobody has yet. After a failure they keep the names that are here. */
function usePrintingNames(isWanted: boolean): { version: number; isWaiting: boolean } {
  const version = useVariantTypesVersion();
  const [hasFailed, setHasFailed] = useState(false);
  const isWaiting = isWanted && version === 0 && !hasFailed;
  useEffect(() => {
    if (!isWaiting) return;
    // The cleanup clears this flag, so a failure that arrives after the unmount or after the wait
    // sets no state.
    let isCurrent = true;
    reloadVariantTypes().catch(() => isCurrent && setHasFailed(true));
    return () => void (isCurrent = false);
  }, [isWaiting]);
  return { version, isWaiting };
}
