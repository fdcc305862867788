/** Every species: by generation with what the user has collected of each, or as a grid of what was searched for. */
import {
  useCallback,
  useDeferredValue,
  useEffect,
  useMemo,
  useRef,
  useState,
  type CSSProperties,
} from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { keyboard } from '@platform/keyboard';
import { useIsLoggedIn } from '@app/components/cards';
import { FilterIconButton } from '@app/components/cards/CardList/FilterIconButton';
import { PokemonCell } from '@app/components/pokedex/PokemonCell';
import { HeaderScrollShadow, SpokenTitle } from '@app/components/ui/Header';
import { FlatList, ScrollView } from '@app/components/ui/scroll';
import { useWidth } from '@app/components/ui/scroll/useWidth';
import { BackSearchHeader } from '@app/components/ui/SearchBar';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import { useTranslation } from '@app/lib/i18n';
import {
  countActiveFilters,
  DEFAULT_FILTERS,
  filterPokedexEntries,
  hasActiveFilters,
  type PokedexFilters,
} from '@app/lib/pokedex/filter';
import { getAllPokedex, getPokedexByGeneration, type PokedexEntry } from '@app/lib/pokedex/species';
import {
  closePokedexFilterSheet,
  openPokedexFilterSheet,
  updatePokedexFilterSheet,
} from '@app/lib/sheets/pokedexFilter';
import { useDexCollected } from '@app/lib/userData/joinHooks';
import type { RouteParams } from '@app/navigation/routes';
import { useWhenChanged, useWhenLeft } from '@app/utils/hiddenScreens';
import { liveValue } from '@app/utils/liveValue';
import { ActiveFilters } from './ActiveFilters';
import { GenerationAccordion } from './GenerationAccordion';
import { NoResults } from './NoResults';
import { filtersOfRoute } from './route';
import styles from './Pokedex.module.css';

/**
 * Taken off the page's width before it is divided into columns.
 */
const GUTTERS = 12;
const COLUMN_WIDTH = 120;
/**
 * Applies on narrow pages, where the cells become narrower than COLUMN_WIDTH.
 */
const LEAST_COLUMNS = 3;
/**
 * The list is told this height for each row of the grid, so it has to agree with what a row of
 * cells takes up.
 */
const ROW_HEIGHT = 76;

/**
 * Holds the search, the filters and the open generation, and derives the results and the layout
 * from them. Search text or an active filter switches from the accordions to the grid. The filter
 * sheet lives outside this component and works with its state through `owner`, a count function
 * and `onApply`.
 */
