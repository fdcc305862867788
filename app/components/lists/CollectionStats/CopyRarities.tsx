/*
 * Turns the counts of a list's copies into the shape that the rarity statistics of cards expect,
 * and shows them without totals. A list has no target to reach, so the same numbers serve as total
 * and as collected. While loading, a skeleton stands in, unless the list has no copies.
 */
import { useMemo } from 'react';
import {
  StatsRarities,
  StatsRaritiesSkeleton,
  type CollectedStats,
  type StatsRaritiesProps,
} from '@app/components/cards';
import { progressVariantCodes } from '@app/lib/catalog/variantTypes';
import type { ListValueStats } from '@app/lib/userData/joins';
import type { ListCounts } from '@app/lib/userData/records';

interface Props extends Pick<StatsRaritiesProps, 'filter' | 'setFilter' | 'layoutKey'> {
  counts: ListCounts;
  values: ListValueStats | undefined;
  loading: boolean;
}

/** How many copies there are of each rarity and of each printing. */
export function CopyRarities({ counts, values, loading, layoutKey, ...filtering }: Props) {
  const { totalCount, variantCounts } = counts;
  const rarityCounts = values?.rarityCounts;
  // Memoized on the three inputs, so the object stays the same between renders until a count
  // changes. Rarities that aren't known yet become an empty record.
  const stats = useMemo<CollectedStats>(
    () => ({
      countsTotal: totalCount,
      countsCollected: totalCount,
      rarityCountsTotal: rarityCounts ?? {},
      rarityCountsCollected: rarityCounts ?? {},
      variantCountsTotal: variantCounts,
      variantCountsCollected: variantCounts,
    }),
    [totalCount, rarityCounts, variantCounts],
  );
  if (!loading)
    return <StatsRarities {...filtering} collectedStats={stats} hideTotals layoutKey={layoutKey} />;
  if (totalCount === 0) return null;
  // One printing with a count other than 0 is enough for the skeleton to have the toggle.
  const hasPrintings = progressVariantCodes().some((code) => variantCounts[code]);
  return <StatsRaritiesSkeleton layoutKey={layoutKey} withToggle={hasPrintings} />;
}
