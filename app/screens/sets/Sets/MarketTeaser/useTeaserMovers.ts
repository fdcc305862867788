import { useEffect, useMemo, useState } from 'react';
import { useCatalogVersion, useValuesVersion } from '@app/lib/catalog/hooks';
import type { MoverTimeframe } from '@app/lib/catalog/market/movers';
import type { CategoryId } from '@app/lib/catalog/regions';
import { illiquidIdsOf, marketIndexStore } from '@app/lib/market/files';
import { useIndexEntry } from '@app/lib/market/hooks';
import { MOVERS_TEASER_LIMIT, type MoverItem } from '@app/lib/market/movers';
import { peekTeaserMovers, saveTeaserMovers, teaserMoversStamp } from '@app/lib/market/teaserMovers';
import { useMovers } from '@app/lib/market/useMovers';

const NONE: readonly MoverItem[] = [];

/**
 * The top gainers: at once as they were last time, and anew only when cards, prices or the index have changed. While
 * another window loads, the old one's stay; if it fails, they go, since they would stand under a wrong name.
 */
export function useTeaserMovers(
  category: CategoryId,
  timeframe: MoverTimeframe,
  isLive: boolean,
): readonly MoverItem[] | null {
  const entry = useIndexEntry(marketIndexStore, category);
  const label = entry && entry.versionLabel;
  const stamp = teaserMoversStamp(useCatalogVersion(category), useValuesVersion(category), label);
  const cached = peekTeaserMovers(category, timeframe);
  const kept = useMemo(() => {
    const illiquid = illiquidIdsOf(entry);
    const items = cached?.items;
    return items?.some(({ itemId }) => illiquid.has(itemId))
      ? items.filter(({ itemId }) => !illiquid.has(itemId))
      : items;
  }, [cached, entry]);

  const { items, source, error } = useMovers(category, {
    timeframe,
    direction: 'gainers',
    product: 'both',
    limit: MOVERS_TEASER_LIMIT,
    enabled: isLive && cached?.stamp !== stamp,
  });
  useEffect(() => {
    if (!source) return;
    const madeFrom = teaserMoversStamp(source.catalogVersion, source.valuesVersion, label);
    saveTeaserMovers(category, timeframe, items, madeFrom);
  }, [category, timeframe, items, source, label]);

  const current = source ? items : (kept ?? (error ? NONE : null));
  const [last, setLast] = useState(current);
  if (current && current !== last) setLast(current);
  return current ?? last;
}