export default function PokedexScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams, 'Pokedex'>>();
  const { params } = useRoute<RouteProp<RouteParams, 'Pokedex'>>();
  const isLoggedIn = useIsLoggedIn();
  const collected = useDexCollected();

  const [search, setSearch] = useState('');
  // The results follow the deferred text, so that typing stays fluent while a long list is
  // filtered. The search field itself shows `search`.
  const typed = useDeferredValue(search);
  // Reads the route for the first render already, so that the screen doesn't start unfiltered and
  // change right after.
  const [filters, setFilters] = useState(() => filtersOfRoute(params) ?? DEFAULT_FILTERS);
  // At most one generation is open at a time; null means none.
  const [expanded, setExpanded] = useState<number | null>(null);
  // An object that stays the same for the life of the screen. The sheet is opened, updated and
  // closed with it, which tells this screen apart from another instance of it.
  const [owner] = useState(() => ({}));

  // A chip of a species leads back here with its one filter. It is taken over once, so that it can be removed again.
  useWhenChanged(
    params,
    () => {
      const asked = filtersOfRoute(params);
      // Clearing the params below changes them once more. That change ends here and leaves the
      // filters just taken over alone.
      if (!asked) return;
      setFilters(asked);
      navigation.setParams({ typeFilter: undefined, specialFilter: undefined, generationFilter: undefined });
    },
    null,
  );

  // Takes the filters as an argument, so that the sheet can also ask about a choice that isn't
  // applied yet. It is a new function whenever the text, the collection or the login changes,
  // which is what makes the results and the effect below run again.
  const countFor = useCallback(
    (wanted: PokedexFilters) => filterPokedexEntries(getAllPokedex(), wanted, typed, collected, isLoggedIn),
    [typed, collected, isLoggedIn],
  );
  const results = useMemo(() => countFor(filters), [countFor, filters]);
  // An open sheet would otherwise go on counting with the search, collection and login from when
  // it was opened.
  useEffect(
    () => updatePokedexFilterSheet(owner, { countFor: (wanted) => countFor(wanted).length }),
    [owner, countFor],
  );
  // The sheet changes the filters of this screen, so it doesn't outlast a visit to it.
  useWhenLeft(() => closePokedexFilterSheet(owner));

  // Memoized, like `toggle` below, so that the accordions aren't all rendered again with each key
  // typed.
  const open = useCallback(
    ({ id }: PokedexEntry) => {
      keyboard.dismiss();
      navigation.navigate('PokemonDetail', { pokemonId: id });
    },
    [navigation],
  );
  const toggle = useCallback((generation: number) => {
    keyboard.dismiss();
    // Pressing the open generation closes it, and pressing another closes the first. The updater
    // receives the current value, so the callback needs no dependencies.
    setExpanded((open) => (open === generation ? null : generation));
  }, []);

  const page = useRef<HTMLDivElement>(null);
  const width = useWidth(page);
  // A width of 800 gives floor(788 / 120) = 6 columns. A width of 300 would give 2 and is raised
  // to 3, as is a width of 0.
  const columns = Math.max(LEAST_COLUMNS, Math.floor((width - GUTTERS) / COLUMN_WIDTH));
  // The list draws whole rows, so the results are cut into groups: 10 results in 3 columns make 4
  // rows, the last with one entry. No row is ever empty, which the list's key relies on when it
  // reads the first entry.
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(results.length / columns) }, (_, row) =>
        results.slice(row * columns, (row + 1) * columns),
      ),
    [results, columns],
  );

  // Created once and shared, so that the header's shadow follows whichever of the two layouts is
  // scrolled.
  const [scrollY] = useState(() => liveValue(0));
  const isFiltered = hasActiveFilters(filters, isLoggedIn);
  // Goes by the deferred text, as the results do, so that the layout and its content change
  // together.
  const isGrid = typed !== '' || isFiltered;
  const count = results.length;
  const found = count > 0 ? t('screens:pokedex.pokemonCount', { count }) : t('screens:pokedex.noResults');
  // Passes false while the accordions show, since there are no search results to tell of then.
  useHeard(isGrid && found, typed);
  return (
    <div ref={page} className={styles.page} style={{ '--columns': columns } as CSSProperties}>
      <SpokenTitle>{t('navigation.headers.pokedex')}</SpokenTitle>
      <BackSearchHeader
        value={search}
        onChangeText={setSearch}
        placeholder={t('screens:pokedex.searchPlaceholder')}
        onBack={navigation.goBack}
        end={
          <FilterIconButton
            active={isFiltered}
            count={countActiveFilters(filters, isLoggedIn)}
            title={t('screens:pokedex.filterTitle')}
            onPress={() => {
              keyboard.dismiss();
              // The sheet starts from the filters as they are now and hands its choice back
              // through `setFilters`, which replaces them as a whole.
              openPokedexFilterSheet({
                owner,
                filters,
                countFor: (wanted) => countFor(wanted).length,
                onApply: setFilters,
              });
            }}
            onClear={() => setFilters(DEFAULT_FILTERS)}
          />
        }
      />
      <ActiveFilters filters={filters} isLoggedIn={isLoggedIn} onChange={setFilters} />
      <HeaderScrollShadow scrollY={scrollY} />
      {isGrid ? (
        <FlatList
          key="grid"
          scrollY={scrollY}
          data={rows}
          rowsKey={String(columns)}
          keyExtractor={([first]) => first!.id}
          rowHeight={ROW_HEIGHT}
          renderItem={(row) => (
            <div className={styles.row}>
              {row.map((entry) => (
                <PokemonCell key={entry.id} pokemon={entry} onPress={open} numberOfLines={1} />
              ))}
            </div>
          )}
          empty={
            <NoResults
              query={typed.trim()}
              isFiltered={isFiltered}
              onClear={() => setFilters(DEFAULT_FILTERS)}
            />
          }
        />
      ) : (
        <ScrollView key="generations" scrollY={scrollY} onDragStart={keyboard.dismiss}>
          {getPokedexByGeneration().map(({ generationId, pokemon }) => (
            <GenerationAccordion
              key={generationId}
              generationId={generationId}
              pokemon={pokemon}
              isExpanded={expanded === generationId}
              onToggle={toggle}
              onPressPokemon={open}
              collectedDexNumbers={collected}
            />
          ))}
        </ScrollView>
      )}
    </div>
  );
}
