/*
 * Works out what the user has of one Pokémon's cards, per region and in total. The catalogue's
 * cards are matched against the owned map, the rows of the owned ones are fetched, and
 * computeRegionStats combines both with the currency for each region. The totals are then summed
 * from those regional results.
 */
import { useMemo } from 'react';
import { usePokemonItems } from '@app/lib/catalog/hooks';
import { REGION_CATEGORY, REGIONS, type Region } from '@app/lib/catalog/regions';
import { useToUsd } from '@app/lib/currency';
import type { DexId } from '@app/lib/pokedex/dexIds';
import {
  computeRegionStats,
  percent,
  type PokemonRegionStats,
  type RegionStats,
} from '@app/lib/pokedex/regionStats';
import { useItemsRows, useOwnedMap } from '@app/lib/userData/hooks';
import { useAppState } from '@app/store/useAppState';

export interface PokemonCollectionStats {
  regions: RegionStats;
  totalCards: number;
  /** Over all regions, 0 to 100. */
  overallCompletionPct: number;
  currencySymbol: string;
  /** The cards of the present Pokémon are still being loaded. */
  loading: boolean;
}

/** The record keeps its identity until something in it changes. */
export function usePokemonCollectionStats(dexId: DexId | undefined): PokemonCollectionStats {
  const { byCategory, loading } = usePokemonItems(dexId);
  const owned = useOwnedMap();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const toUsd = useToUsd();

  // Rows are requested only for owned cards. Ids are turned into strings to match the map's keys,
  // and sorted so that the same cards give the same list whatever order the categories come in.
  const ownedIds = useMemo(
    () =>
      Object.values(byCategory)
        .flatMap((cards) => cards.map(({ id }) => String(id)))
        .filter((id) => owned.has(id))
        .sort(),
    [byCategory, owned],
  );
  const rows = useItemsRows(ownedIds);

  // Consumers use the record as an effect dependency, so each input here must keep its identity
  // while unchanged, or those effects would run again after every render.
  return useMemo(() => {
    const statsOf = (region: Region): PokemonRegionStats =>
      computeRegionStats(byCategory[REGION_CATEGORY[region]], owned, rows, currency, toUsd);
    const regions = Object.fromEntries(
      REGIONS.map((region) => [region, statsOf(region)]),
    ) as unknown as RegionStats;
    const sum = (count: (stats: PokemonRegionStats) => number) =>
      REGIONS.reduce((total, region) => total + count(regions[region]), 0);
    const totalCards = sum((stats) => stats.totalCards);
    // The percentage comes from the summed counts, not from an average of the regions. With 5 of
    // 10 cards in one region and 0 of 90 in another, it is 5 of 100, so 5 and not 25.
    return {
      regions,
      totalCards,
      overallCompletionPct: percent(
        sum((stats) => stats.collectedCards),
        totalCards,
      ),
      currencySymbol: currency?.symbol ?? '$',
      loading,
    };
  }, [byCategory, owned, rows, currency, toUsd, loading]);
}
