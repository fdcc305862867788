/*
 * Draws the head above the scan list in one of two forms: the normal one with totals, sorting and
 * whole-list actions, or, in select mode, one whose actions apply to the selected rows. The
 * selection is kept outside as string keys, which are turned into numbers and matched against the
 * existing rows before the edit, export and delete actions receive them. Clearing the list and
 * deleting rows both ask first, and the scanner is paused while they do.
 */
import { useState } from 'react';
import {
  SheetCloseButton,
  SheetHeader,
  SheetHeaderButton,
  SheetHeaderSubtext,
} from '@app/components/scans/SheetHeader';
import { SheetSortMenu, type SheetSortOption } from '@app/components/scans/SheetSortMenu';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Dialog } from '@app/components/ui/Dialog';
import type { GlyphName } from '@app/components/ui/Icon';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { useBulkSelectActions, useBulkSelectMode, useSelectionVersion } from '@app/lib/bulkSelect';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { SCAN_LIST_SORTS, useScanListActions, useScanListData, type ScanListSort } from '@app/lib/scanList';
import { CombineDuplicatesSection } from './CombineDuplicates';
import { EditSelectedSection } from './EditSelected';
import { HeaderScannerStats } from './HeaderScannerStats';
import { ScanListExportModal } from './ScanListExport';
import styles from './SheetHead.module.css';

/**
 * The Record type makes the compiler demand an icon for each sort, so a sort added to ScanListSort
 * needs an entry here too.
 */
const SORT_ICONS: Readonly<Record<ScanListSort, GlyphName>> = {
  recent: 'clock-outline',
  value: 'cash-multiple',
  qty: 'numeric',
  name: 'sort-alphabetical-ascending',
};

interface Props {
  sort: ScanListSort;
  onSort: (sort: ScanListSort) => void;
  onClose: () => void;
  onAddCards: () => void;
}

/** The head of the scan list: its totals, and the actions on the whole list or on the selected rows. */
export function SheetHead(props: Props) {
  const isSelecting = useBulkSelectMode();
  const isEmpty = useScanListData(({ scanListIds }) => scanListIds.length === 0);
  // An empty list falls back to the normal head even while select mode is still on, so
  // SelectionHead can rely on at least one listed row.
  return isSelecting && !isEmpty ? <SelectionHead /> : <ListHead {...props} isEmpty={isEmpty} />;
}

/**
 * With an empty list only closing and adding cards remain, beside the title and a count of 0, as
 * the other actions would have no rows to work on.
 */
function ListHead({ sort, onSort, onClose, onAddCards, isEmpty }: Props & { isEmpty: boolean }) {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.bottomSheetCards.${key}`);
  const { toggleSelectMode } = useBulkSelectActions();
  const count = useScanListData(({ scanListIds }) => scanListIds.length);
  // The menu follows the order of SCAN_LIST_SORTS. Each value is also the last part of its
  // translation key, so 'qty' takes its label from components.sheetSort.qty.
  const sorts = SCAN_LIST_SORTS.map((value): SheetSortOption<ScanListSort> => ({
    value,
    label: t(`components.sheetSort.${value}`),
    icon: SORT_ICONS[value],
  }));
  return (
    <SheetHeader
      title={text('scannedCards')}
      count={formatLocaleNumber(count)}
      actions={
        <>
          <SheetCloseButton onPress={onClose} />
          <SheetHeaderButton icon="magnify" accessibilityLabel={text('addCardsA11y')} onPress={onAddCards} />
          {!isEmpty && (
            <>
              <SheetHeaderButton
                icon="checkbox-multiple-marked-circle-outline"
                accessibilityLabel={text('select')}
                onPress={toggleSelectMode}
              />
              <SheetSortMenu
                options={sorts}
                value={sort}
                onChange={onSort}
                label={t('components.sheetSort.label')}
              />
              <ClearButton />
            </>
          )}
        </>
      }
    >
      {!isEmpty && (
        <>
          <div className={styles.line}>
            <HeaderScannerStats />
            <ScanListExportModal />
          </div>
          <SheetHeaderSubtext>{text('pillsHint')}</SheetHeaderSubtext>
          <CombineDuplicatesSection />
        </>
      )}
    </SheetHeader>
  );
}

function ClearButton() {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.bottomSheetCards.${key}`);
  const { clearList } = useScanListActions();
  const [isAsking, setAsking] = useState(false);
  // The scanner rests while the question is open, so that no new scan joins the list between
  // asking and confirming.
  usePausedScanner(isAsking);
  return (
    <>
      <SheetHeaderButton
        icon="trash-can-outline"
        accessibilityLabel={text('clearScans')}
        onPress={() => setAsking(true)}
      />
      <Dialog
        visible={isAsking}
        titleText={text('clearScanList')}
        bodyText={text('cannotBeUndone')}
        confirmText={text('yesClear')}
        destructive
        closeAfterConfirm
        confirm={clearList}
        onDismiss={() => setAsking(false)}
      />
    </>
  );
}

