/*
 * Takes scanned cards out to a CSV file or to one of the user's lists. One step variable and one
 * chosen list id drive the three dialogs: pressing the button opens the choice of ways, that leads
 * to the list picker, and a picked list opens the confirmation, from which cancelling goes back to
 * the picker. The row ids are fixed at the press and handed to both ways, with undefined standing
 * for the whole list throughout.
 */
import { useId, useState } from 'react';
import { addToListBulk2025 } from '@app/actions/collectionActions';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import { useIsLoggedIn } from '@app/components/cards/useIsLoggedIn';
import {
  listFormContainerStyle,
  ListFormOption,
  ListFormOptions,
  ListFormTitle,
} from '@app/components/lists/ListForm';
import { ListPickerModal } from '@app/components/lists/ListPicker';
import { SheetHeaderButton } from '@app/components/scans/SheetHeader';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Dialog } from '@app/components/ui/Dialog';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Modal } from '@app/components/ui/Modal';
import { Spinner } from '@app/components/ui/Spinner';
import { exportScanList } from '@app/lib/export/exportToCsv';
import { tellExportFailed, tellNothingExported } from '@app/lib/export/notices';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { useScanListActions } from '@app/lib/scanList';
import { pickScanRows } from '@app/lib/scanList/scanListBulkEdits';
import { useListIndex } from '@app/lib/userData/hooks';
import NavigationService from '@app/navigation/NavigationService';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { logExportCollection } from '@app/utils/analytics';
import { scanAddToast } from './scanAddToast';
import styles from './ScanListExport.module.css';

type Ids = readonly number[];

interface Props {
  /** The selected rows; without them it is the whole list. */
  ids?: Ids;
}

/** The ways out of the scan list: into the collection, or into a file. */
export function ScanListExportModal({ ids: selected }: Props) {
  const { t } = useTranslation();
  const [step, setStep] = useState<'ways' | 'lists'>();
  /** The selection at the moment when the button was pressed. */
  const [ids, setIds] = useState<Ids>();
  const [listId, setListId] = useState<string>();
  // A chosen list keeps this true even when no step is set, so the scanner stays paused through
  // the confirmation as well.
  const isOpen = step !== undefined || listId !== undefined;
  usePausedScanner(isOpen);
  const label = t('components.scanListExportModal.export');
  return (
    <>
      <SheetHeaderButton
        icon="export-variant"
        label={label}
        accessibilityLabel={label}
        phoneShows={selected && 'icon'}
        tone="primary"
        disabled={selected?.length === 0}
        onPress={() => {
          // For the whole list this stores undefined rather than a copy; AddToList then reads the
          // ids only when the user confirms.
          setIds(selected);
          setStep('ways');
        }}
      />
      <Ways
        visible={step === 'ways'}
        ids={ids}
        onClose={() => setStep(undefined)}
        onLists={() => setStep('lists')}
      />
      <ListPickerModal
        visible={step === 'lists'}
        title={t(`components.collectionModalScanner.${ids ? 'copySelectedCards' : 'moveScannedCards'}`)}
        onHide={() => setStep(undefined)}
        onSelect={setListId}
      />
      <AddToList
        listId={listId}
        ids={ids}
        onDone={() => setListId(undefined)}
        onCancel={() => {
          // Both have to change: clearing the id hides the confirmation, and the step brings the
          // picker back.
          setListId(undefined);
          setStep('lists');
        }}
      />
    </>
  );
}

interface WaysProps {
  visible: boolean;
  ids: Ids | undefined;
  onClose: () => void;
  onLists: () => void;
}

