/*
 * Turns an array of card ids into a searchable, filterable and sortable list, shown as a grid or
 * as lines. The ids pass through the filter, order and search to the displayed ids, are cut into
 * rows by the number of columns, and are drawn by a memoised row renderer. The outer component
 * supplies the selection and watchlist contexts, which have to stand above the content because its
 * hooks and cells read them. Scroll position, toolbar and header share refs that are created here.
 * Taps either open a card or change the selection, depending on the select mode.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { playHaptic } from '@platform/haptics';
import { BulkEdit } from '@app/components/cards/BulkEdit';
import { BulkSelectToolbar } from '@app/components/cards/BulkSelectToolbar';
import { useIsLoggedIn, WatchlistScopeProvider } from '@app/components/cards';
import { useBack } from '@app/components/ui/layer';
import { FlatList, useScrollToTop } from '@app/components/ui/scroll';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import {
  BulkRowsProvider,
  BulkSelectProvider,
  useBulkSelectActions,
  useBulkSelectMode,
} from '@app/lib/bulkSelect';
import { useListRows, type ListRows } from '@app/lib/catalog/hooks';
import { toChangeWindow } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';
import { classNames } from '@app/utils/classNames';
import { computeLayout, toViewMode } from './cardGridLayout';
import styles from './CardsFlatList.module.css';
import { CardRow, cutRows, usualRowHeight, type Cells, type Row } from './cells';
import { Controls, countText } from './Controls';
import { needsPrices, useDisplayIds } from './displayIds';
import { EmptyState } from './EmptyState';
import { Records } from './Records';
import { ResultsEngagedContext } from './ResultsEngagedContext';
import type { CardsFlatListProps } from './types';
import { useListFilter } from './useListFilter';
import { useListOrder } from './useListOrder';
import { usePriceOverride } from './usePriceOverride';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { useStable } from '@app/utils/useStable';
import { useToolbarPlace } from './useToolbarPlace';
import { useVisibleRows } from './useVisibleRows';
import { useWidth } from '@app/components/ui/scroll/useWidth';

/** The one list of cards that all screens show, in three ways: with its toolbar, filter, order and search. */
export function CardsFlatList(props: CardsFlatListProps) {
  const { watchlistId, foreignHoldings, hideCollectionButton, hideWatchlistButton } = props;
  const isLoggedIn = useIsLoggedIn();
  // Selecting needs a logged-in user, cards that aren't shown with someone else's holdings, and at
  // least one of the two buttons. Hiding only the collection button, for example, still allows it;
  // hiding both doesn't.
  const canSelect = isLoggedIn && !foreignHoldings && !(hideCollectionButton && hideWatchlistButton);
  const list = (
    <BulkSelectProvider>
      <Content {...props} canSelect={canSelect} />
    </BulkSelectProvider>
  );
  if (watchlistId === undefined) return list;
  return <WatchlistScopeProvider watchlistId={watchlistId}>{list}</WatchlistScopeProvider>;
}

/**
 * One shared object, so the default keeps its identity between renders. It can't be undefined,
 * because the "in" checks on headerProps would throw.
 */
const NO_PROPS = {};
const LOCAL_FIRST = new Set(['zh', 'zh-TW']);

