/** The saved results, in a sheet over the camera. */
import { useEffect, useMemo, useRef, useState, useSyncExternalStore, type Ref } from 'react';
import { SheetCloseButton, SheetHeader, SheetHeaderButton } from '@app/components/scans/SheetHeader';
import { SheetSortMenu, type SheetSortOption } from '@app/components/scans/SheetSortMenu';
import { BottomSheetCustom, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useAnyCatalogVersion, useAnyValuesVersion } from '@app/lib/catalog/hooks';
import {
  ensureItems,
  getItemCacheVersion,
  peekItem,
  pin,
  subscribeItemCache,
  unpin,
} from '@app/lib/catalog/itemCache';
import { shownVariantId } from '@app/lib/centering/match';
import {
  loadList,
  resolveCenteringV3Variants,
  sanitizeEntry,
  watchList,
  type CenteringEntry,
} from '@app/lib/centering/storage';
import { formatLocaleNumber, useTranslation, type Translate } from '@app/lib/i18n';
import { getItemValue } from '@app/lib/prices/itemPrices';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { recordErrorOnce } from '@app/utils/logs';
import { CENTERING_SORTS, sortCenteringRows, type CenteringSort } from './order';
import { CenteringListRow } from './Row';
import styles from './SavedList.module.css';

/**
 * Snap point 0 is half the height and 1 nearly all of it.
 */
const SNAP_POINTS = ['50%', '92%'] as const;
/**
 * The name under which this list pins its cards. Pinning and unpinning must use the same one.
 */
const PIN_OWNER = 'centeringList';

const SORT_ICONS: Readonly<Record<CenteringSort, GlyphName>> = {
  recent: 'clock-outline',
  value: 'cash-multiple',
  centered: 'crosshairs',
  name: 'sort-alphabetical-ascending',
};

/**
 * The last list read, shared by all who call useSavedResults. It keeps the rows as they were
 * stored next to the cleaned ones, to tell whether anything has changed.
 */
let known: { stored: unknown[]; rows: readonly CenteringEntry[] } = { stored: [], rows: [] };

/** The list keeps its identity as long as no row has changed. */
function readList() {
  const stored = loadList();
  // Rows are compared by identity and place. React needs the same snapshot back while nothing has
  // changed, and a new object at each read would make it render again and again. So loadList has
  // to return the same row objects until one is replaced.
  const isSame = stored.length === known.stored.length && stored.every((row, at) => row === known.stored[at]);
  // A row that cannot be read is left out of `rows` but still counts in `stored`: of three stored
  // rows with one unreadable, two are shown. The difference lets the list offer to clear what it
  // cannot show.
  if (!isSame) known = { stored, rows: stored.map(sanitizeEntry).filter((row) => row !== null) };
  return known;
}

export const useSavedResults = () => useSyncExternalStore(watchList, readList);

/** Asked before so many results are deleted. */
export const deleteQuestion = (t: Translate, count: number) =>
  ({
    title: t('screens:centering.deleteSelectedConfirm', { count }),
    body: t('screens:centering.deleteSelectedMessage'),
    confirmText: t('screens:centering.delete'),
    cancelText: t('screens:centering.cancel'),
    icon: 'trash-can-outline',
    destructive: true,
  }) as const;

interface Props {
  ref: Ref<BottomSheetHandle>;
  /** Another tool has the camera, or something stands before the list. */
  isAway: boolean;
  /** Called when the sheet begins to move, with its next snap point: 0 is the lowest, -1 is closed. */
  onMove: (place: number) => void;
  /**
   * Only reached while nothing is being selected.
   */
  onOpen: (entry: CenteringEntry) => void;
  /**
   * Gets one id from a swipe and the chosen ones from a selection. A swipe is not confirmed in
   * this list.
   */
  onDelete: (ids: readonly string[]) => void;
  onClearAll: () => void;
  /** Exports all results when no ids are given. */
  onExport: (ids?: readonly string[]) => void;
  onActivity: () => void;
}

/**
 * Owns the sheet and the state that must outlast its content. The callbacks about results are
 * passed through to ListContent untouched, while those about movement are served here.
 */
