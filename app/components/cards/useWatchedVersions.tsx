/** In which versions the watchlist that is shown watches an item, and what those are worth. */
import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { resolveDefaultVariant } from '@app/lib/catalog/variantTypes';
import { toUsd } from '@app/lib/currency';
import type { WatchVersion } from '@app/lib/userData/fields';
import { useItemEntries } from '@app/lib/userData/hooks';
import type { WatchlistEntry } from '@app/lib/userData/records';
import { rowUnitValueUsd } from '@app/lib/userData/valuation';
import { sumOfKnown } from '@app/utils/sums';
import { isBareVersion } from './versionTexts';

export interface WatchedVersionsInfo {
  watchlistId: string;
  itemId: string;
  /** Versions are told apart by their printings too. */
  hasPrintings: boolean;
  /** The oldest first. */
  versions: readonly { entry: WatchlistEntry; unitUsd: number | null }[];
  totalUsd: number | null;
  /** False for a single entry without a particular version: on a watchlist, it would tell nothing new. */
  showLines: boolean;
}

const WatchlistScope = createContext<string | null>(null);

/** Tells the cells inside which watchlist they show. */
export const WatchlistScopeProvider = ({
  watchlistId,
  children,
}: {
  watchlistId: string;
  children: ReactNode;
}) => <WatchlistScope value={watchlistId}>{children}</WatchlistScope>;

/** Null outside a watchlist. Without the item nothing is valued. */
export function useWatchedVersions(itemId: string, item?: CatalogItem | null): WatchedVersionsInfo | null {
  const watchlistId = useContext(WatchlistScope);
  const entries = useItemEntries(watchlistId, itemId);
  return useMemo(() => {
    if (watchlistId === null || entries.length === 0) return null;
    const versions = entries.map((entry) => ({
      entry,
      unitUsd: item ? watchVersionUsd(item, entry) : null,
    }));
    return {
      watchlistId,
      itemId,
      hasPrintings: (item?.variants.length ?? 0) > 1,
      versions,
      totalUsd: sumOfKnown(versions.map(({ unitUsd }) => unitUsd)),
      showLines: entries.length > 1 || !isBareVersion(entries[0]!),
    };
  }, [watchlistId, itemId, item, entries]);
}

/** The worth of one copy of the version, in US dollars. */
export function watchVersionUsd(item: CatalogItem, version: WatchVersion): number | null {
  const variant = version.variant ?? resolveDefaultVariant(item, 'primary') ?? '';
  const copy = { condition: null, customValue: null, customValueCurrency: null, modifierPercent: null };
  return rowUnitValueUsd({ ...copy, grade: version.grade }, itemPriceInput(item, variant), toUsd);
}
