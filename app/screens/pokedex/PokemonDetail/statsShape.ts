/**
 * How much there was to say of each Pokémon when it was last shown, so that the page doesn't jump when its figures come.
 * Forgotten when another user's collection takes the place of this one's.
 */
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import type { DexId } from '@app/lib/pokedex/dexIds';
import { globalVersion } from '@app/lib/userData/changes';
import type { PokemonCollectionStats } from './usePokemonCollectionStats';

export interface StatsShape {
  progressRows: number;
  statRows: number;
  /** Null: there are no most valuable cards. */
  top: { available: boolean; owned: boolean } | null;
}

const shapes = new Map<DexId, StatsShape>();
let epoch = '';

function current() {
  const now = globalVersion();
  if (now !== epoch) shapes.clear();
  epoch = now;
  return shapes;
}

export function rememberStatsShape(
  dexId: DexId,
  { regions }: PokemonCollectionStats,
  topCards: Region,
): void {
  const all = REGIONS.map((region) => regions[region]);
  const { topAvailable, topOwned } = regions[topCards];
  current().set(dexId, {
    progressRows: all.filter(({ totalCards }) => totalCards > 0).length,
    statRows:
      1 +
      all.filter(({ totalCopies }) => totalCopies > 0).length +
      all.filter(({ collectionValue }) => (collectionValue ?? 0) > 0).length,
    top: all.some((stats) => stats.topAvailable.length + stats.topOwned.length > 0)
      ? { available: topAvailable.length > 0, owned: topOwned.length > 0 }
      : null,
  });
}

export const getLastStatsShape = (dexId: DexId): StatsShape | undefined => current().get(dexId);

export const defaultStatsShape = (installedCatalogues: number): StatsShape => ({
  progressRows: Math.max(1, installedCatalogues),
  statRows: 1,
  top: { available: true, owned: false },
});
