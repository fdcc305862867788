/*
 * Turns the route's query into a catalog filter, runs it against the category of the current
 * region and lists the ids it finds. The region comes from the store, so choosing another one in
 * the header's selector changes the category and with it the search. A download gate for the same
 * category surrounds the result. Inside it there is either the list, with the rarity statistics as
 * its header, or the message that nothing was found.
 */
import { useLayoutEffect, useMemo, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { CardsFlatList } from '@app/components/cards/CardList';
import { StatsRarities } from '@app/components/cards';
import { filterOfRarity } from '@app/components/cards/StatsRarities/rarityFilter';
import { CategoryDownloadGate } from '@app/components/catalog/CategoryDownloadGate';
import { headerRight, HeaderScrollShadow, type HeaderOptions } from '@app/components/ui/Header';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import type { CardFilter } from '@app/lib/cardFilter';
import { buildAttributeFilter } from '@app/lib/catalog/attributeQuery';
import { useCatalogVersion } from '@app/lib/catalog/hooks';
import { aliasesOfBucket } from '@app/lib/catalog/rarity';
import { regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import { searchItemIds } from '@app/lib/catalog/search';
import { useTranslation } from '@app/lib/i18n';
import { useQuery } from '@app/lib/query';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';
import { NoResults } from './NoResults';
import { titleOf } from './title';

interface SearchAttributesParams {
  /** Such as "Artist: Mika Sorel". */
  searchQuery: string;
  /** The regional form, where the query names a species. */
  dexId?: string;
  /** The rarity bucket to begin with. */
  rarityFilter?: string;
}

type Params = { SearchAttributes: SearchAttributesParams };

/**
 * The category travels with the ids it was searched in. It is absent when no search was made.
 */
interface Found {
  ids: readonly string[];
  category?: CategoryId;
}

/**
 * One shared object, so the empty answer and its ids keep their identity between renders and the
 * memoized header props don't change with it.
 */
const NOTHING: Found = { ids: [] };

/** An address may name a rarity that there isn't. */
const filterOfBucket = (bucket = ''): CardFilter | undefined =>
  aliasesOfBucket(bucket).length > 0 ? filterOfRarity(bucket) : undefined;

/** Every item of the current region that shares an artist, a rarity, a type, a species … */
export default function SearchAttributes() {
  const { searchQuery, dexId, rarityFilter } = useRoute<RouteProp<Params>>().params;
  const { t } = useTranslation();
  const navigation =
    useNavigation<NavigationProp<Params, 'SearchAttributes', undefined, never, HeaderOptions>>();
  // A layout effect runs before the browser paints, so the screen doesn't first appear with an
  // older title. It runs again when the query, the form or the translation function changes.
  useLayoutEffect(() => {
    navigation.setOptions({
      title: titleOf(searchQuery, dexId, t),
      ...headerRight(() => <RegionSelector />),
    });
  }, [navigation, searchQuery, dexId, t]);

  const category = regionCategory(useAppState(({ listReducer }) => listReducer.region));
  const version = useCatalogVersion(category);
  // Can be empty for a query that yields no filter, which both the search and the empty state
  // below check. It is memoized because it is a dependency of the search.
  const filter = useMemo(() => buildAttributeFilter(searchQuery, dexId), [searchQuery, dexId]);
  // Ids and category come back as one answer, so the list's question names the category these ids
  // belong to, even when the region has been switched and the next answer is still on its way.
  const { data, loading } = useQuery<Found>(
    async () =>
      filter ? { ids: await searchItemIds('', { ...filter, categoryId: category }), category } : NOTHING,
    NOTHING,
    [filter],
    [filter, category, version],
  );
  const { ids } = data;

  // Made once by the lazy initializer and handed to both the list and the header's shadow, which
  // have to share the same instance.
  const [scrollY] = useState(() => liveValue(0));
  const initialFilter = useMemo(() => filterOfBucket(rarityFilter), [rarityFilter]);
  const headerProps = useMemo(() => ({ cardsArray: ids, leading: true }), [ids]);

  // An empty list has two meanings: while a search runs, nothing is drawn, so that the message
  // doesn't flash up before the answer. Without a filter there is nothing to wait for, and the
  // message shows at once.
  return (
    <CategoryDownloadGate categoryId={category}>
      {ids.length > 0 ? (
        <>
          <HeaderScrollShadow scrollY={scrollY} />
          <CardsFlatList
            cardsArray={ids}
            question={data.category}
            ListHeaderComponent={StatsRarities}
            headerProps={headerProps}
            initialFilter={initialFilter}
            scrollY={scrollY}
            showCount
            hideStuckEdge
          />
        </>
      ) : (
        (!filter || !loading) && <NoResults />
      )}
    </CategoryDownloadGate>
  );
}
