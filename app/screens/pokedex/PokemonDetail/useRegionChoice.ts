import { useState } from 'react';
import { keyValueStore } from '@platform/keyValue';
import { isRegion, type Region } from '@app/lib/catalog/regions';
import { pickRegionWithData, type PokemonRegionStats, type RegionStats } from '@app/lib/pokedex/regionStats';

export interface RegionChoice {
  region: Region;
  choose: (region: Region) => void;
}

/** The region that a block shows: the one chosen for this Pokémon, or the last one chosen at all that has any data. */
export function useRegionChoice(
  name: 'rarityRegion' | 'topCardsRegion',
  pokemonId: string,
  regions: RegionStats,
  hasData: (stats: PokemonRegionStats) => boolean,
): RegionChoice {
  const key = `pokemonDetail.${name}`;
  const [remembered] = useState((): Region => {
    const stored = keyValueStore().getText(key);
    return isRegion(stored) ? stored : 'en';
  });
  const [chosen, setChosen] = useState<{ id: string; region: Region }>();
  return {
    region: chosen?.id === pokemonId ? chosen.region : pickRegionWithData(regions, remembered, hasData),
    choose(region) {
      setChosen({ id: pokemonId, region });
      keyValueStore().set(key, region);
    },
  };
}