export function CenteringList({ ref, isAway, onMove, onActivity, ...actions }: Props) {
  const { t } = useTranslation();
  // Null means that no selection is under way. An empty set means that one is, with nothing ticked
  // yet, so the two must not be treated alike.
  const [selected, setSelected] = useState<ReadonlySet<string> | null>(null);
  const [sort, setSort] = useState<CenteringSort>('recent');
  const sheet = useRef<BottomSheetHandle>(null);
  // The handle is needed here, to close the sheet, and by the parent too, whose ref may be a
  // function or an object.
  const setSheet = (handle: BottomSheetHandle | null) => {
    sheet.current = handle;
    if (typeof ref === 'function') ref(handle);
    else if (ref) ref.current = handle;
  };
  useEffect(() => {
    // Closes only; when the list is no longer away, the sheet stays shut until someone opens it.
    if (isAway) sheet.current?.close();
  }, [isAway]);
  return (
    <BottomSheetCustom
      ref={setSheet}
      index={-1}
      snapPoints={SNAP_POINTS}
      modal={false}
      cameraGradient
      anchorEndInLandscape
      accessibilityLabel={t('screens:centering.title')}
      testID="centering-list"
      onAnimate={(_, to) => {
        onMove(to);
        onActivity();
      }}
      onChange={(place) => {
        // A closed sheet forgets its selection, so it opens next time with the plain header.
        if (place < 0) setSelected(null);
      }}
    >
      <ListContent
        {...actions}
        sort={sort}
        onSort={setSort}
        selected={selected}
        onSelect={setSelected}
        onClose={() => sheet.current?.close()}
      />
    </BottomSheetCustom>
  );
}

type ContentProps = Pick<Props, 'onOpen' | 'onDelete' | 'onClearAll' | 'onExport'> & {
  onClose: () => void;
  selected: ReadonlySet<string> | null;
  onSelect: (selected: ReadonlySet<string> | null) => void;
  /** Outlives the list, which goes whenever the sheet is closed. */
  sort: CenteringSort;
  onSort: (sort: CenteringSort) => void;
};

/**
 * Stands outside the component to stay the same function; a new one at each render would make
 * React subscribe again each time. The inner function is the unsubscribing that React expects.
 */
const noSubscription = () => () => {};