/** The selected rows that are still there, in the order in which they were selected. */
function useSelectedIds(): readonly number[] {
  const { getSelectedIds } = useBulkSelectActions();
  // Called only for its subscription: getSelectedIds is a plain function, so without this line a
  // change of the selection would not render the component again.
  useSelectionVersion();
  const rows = useScanListData(({ scanListData }) => scanListData);
  // Selected keys can outlive their rows. If '7' and '9' are selected and row 9 is then deleted,
  // the result is [7], which keeps the count and the actions free of rows that are gone.
  return getSelectedIds()
    .map(Number)
    .filter((id) => rows[id]);
}

/**
 * The totals shown here are still those of the whole list; only the number in brackets belongs to
 * the selection.
 */
function SelectionHead() {
  const { t } = useTranslation();
  const selection = useBulkSelectActions();
  const listed = useScanListData(({ scanListIds }) => scanListIds);
  const ids = useSelectedIds();
  // Comparing lengths is enough, because ids holds only rows that exist. With 3 of 3 selected the
  // button offers to deselect; a fourth scan makes it 3 of 4, and it offers to select all again.
  // The case of 0 of 0 does not get here, since an empty list has the other head.
  const isAll = ids.length === listed.length;
  const selectAll = t(`components.bottomSheetCards.${isAll ? 'deselectAll' : 'selectAll'}`);
  const selected = t('components.bottomSheetCards.selectedCount', { count: ids.length });
  useHeard(selected);
  return (
    <SheetHeader
      actions={
        <>
          <SheetHeaderButton
            icon="close"
            label={t('buttons.cancel')}
            accessibilityLabel={t('buttons.cancel')}
            phoneShows="icon"
            onPress={selection.clearSelection}
          />
          <SheetHeaderButton
            icon={isAll ? 'checkbox-multiple-blank-outline' : 'checkbox-multiple-marked-outline'}
            label={selectAll}
            accessibilityLabel={selectAll}
            phoneShows="label"
            onPress={() => (isAll ? selection.deselectAll() : selection.selectAll(listed.map(String)))}
          />
          <EditSelectedSection ids={ids} />
          <ScanListExportModal ids={ids} />
          <DeleteSelectedButton ids={ids} />
        </>
      }
    >
      <div className={styles.line}>
        <HeaderScannerStats />
        <CustomText tabular role="img" aria-label={selected} className={styles.count}>
          ({formatLocaleNumber(ids.length)})
        </CustomText>
      </div>
    </SheetHeader>
  );
}

function DeleteSelectedButton({ ids }: { ids: readonly number[] }) {
  const { t } = useTranslation();
  const { deleteMany } = useScanListActions();
  const { clearSelection } = useBulkSelectActions();
  /** The selection at the moment when the button was pressed. */
  const [asked, setAsked] = useState<readonly number[]>();
  // One variable holds both the ids and whether the dialog is open, so the question cannot be
  // shown without its rows; undefined means closed.
  usePausedScanner(asked !== undefined);
  return (
    <>
      <SheetHeaderButton
        icon="trash-can-outline"
        label={t('buttons.delete')}
        accessibilityLabel={t('buttons.delete')}
        phoneShows="icon"
        tone="danger"
        disabled={ids.length === 0}
        onPress={() => setAsked(ids)}
      />
      <Dialog
        visible={asked !== undefined}
        icon="trash-can-outline"
        destructive
        titleText={t('components.bottomSheetCards.deleteSelectedConfirm', { count: asked?.length ?? 0 })}
        bodyText={t('components.bottomSheetCards.cannotBeUndone')}
        confirmText={t('buttons.delete')}
        closeAfterConfirm
        confirm={() => {
          // The deletion uses the ids stored at the press, so clearing the selection first does
          // not lose them, even though leaving select mode takes this head off the screen. This
          // handler still holds the value from the render in which the dialog was drawn.
          clearSelection();
          deleteMany(asked ?? []);
        }}
        onDismiss={() => setAsked(undefined)}
      />
    </>
  );
}
