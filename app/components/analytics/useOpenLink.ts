/*
 * Turns an analytics link into a navigation. Sets, Pokémon, lists and the Pokédex have screens of
 * their own, whereas artists and types become a text query for the search screen. Only those
 * searches touch the stored region.
 */
import { useCallback } from 'react';
import { useNavigation } from '@react-navigation/core';
import { setRegion } from '@app/actions/collectionActions';
import type { AnalyticsLink } from '@app/lib/analytics/types';
import type { Region } from '@app/lib/catalog/regions';
import { useAppDispatch } from '@app/store/useAppState';

/** Opens what a bucket or a row stands for. A search for cards looks in the region, if there is one. */
export function useOpenLink(region: Region | null): (link: AnalyticsLink) => void {
  const { navigate } = useNavigation();
  const dispatch = useAppDispatch();
  return useCallback(
    (link) => {
      // The region is dispatched before the navigation, so that the store is already updated when
      // the search screen opens. A null region leaves the stored one as it is.
      const search = (searchQuery: string) => {
        if (region) dispatch(setRegion(region));
        navigate('SearchAttributes', { searchQuery });
      };
      switch (link.to) {
        case 'set':
          return navigate('Set', { setId: link.setId });
        case 'pokemon':
          return navigate('PokemonDetail', { pokemonId: link.dexId });
        case 'list':
          return navigate('CollectionList', { listId: link.listId });
        case 'pokedex':
          return navigate('Pokedex');
        case 'artist':
          return search(`Artist: ${link.artist}`);
        case 'type':
          return search(`Type: ${link.type}`);
      }
    },
    [navigate, dispatch, region],
  );
}
