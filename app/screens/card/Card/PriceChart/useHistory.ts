import { useCallback, useEffect, useState } from 'react';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import {
  fallbackTimeframe,
  oldestMsFromTime,
  oldestSeriesMs,
  type PriceHistoryPoint,
  type Timeframe,
} from '@app/lib/market/chart';
import {
  fetchPriceHistory,
  peekPriceHistory,
  serverReportsOldest,
  type PriceHistorySource,
} from '@app/lib/priceHistory';

/** A price line of the chart: one printing at one marketplace, perhaps in one grade. */
export interface Series {
  /** Identifies the line among the item's others. */
  key: string;
  itemId: number;
  variant: VariantCode | undefined;
  source: PriceHistorySource | undefined;
  oldestOf: (points: readonly PriceHistoryPoint[]) => number;
}

export const oldestOfGraded = (points: readonly PriceHistoryPoint[]) => oldestSeriesMs(points, true);

interface Loaded {
  key: string;
  points: readonly PriceHistoryPoint[];
  failed: boolean;
}

/**
 * The series over the chosen window, or over the longest shorter one that it fills. Since when there are prices must be
 * known for that: newer answers tell it, otherwise the whole history does.
 */
export function useHistory(series: Series, chosen: Timeframe) {
  const { key, itemId, variant, source, oldestOf } = series;
  const [loaded, setLoaded] = useState<Loaded>();
  const [told, setTold] = useState<{ key: string; oldest: number | null }>();
  const [tries, setTries] = useState(0);

  const oldest = told?.key === key ? told.oldest : knownOldest(series, chosen);
  const timeframe = fallbackTimeframe(chosen, oldest) ?? chosen;
  const pointsKey = `${timeframe}-${key}`;
  if (loaded?.key !== pointsKey) {
    const held = peekPriceHistory(itemId, timeframe, variant, source);
    if (held) setLoaded({ key: pointsKey, points: held.points, failed: false });
  }

  const isOldestKnown = oldest !== undefined;
  useEffect(() => {
    let isWanted = true;
    const findOldest = () =>
      fetchPriceHistory(itemId, 'max', variant, source).then(
        ({ points }) => oldestOf(points),
        () => null,
      );
    const tell = (found: number | null) => isWanted && setTold({ key, oldest: found });
    async function load() {
      // The window can't be chosen yet. Once it can, this runs again.
      if (!isOldestKnown && !serverReportsOldest()) return void tell(await findOldest());
      try {
        const { points, oldestTime } = await fetchPriceHistory(itemId, timeframe, variant, source);
        if (oldestTime !== undefined) tell(oldestMsFromTime(oldestTime));
        else if (!isOldestKnown) tell(await findOldest());
        if (isWanted) setLoaded({ key: pointsKey, points, failed: false });
      } catch {
        if (isWanted) setLoaded({ key: pointsKey, points: [], failed: true });
      }
    }
    void load();
    return () => void (isWanted = false);
  }, [key, itemId, variant, source, oldestOf, timeframe, pointsKey, isOldestKnown, tries]);

  const retry = useCallback(() => {
    setLoaded(undefined);
    setTold(undefined);
    setTries((count) => count + 1);
  }, []);
  const current = loaded?.key === pointsKey ? loaded : undefined;
  return { timeframe, oldest: oldest ?? null, current, retry };
}

/** The oldest price in the cached answers. Undefined if none of them tells. */
function knownOldest({ itemId, variant, source, oldestOf }: Series, chosen: Timeframe): number | undefined {
  const held = peekPriceHistory(itemId, chosen, variant, source);
  if (held?.oldestTime !== undefined) return oldestMsFromTime(held.oldestTime);
  const all = peekPriceHistory(itemId, 'max', variant, source);
  return all && oldestOf(all.points);
}