function Ways({ visible, ids, onClose, onLists }: WaysProps) {
  const { t } = useTranslation();
  const title = useId();
  const dispatch = useAppDispatch();
  const isLoggedIn = useIsLoggedIn();
  const { flushPendingWrites } = useScanListActions();
  const [isBusy, setBusy] = useState(false);

  async function exportToFile() {
    setBusy(true);
    try {
      // Has to come before the export, so that edits still waiting to be written are not missed by
      // an export that works from written data.
      flushPendingWrites();
      const { success } = await exportScanList(ids);
      // After an unsuccessful export the dialog stays open, and neither the log entry nor the
      // review check happens. The finally block still ends the busy state.
      if (!success) return;
      logExportCollection();
      dispatch(requestReviewPromptCheck('export'));
      onClose();
    } catch (error) {
      tellExportFailed(error);
    } finally {
      setBusy(false);
    }
  }

  function chooseList() {
    // Going on to the picker also hides this dialog, because the parent holds a single step.
    // Without a login the dialog is closed first, and then AuthStack is opened.
    if (isLoggedIn) return onLists();
    onClose();
    NavigationService.navigate('AuthStack');
  }

  const onward = <MaterialDesignIcons name="chevron-right" size={20} />;
  return (
    <Modal
      visible={visible}
      onDismiss={onClose}
      showCloseButton
      aria-labelledby={title}
      style={listFormContainerStyle}
    >
      <div className={styles.content}>
        <ListFormTitle title={t('components.scanListExportModal.title')} id={title} />
        <ListFormOptions>
          <ListFormOption
            icon="playlist-plus"
            label={t('components.scanListExportModal.exportToList')}
            end={onward}
            disabled={isBusy}
            onPress={chooseList}
          />
          <ListFormOption
            icon="file-delimited-outline"
            label={t('components.scanListExportModal.exportToCsv')}
            end={isBusy ? <Spinner size={20} /> : onward}
            disabled={isBusy}
            aria-busy={isBusy || undefined}
            onPress={() => void exportToFile()}
          />
        </ListFormOptions>
      </div>
    </Modal>
  );
}

interface AddProps {
  /** The list that the cards are to be added to. While it is set, the dialog asks for confirmation. */
  listId: string | undefined;
  ids: Ids | undefined;
  onDone: () => void;
  onCancel: () => void;
}

/** Adds the cards to a list once the user confirms it. The scan list keeps them. */
function AddToList({ listId, ids, onDone, onCancel }: AddProps) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.collectionModalScanner.${key}`, { ...params });
  const dispatch = useAppDispatch();
  const scanList = useScanListActions();
  const { byId } = useListIndex();
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  const [isBusy, setBusy] = useState(false);
  // The id goes through the aliases before the index is searched, since the list may be filed
  // under another id. The name stays undefined while no list is chosen or the index lacks it.
  const listName = listId && byId.get(resolveAlias(aliases, listId))?.name;

  function add() {
    const { scanListIds, scanListData } = scanList.data;
    // The rows are read at the moment of confirmation, not during render. The fallback applies to
    // undefined alone: an empty selection would give no rows and end in the notice below.
    const rows = pickScanRows(scanListData, ids ?? scanListIds);
    if (!listId) return;
    if (Object.keys(rows).length === 0) return tellNothingExported();
    // The refusals come before the busy state is set, because only the answer or a dismissal ends
    // that state. A plain return after it would leave the dialog loading.
    if (!onlineOrRefuse()) return;
    setBusy(true);
    dispatch(
      addToListBulk2025(listId, rows, (answer, copies) => {
        const { key, params, kind, long, done } = scanAddToast(answer, copies, ids !== undefined);
        if (key) notify({ messageKey: key, params }, kind, { long });
        setBusy(false);
        // An answer that is not done leaves the dialog open with its button usable again, so the
        // user can retry or cancel. Otherwise onDone clears the list id, which closes the dialog,
        // before the target list is opened.
        if (!done) return;
        onDone();
        NavigationService.navigate('CollectionList', { listId });
      }),
    );
  }

  return (
    <Dialog
      visible={listId !== undefined}
      icon="playlist-plus"
      titleText={text(ids ? 'confirmTitleSelected' : 'confirmTitle', { listName })}
      bodyText={text('confirmBody')}
      confirmText={t('buttons.add')}
      loading={isBusy}
      confirm={add}
      onDismiss={() => {
        // This component stays mounted between openings, so a busy state left over here would show
        // the next confirmation as loading.
        setBusy(false);
        onCancel();
      }}
    />
  );
}
