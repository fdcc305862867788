/*
 * Shows the user's lists beneath the collection header, with a toolbar for searching, exporting,
 * adding and sorting. The lists arrive sorted from the store's order, the query narrows them down,
 * and each row gets its values by list id. Search text, the open search bar and the toolbar's
 * place are tied together here, while the footer fills in when there is little or nothing to show.
 */
import { useCallback, useMemo, useRef, useState } from 'react';
import { FlatListSearchBar, Toolbar, useToolbarPlace } from '@app/components/cards/CardList';
import { ListAddModal } from '@app/components/lists/ListAdd';
import { SortListsModal } from '@app/components/lists/ListSort';
import { usePullToSync } from '@app/components/lists/usePullToSync';
import { useSortedLists } from '@app/components/lists/useSortedLists';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { FlatList, useScrollToTop } from '@app/components/ui/scroll';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useListIndex, useSyncState, type IndexedList } from '@app/lib/userData/hooks';
import { useListValues } from '@app/lib/userData/joinHooks';
import { useAppState } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { CollectionHeader } from './CollectionHeader';
import { ExportListModal } from './Export';
import { ListsListRow } from './ListsListRow';
import { useOwnTextHiddenLists } from './useOwnTextHiddenLists';
import styles from './User.module.css';

/** With fewer lists than this nobody needs to search them. */
const SEARCHED_FROM = 5;
const ROW_HEIGHT = 92;

export function ListsList() {
  const { t } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLDivElement>(null);
  // The three refs belong to the elements rendered below, and the place is worked out from them,
  // so each has to stay attached.
  const place = useToolbarPlace({ root, scroller, header });
  useScrollToTop(scroller);

  const sortOrder = useAppState(({ listReducer }) => listReducer.sortOrderLists);
  const lists = useSortedLists(sortOrder);
  const { ids, byId } = useListIndex();
  // Values are asked for by all ids, not by those found, so typing in the search doesn't change
  // the request.
  const { values, loading } = useListValues(ids);
  const textHidden = useOwnTextHiddenLists(byId);
  const [query, setQuery] = useState('');
  // Keeps the search bar in place when deletions take the lists below SEARCHED_FROM. Otherwise the
  // field would vanish while its query still filtered the rows.
  const [isSearching, setSearching] = useState(false);
  // The query comes trimmed and in lower case from the search bar, so " Red " finds "My Red List".
  // An empty query hands back the same array.
  const found = useMemo(
    () => (query ? lists.filter(({ name }) => name.toLowerCase().includes(query)) : lists),
    [lists, query],
  );
  useHeardCount({
    query,
    count: found.length,
    label: t('common.lists'),
    none: t('components.listsList.noSearchResults'),
  });
  // A position scrolled to in the old results means nothing in the new ones.
  useWhenChanged(query, place.showFirstRows);
  // The function changes with the values, the loading state and the hidden texts, because rows
  // read these from here and not from their list.
  const renderList = useCallback(
    (list: IndexedList) => (
      <ListsListRow
        list={list}
        values={values.get(list.id)}
        valuesLoading={loading}
        textHidden={textHidden.has(list.id)}
      />
    ),
    [values, loading, textHidden],
  );

  return (
    <div ref={root} className={styles.lists}>
      <FlatList
        {...usePullToSync()}
        ref={scroller}
        contentClassName={styles.content}
        rowHeight={ROW_HEIGHT}
        data={found}
        keyExtractor={({ id }) => id}
        renderItem={renderList}
        header={
          <div ref={header} className={styles.header}>
            <CollectionHeader />
          </div>
        }
        toolbar={
          <Toolbar
            scroller={scroller}
            inert={false}
            count={
              !isSearching && (
                <CustomText as="h2" variant="title">
                  {t('components.collectionHeader.lists')}
                </CustomText>
              )
            }
          >
            {(lists.length >= SEARCHED_FROM || isSearching) && (
              <FlatListSearchBar
                placeholder={t('components.listsList.searchPlaceholder')}
                setSearchQuery={(text) => setQuery(text.trim().toLowerCase())}
                onOpenChange={(open) => {
                  // An open search takes the heading out of the toolbar as well.
                  setSearching(open);
                  place.holdAtTop(open);
                }}
              />
            )}
            <ExportListModal />
            <ListAddModal iconSize={24} />
            {lists.length > 1 && <SortListsModal sortOrder={sortOrder} iconSize={24} />}
          </Toolbar>
        }
        footer={<Footer lists={lists.length} found={query ? found.length : undefined} />}
      />
    </div>
  );
}

/** Hints beneath the lists. */
function Footer({ lists, found }: { lists: number; found: number | undefined }) {
  const { t } = useTranslation();
  const isSyncing = useAppState(({ tempReducer }) => tempReducer.syncing);
  const { lastSyncedAt } = useSyncState();
  // Placeholders are for the very first sync. Once lastSyncedAt is set, an account without lists
  // gets the hint, even during a later sync.
  if (lists === 0 && isSyncing && lastSyncedAt === null) return <Placeholders />;
  // Found is undefined without a query, which differs from zero. With zero the user is told so,
  // and with 3 results the footer stays empty.
  if (found !== undefined)
    return (
      found === 0 && (
        <CustomText as="p" className={styles.hint}>
          {t('components.listsList.noSearchResults')}
        </CustomText>
      )
    );
  if (lists > 1) return null;
  return (
    <CustomText as="p" variant="bodySmall" className={styles.hint}>
      {t('components.listsList.footerTapPlus')}
      <br />
      {t('components.listsList.footerMakeList')}
    </CustomText>
  );
}

/**
 * Each placeholder copies the shape of a list row, with a picture, two lines of text and a figure
 * at the end.
 */
const Placeholders = () => (
  <SkeletonGroup>
    {Array.from({ length: 5 }, (_, row) => (
      <div key={row} className={styles.list}>
        <SkeletonBar width={90} height={60} radius={SKELETON_RADIUS.media} />
        <div className={styles.listText}>
          <SkeletonLine width="60%" />
          <SkeletonLine variant="bodySmall" width="35%" />
        </div>
        <SkeletonLine width={64} />
      </div>
    ))}
  </SkeletonGroup>
);
