/*
 * Shows a region's sets in a single scrolling list with the market teaser and the search field on
 * top. The sort order and the query decide between two forms: series in the list's footer, or flat
 * rows as its data; the other form is then empty. A change of region, order or query closes the
 * open series and scrolls back to the top. The list and search row refs are shared with
 * `useSearchMode`, whose state hides the teaser.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { FlatList, useScrollToTop } from '@app/components/ui/scroll';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { groupSets, searchSets, sortSetsFlat } from '@app/lib/catalog/browsing/setBrowsing';
import { useTranslation } from '@app/lib/i18n';
import type { SetSortOrder } from '@app/store/slices/list';
import { useAppState } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import type { LiveValue } from '@app/utils/liveValue';
import { MarketTeaser } from './MarketTeaser';
import { SeriesAccordion } from './SeriesAccordion';
import { SetRow } from './SetRow';
import styles from './Sets.module.css';
import { SortSetsModal } from './SortSetsModal';
import { useKnownSets } from './useKnownSets';
import { useSearchMode } from './useSearchMode';

const ROW_HEIGHT = 78;
/**
 * One constant array, so the list's data keeps its identity while the series are shown.
 */
const NO_SETS: readonly CatalogSet[] = [];

interface Props {
  categoryId: CategoryId;
  scrollY: LiveValue<number>;
}

/** The region's sets, grouped by series, or as one list that is sorted or searched. */
export function SetsPane({ categoryId, scrollY }: Props) {
  const { t } = useTranslation();
  const order = useAppState(({ listReducer }) => listReducer.sortOrderSets);
  const { sets, collected, loading } = useKnownSets(categoryId);
  const [query, setQuery] = useState('');
  const [openSeries, setOpenSeries] = useState<number | null>(null);
  const list = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement>(null);
  const searchRow = useRef<HTMLDivElement>(null);
  const search = useSearchMode(list, searchRow, scrollY);

  // Any text in the field ends the grouping, even if the chosen order is 'grouped', so results
  // appear as plain rows.
  const isGrouped = order === 'grouped' && query === '';
  const series = useMemo(() => (isGrouped ? groupSets(sets, categoryId) : []), [isGrouped, sets, categoryId]);
  const rows = useMemo(
    () => (isGrouped ? NO_SETS : flatSets(sets, order, query)),
    [isGrouped, sets, order, query],
  );

  useHeardCount({
    query,
    count: loading ? undefined : rows.length,
    label: t('navigation.tabs.sets'),
    none: t('screens:setsList.noResultsFound'),
  });

  const view = `${categoryId}/${order}/${query}`;
  const [shownView, setShownView] = useState(view);
  // Compared during render, so the old series is never painted open in the new view. Going from
  // "3/grouped/" to "3/grouped/a" is enough to close it.
  if (view !== shownView) {
    setShownView(view);
    setOpenSeries(null);
  }
  // Scrolling touches the page, so unlike the state above it can't be done while rendering.
  useWhenChanged(view, () => list.current!.scrollTo({ top: 0 }));
  useScrollToTop(list);

  useEffect(
    () =>
      keyboard.watch(() => {
        // Once the keyboard is gone, an empty field gives up the focus, which leads to `onBlur`
        // below. The value is read from the element because this callback is set up only once and
        // would see the first `query` forever.
        if (keyboard.height === 0 && field.current?.value === '') field.current.blur();
      }),
    [],
  );

  // Changes only when the counts do, so typing alone doesn't hand the list a new render function.
  const renderSet = useCallback(
    (set: CatalogSet) => <SetRow set={set} collected={collected.get(set.id) ?? 0} showReleaseDate />,
    [collected],
  );

  return (
    <FlatList
      ref={list}
      scrollY={scrollY}
      contentClassName={styles.content}
      rowHeight={ROW_HEIGHT}
      header={
        <>
          {!search.isOn && (
            <MarketTeaser
              key={categoryId}
              categoryId={categoryId}
              region={CATEGORY_REGION[categoryId]}
              live={!loading}
            />
          )}
          <div ref={searchRow} className={styles.search}>
            <SearchBar
              ref={field}
              value={query}
              onChangeText={(text) => {
                // Emptying the field puts the focus back into it, so the user can type on at once;
                // other text is reported to the search mode instead.
                setQuery(text);
                if (text === '') field.current!.focus();
                else search.type();
              }}
              onFocus={search.focus}
              onBlur={() => search.blur(query === '')}
              placeholder={t('screens:setsList.searchPlaceholder')}
            />
            <SortSetsModal />
          </div>
        </>
      }
      data={rows}
      keyExtractor={({ id }) => `set-${id}`}
      renderItem={renderSet}
      empty={
        series.length === 0 &&
        !loading && (
          <CustomText as="p" variant="section" className={styles.none}>
            {t('screens:setsList.noResultsFound')}
          </CustomText>
        )
      }
      // Not virtualised: there are only some twenty series, and measuring rows would slow down their unfolding.
      footer={series.map((group) => (
        <SeriesAccordion
          key={`series-${group.id}`}
          series={group}
          expanded={group.id === openSeries}
          setExpandedAccordion={setOpenSeries}
          collectedBySet={collected}
        />
      ))}
    />
  );
}

/**
 * Called only when the series aren't shown, so 'grouped' arrives here only together with a query.
 * The matches then keep the order in which `searchSets` returns them, and with any other order
 * they are sorted after filtering.
 */
function flatSets(sets: readonly CatalogSet[], order: SetSortOrder, query: string): readonly CatalogSet[] {
  const found = query === '' ? sets : searchSets(sets, query);
  return order === 'grouped' ? found : sortSetsFlat(found, order);
}
