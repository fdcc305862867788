/*
 * Runs the search tab: the typed text goes to useSearch, and searchView picks what stands below
 * the bar from the text, the results and the state of the catalogue. The text lives in
 * SearchCards, which also tells the search record when a term is submitted or chosen or the
 * results are used. A separate typing flag controls the history panel, so the panel can close
 * while the text and its results remain. History, Browse and NoResults each hold only what their
 * own part needs.
 */
import { useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { keyboard } from '@platform/keyboard';
import { windowSize } from '@platform/windowSize';
import { clearRecentSearches, removeRecentSearch } from '@app/actions/collectionActions';
import { CardsFlatList } from '@app/components/cards/CardList';
import { StatsRarities } from '@app/components/cards';
import { CategoryDownloadGate } from '@app/components/catalog/CategoryDownloadGate';
import { SpokenTitle } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { useKeyboardHeight } from '@app/components/ui/layer';
import { OfflineBanner } from '@app/components/catalog/OfflineBanner';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { ScrollView, useHideComponent } from '@app/components/ui/scroll';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { useCategoryReady, useSearch } from '@app/lib/catalog/hooks';
import { regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { RecentCardsHorizontal } from './RecentCardsHorizontal';
import styles from './Search.module.css';
import { SearchChips } from './SearchChips';
import { SearchHistoryPanel } from './SearchHistoryPanel';
import { filterHistory, panelMaxHeight, searchView } from './terms';
import { useSearchRecord } from './useSearchRecord';
import { useTyping } from './useTyping';

/**
 * A fixed fallback keeps its identity, so the memoised filter in History doesn't run again in each
 * render.
 */
const NO_TERMS: readonly string[] = [];

/** Finds cards of the current region while the user types; with nothing typed, offers ways to browse. */
export default function SearchCards() {
  const { t } = useTranslation();
  const category = regionCategory(useAppState(({ listReducer }) => listReducer.region));
  const isReady = useCategoryReady(category);
  const [query, setQuery] = useState('');
  // The text in the field and committedQuery can differ. The list gets committedQuery as its
  // question, so that it goes with the ids shown, while the field keeps following the typing.
  const { ids, committedQuery } = useSearch(query, { categoryId: category });
  const record = useSearchRecord({ query, committedQuery, found: ids.length, category });
  const { field, isTyping, setTyping } = useTyping();

  // Drops spaces only at the start, so '  pika ' becomes 'pika ' and a second word can still be
  // typed. Text made of spaces alone counts as nothing typed.
  const type = (text: string) => setQuery(text.trimStart());
  // Searches for a term from the history as if it had been typed, and records it as chosen.
  function searchAgain(term: string) {
    type(term);
    record.choose(term);
    field.current?.blur();
    // Needed besides the blur: if the pressed history button has the focus, blurring the field
    // causes no event that would close the panel.
    setTyping(false);
  }

  // New results begin at their top, so the tab bar that scrolling has hidden comes back.
  const isBarHidden = useHideComponent();
  useWhenChanged(ids, () => isBarHidden.set(false));

  // Keeps the same object until the ids change, so typing alone doesn't hand the list header new
  // props.
  const headerProps = useMemo(() => ({ cardsArray: ids, leading: true }), [ids]);
  const view = searchView(query, committedQuery, ids.length, isReady);
  return (
    <>
      <SpokenTitle>{t('navigation.tabs.search')}</SpokenTitle>
      <div className={styles.bar}>
        <search
          className={styles.search}
          onInput={() => setTyping(true)}
          onBlur={({ currentTarget, relatedTarget }) => {
            // React's blur event bubbles, so this also hears the history buttons. Moving from the
            // field to one of them stays inside and keeps the panel open; if the focus goes
            // nowhere, relatedTarget is null and the panel closes.
            if (!currentTarget.contains(relatedTarget)) setTyping(false);
          }}
        >
          <SearchBar
            ref={field}
            value={query}
            onChangeText={type}
            onFocus={() => setTyping(true)}
            // The focus event isn't enough: the field may still have the focus after the search key was pressed.
            onClick={() => setTyping(true)}
            onSubmit={() => {
              // The panel is closed explicitly because submitting need not take the focus from the
              // field. Further input opens it again.
              record.submit();
              setTyping(false);
            }}
            placeholder={t('screens:search.placeholder')}
            className={styles.field}
            testID="search-field"
          />
          {isTyping && (
            <History query={query} onSelect={searchAgain} focusField={() => field.current?.focus()} />
          )}
        </search>
        <RegionSelector />
      </div>
      <OfflineBanner />
      {view === 'browse' && <Browse category={category} />}
      {view === 'downloading' && <CategoryDownloadGate categoryId={category}>{null}</CategoryDownloadGate>}
      {view === 'results' && (
        <CardsFlatList
          cardsArray={ids}
          question={committedQuery}
          showCount
          hideSearch
          ListHeaderComponent={StatsRarities}
          headerProps={headerProps}
          onResultsEngaged={record.engage}
        />
      )}
      {view === 'noResults' && <NoResults query={query} />}
    </>
  );
}

interface HistoryProps {
  query: string;
  onSelect: (term: string) => void;
  /**
   * A callback, since the field's ref belongs to the parent.
   */
  focusField: () => void;
}

/**
 * Mounted only while the user is typing, so its position is measured anew each time it opens.
 */
function History({ query, onSelect, focusField }: HistoryProps) {
  const dispatch = useAppDispatch();
  const terms = useAppState(({ listReducer }) => listReducer.recentSearches) ?? NO_TERMS;
  const offered = useMemo(() => filterHistory(terms, query), [terms, query]);
  // React compares snapshots by identity, so windowSize.current has to remain the same object
  // until the size changes.
  const { height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const keyboardHeight = useKeyboardHeight();
  const place = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(0);
  // A layout effect runs before the browser paints, so the panel is never seen with a height based
  // on the initial top of 0. The wrapper is rendered even when the panel has no terms, so the ref
  // is set by then.
  useLayoutEffect(() => setTop(place.current!.getBoundingClientRect().top), []);
  return (
    <div ref={place} className={styles.historyPlace}>
      <SearchHistoryPanel
        terms={offered}
        maxHeight={panelMaxHeight({ windowHeight: height, keyboardHeight, top })}
        onSelect={onSelect}
        onRemove={(term) => {
          // The focused term goes away, so keyboard users continue in the field.
          focusField();
          dispatch(removeRecentSearch(term));
        }}
        onClear={() => {
          // Comes before the dispatch because clearing removes the button that has the focus.
          focusField();
          dispatch(clearRecentSearches());
        }}
      />
    </div>
  );
}

function Browse({ category }: { category: CategoryId }) {
  const scroller = useRef<HTMLDivElement>(null);
  // This view stays mounted when the region changes, so the old scroll position would otherwise
  // carry over to the new category's chips. The void discards the value of the assignment.
  useWhenChanged(category, () => void (scroller.current!.scrollTop = 0));
  return (
    <ScrollView ref={scroller} onDragStart={keyboard.dismiss} contentClassName={styles.browse}>
      <RecentCardsHorizontal />
      <SearchChips category={category} />
    </ScrollView>
  );
}

/**
 * The whole area dismisses the keyboard when clicked, and the title repeats the text that found
 * nothing.
 */
function NoResults({ query }: { query: string }) {
  const { t } = useTranslation();
  const title = t('screens:search.noResultsTitle', { query });
  useHeard(title);
  return (
    <div className={styles.none} onClick={keyboard.dismiss}>
      <MaterialDesignIcons name="card-search-outline" size={56} color="var(--border)" />
      <CustomText as="p" variant="title" className={styles.noneTitle}>
        {title}
      </CustomText>
      <CustomText as="p" variant="bodyMedium" className={styles.hint}>
        {t('screens:search.noResultsHint')}
      </CustomText>
    </div>
  );
}
