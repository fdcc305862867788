/** Everybody who has illustrated a card, and how many there are of theirs in each region. */
import { useCallback, useMemo, useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { setRegion } from '@app/actions/collectionActions';
import { SpokenTitle } from '@app/components/ui/Header';
import { FlatList } from '@app/components/ui/scroll';
import { BackSearchHeader } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { buildArtistIndex, filterArtists, type ArtistEntry } from '@app/lib/catalog/browsing/artistIndex';
import { useArtistCounts, useReadyRegions } from '@app/lib/catalog/hooks';
import { isRegion, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { store } from '@app/store/handle';
import { ArtistRow } from './ArtistRow';
import { ArtistsSkeleton } from './ArtistsSkeleton';
import { Message } from './Message';

/**
 * The list gets this one height for all rows, so it has to fit what a row takes up. Names are held
 * to one line for that reason too.
 */
const ROW_HEIGHT = 57;

export default function Artists() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { rows, loading } = useArtistCounts();
  const [query, setQuery] = useState('');
  // Built from the counts alone, so typing filters the finished index and doesn't build it again.
  const index = useMemo(() => buildArtistIndex(rows), [rows]);
  const found = useMemo(() => filterArtists(index, query), [index, query]);
  const ready = useReadyRegions();
  const noResults = t('screens:artists.noResultsTitle', { query: query.trim() });
  // The count is undefined while loading, so that an early 0 isn't taken for a search without
  // results.
  useHeardCount({
    query,
    count: loading ? undefined : found.length,
    label: t('screens:artists.title'),
    none: noResults,
  });
  const list = useRef<HTMLDivElement>(null);

  // The region has to be set before navigating, because the opened screen reads it from the store
  // to choose its category.
  const openArtist = useCallback(
    (artist: string, region: Region) => {
      // Read at the moment of the press and not through a hook. The callback therefore doesn't
      // change with the region, and the memoized rows don't render again for it.
      const { region: stored } = store.getState().listReducer;
      // The search looks at the cards of the current region.
      if (region !== (isRegion(stored) ? stored : 'en')) store.dispatch(setRegion(region));
      // The text before the colon tells the attribute search what to look for, as in "Artist: Mika
      // Sorel".
      navigation.navigate('SearchAttributes', { searchQuery: `Artist: ${artist}` });
    },
    [navigation],
  );
  // Gets a new identity when the ready regions change, as the rows need the new array.
  const renderArtist = useCallback(
    (entry: ArtistEntry) => <ArtistRow entry={entry} ready={ready} onPressRegion={openArtist} />,
    [ready, openArtist],
  );

  // The order of the cases matters. The skeleton appears only while there is nothing to show yet,
  // so a reload with rows at hand keeps the list. An empty index means no artists at all, and only
  // after that does an empty result blame the query.
  return (
    <>
      <SpokenTitle>{t('screens:artists.title')}</SpokenTitle>
      <BackSearchHeader
        value={query}
        onChangeText={(text) => {
          setQuery(text);
          // The new matches are read from the top, not from where the old list was scrolled to.
          // There is no list to scroll while the skeleton or a message is in its place.
          list.current?.scrollTo({ top: 0 });
        }}
        placeholder={t('screens:artists.searchPlaceholder')}
        onBack={navigation.goBack}
      />
      {loading && index.length === 0 ? (
        <ArtistsSkeleton />
      ) : index.length === 0 ? (
        <Message
          icon="palette-outline"
          title={t('screens:artists.emptyTitle')}
          hint={t('screens:artists.emptyHint')}
        />
      ) : found.length === 0 ? (
        <Message icon="account-search-outline" title={noResults} hint={t('screens:artists.noResultsHint')} />
      ) : (
        <FlatList
          ref={list}
          data={found}
          keyExtractor={({ name }) => name}
          renderItem={renderArtist}
          rowHeight={ROW_HEIGHT}
        />
      )}
    </>
  );
}