function ListContent({ sort, onSort, selected, onSelect, ...actions }: ContentProps) {
  const { t } = useTranslation();
  const { defaultVariant } = useScannerSettings();
  // `rows` is what can be shown, `stored` all there is. The header and the empty text need both.
  const { stored, rows } = useSavedResults();
  const { confirm, dialog } = useConfirmDialog();
  useMatchedItems(rows);

  const values = useAnyValuesVersion();
  // Cards matter to the order only when sorting by value, where the shown variant depends on the
  // item. In the other orders the snapshot stays 0, so cards that arrive do not render the list
  // again.
  const cards = useSyncExternalStore(sort === 'value' ? subscribeItemCache : noSubscription, () =>
    sort === 'value' ? getItemCacheVersion() : 0,
  );
  // Items and prices are read from caches outside React, which cannot be seen in the arguments.
  // The two versions stand in for them, and without these the order would go stale as prices and
  // cards arrive.
  const sorted = useMemo(
    () =>
      sortCenteringRows(rows, sort, (match) =>
        getItemValue(match.id, shownVariantId(match, peekItem(match.id), defaultVariant) || undefined),
      ),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Prices are read anew with each of their versions.
    [rows, sort, defaultVariant, values, cards],
  );
  // Taken from the stored order and not the sorted one, so a result keeps its number under each
  // sort. With three rows the numbers are 3, 2 and 1; deleting the last row turns the others into
  // 2 and 1.
  const numbers = useMemo(() => new Map(rows.map(({ id }, at) => [id, rows.length - at])), [rows]);
  // Goes through the rows and not the set, so ids whose rows have since gone are neither counted
  // nor deleted or exported.
  const chosen = rows.map(({ id }) => id).filter((id) => selected?.has(id));

  // Also begins a selection, since a missing set is taken as an empty one. That is how a long
  // press on a row enters the mode.
  const toggle = (id: string) => {
    // A copy, because changing the set in place would keep its identity and React would not
    // render.
    const next = new Set(selected ?? []);
    // Deleting reports whether the id was there: from a and b, toggling b leaves a, and toggling c
    // adds it. Taking out the last one leaves an empty set, so the selection mode goes on.
    if (!next.delete(id)) next.add(id);
    onSelect(next);
  };

  const askToDelete = () =>
    confirm({
      ...deleteQuestion(t, chosen.length),
      // Deletes the ids chosen when the question was asked, the same ones its count spoke of. The
      // selection ends first, so the header does not go on counting rows that are about to go.
      onConfirm() {
        onSelect(null);
        actions.onDelete(chosen);
      },
    });

  // Within reach as soon as anything is stored, even when no row can be shown.
  const askToClear = () =>
    confirm({
      title: t('screens:centering.clearAllConfirm'),
      body: t('screens:centering.deleteSelectedMessage'),
      confirmText: t('screens:centering.clearAll'),
      cancelText: t('screens:centering.cancel'),
      icon: 'trash-can-outline',
      destructive: true,
      onConfirm: actions.onClearAll,
    });

  // Without the first check an empty list would count as fully chosen, since 0 equals 0.
  const isAll = rows.length > 0 && chosen.length === rows.length;
  return (
    <div className={styles.sheet}>
      {selected ? (
        <SheetHeader
          title={t('screens:centering.selectedCount', { count: chosen.length })}
          liveTitle
          actions={
            <>
              <SheetHeaderButton
                icon="close"
                accessibilityLabel={t('screens:centering.cancel')}
                onPress={() => onSelect(null)}
              />
              <SheetHeaderButton
                icon={isAll ? 'checkbox-multiple-blank-outline' : 'checkbox-multiple-marked-outline'}
                accessibilityLabel={t(
                  isAll ? 'screens:centering.deselectAll' : 'screens:centering.selectAll',
                )}
                onPress={() => onSelect(new Set(isAll ? [] : rows.map(({ id }) => id)))}
              />
              <SheetHeaderButton
                icon="export-variant"
                accessibilityLabel={t('screens:centering.export.button')}
                disabled={chosen.length === 0}
                onPress={() => actions.onExport(chosen)}
              />
              <SheetHeaderButton
                icon="trash-can-outline"
                tone="danger"
                accessibilityLabel={t('screens:centering.delete')}
                disabled={chosen.length === 0}
                onPress={askToDelete}
              />
            </>
          }
        />
      ) : (
        <SheetHeader
          title={t('screens:centering.title')}
          count={formatLocaleNumber(rows.length)}
          actions={
            <>
              <SheetCloseButton onPress={actions.onClose} />
              {rows.length > 0 && (
                <>
                  <SheetHeaderButton
                    icon="checkbox-multiple-marked-circle-outline"
                    accessibilityLabel={t('screens:centering.select')}
                    onPress={() => onSelect(new Set())}
                  />
                  <SheetSortMenu
                    options={CENTERING_SORTS.map((value): SheetSortOption<CenteringSort> => ({
                      value,
                      label: t(`components.sheetSort.${value}`),
                      icon: SORT_ICONS[value],
                    }))}
                    value={sort}
                    onChange={onSort}
                    label={t('components.sheetSort.label')}
                  />
                </>
              )}
              {stored.length > 0 && (
                <SheetHeaderButton
                  icon="trash-can-outline"
                  label={rows.length === 0 ? t('screens:centering.clearAll') : undefined}
                  accessibilityLabel={t('screens:centering.clearAll')}
                  onPress={askToClear}
                />
              )}
              {rows.length > 0 && (
                <SheetHeaderButton
                  icon="export-variant"
                  label={t('screens:centering.export.button')}
                  phoneShows="icon"
                  accessibilityLabel={t('screens:centering.export.button')}
                  onPress={() => actions.onExport()}
                />
              )}
            </>
          }
        />
      )}
      {rows.length === 0 ? (
        <div className={styles.empty}>
          <MaterialDesignIcons name={stored.length > 0 ? 'file-alert-outline' : 'cards-outline'} size={48} />
          <CustomText>
            {stored.length > 0
              ? t('screens:centering.emptyList', { clearAll: t('screens:centering.clearAll') })
              : t('screens:centering.noSaved')}
          </CustomText>
        </div>
      ) : (
        <ul key={sort} className={styles.list} data-sheet-scroller="">
          {sorted.map((entry) => (
            <CenteringListRow
              key={entry.id}
              entry={entry}
              number={numbers.get(entry.id)!}
              isSelected={selected && selected.has(entry.id)}
              onPress={() => (selected ? toggle(entry.id) : actions.onOpen(entry))}
              onSelect={() => toggle(entry.id)}
              onDelete={() => actions.onDelete([entry.id])}
            />
          ))}
        </ul>
      )}
      {dialog}
    </div>
  );
}

/** Keeps the cards of the results at hand, and translates what could not be before. */
function useMatchedItems(rows: readonly CenteringEntry[]) {
  // Each card once, joined into a text, so the effect compares by content: a new list with the
  // same cards in the same order does not pin and load again. The ids must hold no comma, as they
  // are split there.
  const ids = [...new Set(rows.flatMap(({ match }) => (match ? [match.id] : [])))].join();
  const catalog = useAnyCatalogVersion();
  useEffect(() => {
    // Splitting the text of no ids would give one blank id, hence the check.
    const wanted = ids ? ids.split(',') : [];
    pin(PIN_OWNER, wanted);
    // The order matters: the variants are looked up with peekItem, which can only find cards that
    // have been loaded. A failure is recorded and leaves the list usable with what it has.
    void ensureItems(wanted)
      .then(() => resolveCenteringV3Variants(peekItem))
      .catch(recordErrorOnce);
    // Runs when the content goes and also before each new run, which then pins the new set of
    // cards.
    return () => unpin(PIN_OWNER);
  }, [ids, catalog]);
}