function Content(props: CardsFlatListProps & { canSelect: boolean }) {
  const { cardsArray, loading = false, listId, watchlistId, foreignHoldings, canSelect } = props;
  const { ListHeaderComponent: Header, headerProps = NO_PROPS } = props;
  const { t, currentLanguage } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLDivElement>(null);

  // The shown cards and their order.
  const pricesHidden = foreignHoldings !== undefined && props.hideValues === true;
  // Arrives trimmed and in lower case, so typing a space after a word changes nothing and doesn't
  // send the list back to its start.
  const [searchQuery, setSearchQuery] = useState('');
  const [sheetOpen, setSheetOpen] = useState(false);
  const { filter, applyFilter } = useListFilter({ ...props, resetKey: props.resetKey, pricesHidden });
  const order = useListOrder({ ...props, pricesHidden });
  const { keys, keysReady } = useListRows(cardsArray);
  // Prices are wanted only while the filter sheet is open or when the order or filter depends on
  // them.
  const priceOverride = usePriceOverride({
    foreignHoldings,
    watchlistId,
    isWanted: sheetOpen || needsPrices(order.sortOrder, filter),
  });
  const displayed = useDisplayIds({
    sourceIds: cardsArray,
    keys,
    keysReady,
    filter,
    sortOrder: order.sortOrder,
    question: props.question,
    gradeListId: listId,
    searchQuery,
    sourceLoading: loading,
    priceOverride,
  });
  const { visibleCardIds: ids } = displayed;

  // How it is laid out.
  const [viewMode, setViewMode] = useState(() => toViewMode(store.getState().listReducer.viewMode));
  const width = useWidth(root);
  // Undefined stands for the list view, which then counts as one column and gets its usual row
  // height from the same undefined.
  const layout = useMemo(
    () => (viewMode === 'list' ? undefined : computeLayout(viewMode, width)),
    [viewMode, width],
  );
  const columns = layout?.columns ?? 1;
  // Depends on the columns, so a change of width may cut the same ids into other rows. A grid row
  // is keyed by its start index and a list row by its card's id, so in the list view a key follows
  // its card when the order changes.
  const cardRows = useMemo(() => cutRows(ids, columns), [ids, columns]);
  // Filled by Records further down and used by the hook on the next line to ask for the data of
  // visible rows. It is created here because that hook runs before Records is mounted.
  const requestRows = useRef<ListRows['requestRows']>(null);
  const { seen, onRowsSeen } = useVisibleRows(ids, columns, requestRows);

  const place = useToolbarPlace({ root, scroller, header });
  // A phone that is turned has other rows, and goes on showing the same cards.
  const keepPlace = useStable(() => {
    // Converts the first seen card into its row under the new columns. If card 12 was first, it
    // stood in row 4 with 3 columns and stands in row 2 with 5, since 12 / 5 is rounded down. Row
    // 0 is left alone, so a list near its top isn't scrolled past its header.
    const row = Math.floor(seen.current.first / columns);
    if (row > 0) place.showRowsFrom(row * usualRowHeight(layout));
  });
  // Remembers the width of the last layout, so the effect does nothing on mount and acts only on a
  // real change.
  const laidOutAt = useRef(width);
  // A layout effect runs before the browser paints, so the new rows aren't seen at the old scroll
  // position first.
  useLayoutEffect(() => {
    if (laidOutAt.current !== width) keepPlace();
    laidOutAt.current = width;
  }, [width, keepPlace]);
  // After another search, filter or order the list starts again at its first row.
  useWhenChanged(displayed.shownQuestion, place.showFirstRows);
  // Filter and order are watched as useDisplayIds returns them, not as they were requested, so the
  // jump belongs to the result on screen. The search text is watched directly.
  useWhenChanged(displayed.shownFilter, place.showFirstRows);
  useWhenChanged(displayed.shownOrder, place.showFirstRows);
  useWhenChanged(searchQuery, place.showFirstRows);
  const setFilter = useStable(applyFilter);
  useScrollToTop(scroller);

  // Selection and taps.
  const isSelectMode = useBulkSelectMode();
  const selection = useBulkSelectActions();
  const { navigate } = useNavigation();
  const engage = useStable(() => props.onResultsEngaged?.());
  // In select mode a tap toggles the card and doesn't navigate. Otherwise the card screen gets the
  // index together with the displayed ids, which have to belong together. A stable function keeps
  // the memoised cells from being rebuilt when the ids change.
  const pressCard = useStable((itemId: string, index: number) => {
    engage();
    if (isSelectMode) selection.toggleCard(itemId);
    else navigate('Card', { itemId, index, ids });
  });
  // The first long press enters select mode with this card already selected, and confirms it with
  // a vibration and a notice. Once the mode is on, a long press toggles just as a tap does.
  const longPressCard = useStable((itemId: string) => {
    engage();
    if (isSelectMode) return selection.toggleCard(itemId);
    selection.enterSelectModeWithCard(itemId);
    playHaptic('Flick');
    notify(t('components.cardsFlatlist.bulkEditModeEnabled'));
  });
  // Going back in select mode clears the selection first instead of leaving the screen.
  useBack(isSelectMode, selection.clearSelection);
  // Another resetKey means another set of cards, so the old selection must not carry over to it.
  useWhenChanged(props.resetKey, selection.clearSelection);

  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const changeWindow = toChangeWindow(useAppState(({ listReducer }) => listReducer.changeWindow));
  const { showRank, ranks, hideDescription, hideWatchlistButton } = props;
  // With foreign holdings the collection button is hidden whatever the prop says.
  const hideCollectionButton = props.hideCollectionButton || foreignHoldings !== undefined;
  // What all cells have in common, in one memoised object: a new object gives a new row renderer,
  // so a value added here needs its dependency too. Without canSelect the long press is undefined,
  // and so select mode can't be entered from a card.
  const shared = useMemo(
    () => ({
      pressCard,
      longPressCard: canSelect ? longPressCard : undefined,
      isSelectMode,
      preferLocal: LOCAL_FIRST.has(currentLanguage),
      sealedLabel: t('components.cardsFlatlist.sealed'),
      currency,
      changeWindow,
      copiesScope: listId ?? null,
      listId,
      hideDescription,
      hideCollectionButton,
      hideWatchlistButton,
    }),
    [
      pressCard,
      longPressCard,
      canSelect,
      isSelectMode,
      currentLanguage,
      t,
      currency,
      changeWindow,
      listId,
      hideDescription,
      hideCollectionButton,
      hideWatchlistButton,
    ],
  );
  // The renderer keeps its identity until one of these inputs changes. The ids aren't among them,
  // because each row brings its own.
  const render = useMemo(() => {
    const cells: Cells = { layout, keys, keysReady, shared, foreignHoldings, showRank, ranks };
    return (row: Row) => <CardRow row={row} cells={cells} />;
  }, [layout, keys, keysReady, shared, foreignHoldings, showRank, ranks]);

  const isNarrowed = displayed.filterActive || displayed.searchActive;
  // While loading, the list never counts as empty. With a filter or search this says only that a
  // result has been computed, not that it has no cards, which is why the text below looks at
  // shownCount first. If the count is 0 and nothing has been computed yet, that text is false and
  // no "nothing found" is told too early.
  const isEmpty = !loading && (isNarrowed ? displayed.hasComputed : cardsArray.length === 0);
  const { shownCount, shownQuestion } = displayed;
  const found = shownCount
    ? countText(t, shownCount, props.countLabel)
    : isEmpty && t('components.cardsFlatlist.emptyFiltered');
  useHeard((isNarrowed || shownQuestion !== undefined) && found, shownQuestion);
  // Only a header whose props have one of these keys gets the filter and its setter. The check is
  // for the key, so it holds even where the value is undefined.
  const filters = 'setId' in headerProps || 'cardsArray' in headerProps;

  return (
    <BulkRowsProvider value={useMemo(() => ({ keys }), [keys])}>
      <ResultsEngagedContext value={engage}>
        <div ref={root} className={styles.list} data-testid="cards-flat-list">
          <Records ref={requestRows} ids={displayed.cardsArray}>
            <FlatList
              ref={scroller}
              data={cardRows}
              keyExtractor={({ ids: [first], start }) => (layout ? `row:${start}` : first!)}
              renderItem={render}
              rowsKey={`${viewMode} ${width}`}
              rowHeight={usualRowHeight(layout)}
              onRowsSeen={onRowsSeen}
              onDragStart={engage}
              scrollY={props.scrollY}
              onRefresh={props.onRefresh}
              refreshing={props.refreshing}
              contentClassName={classNames(styles.content, isSelectMode && styles.selecting)}
              header={
                Header && (
                  <div ref={header} className={styles.header}>
                    <Header
                      {...headerProps}
                      listKeys={keys}
                      keysReady={keysReady}
                      {...(filters && { filter, setFilter })}
                    />
                  </div>
                )
              }
              toolbar={
                <Controls
                  list={props}
                  scroller={scroller}
                  displayed={displayed}
                  viewMode={viewMode}
                  onViewMode={(mode) => {
                    // The other view has other row heights, so an old offset would show unrelated
                    // cards. The list goes to its top instead; the width effect doesn't step in,
                    // because the width stays the same.
                    setViewMode(mode);
                    scroller.current!.scrollTop = 0;
                  }}
                  onSearch={(text) => setSearchQuery(text.trim().toLowerCase())}
                  onSearchOpen={place.holdAtTop}
                  filterButton={{
                    sourceIds: cardsArray,
                    keys,
                    keysReady,
                    searchQuery,
                    filter,
                    setFilter,
                    listId,
                    currency,
                    priceOverride,
                    onOpenChange: setSheetOpen,
                  }}
                  sortButton={{
                    sortFilterCards: order.options,
                    sendOptions: order.choose,
                    hidePrice: pricesHidden,
                  }}
                  below={isSelectMode && <BulkSelectToolbar visibleCardIds={ids} />}
                />
              }
              empty={
                isEmpty && (
                  <EmptyState
                    text={props.emptyText}
                    narrowed={isNarrowed}
                    onClearFilters={displayed.filterActive ? () => setFilter({}) : undefined}
                  />
                )
              }
            />
          </Records>
          {canSelect && (
            <BulkEdit
              sourceListId={listId}
              sourceWatchlistId={watchlistId}
              isCollection={props.isCollection}
            />
          )}
        </div>
      </ResultsEngagedContext>
    </BulkRowsProvider>
  );
}
