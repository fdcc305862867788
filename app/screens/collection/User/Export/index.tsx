/*
 * Lets the user pick a source and turns it into a file. The button opens a dialog that is mounted
 * anew on each opening, and run takes the chosen option through one export at a time. Success
 * closes the dialog, while a failure or an unfinished export leaves it open for another try. A
 * centering export can be cancelled midway, and the dialog then waits for it to end before it
 * closes.
 */
import { useId, useRef, useState } from 'react';
import { requestReviewPromptCheck, toggleExportModalVisible } from '@app/actions/tempActions';
import { listFormContainerStyle, ListFormTitle } from '@app/components/lists/ListForm';
import { useSortedLists } from '@app/components/lists/useSortedLists';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { IconButton } from '@app/components/ui/IconButton';
import { Modal } from '@app/components/ui/Modal';
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { FieldError } from '@app/components/ui/TextField';
import { useCenteringExport } from '@app/lib/centering/export/useCenteringExport';
import { exportCollection, exportList, exportScanList } from '@app/lib/export/exportToCsv';
import { tellExportFailed } from '@app/lib/export/notices';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch } from '@app/store/useAppState';
import { logExportCollection } from '@app/utils/analytics';
import styles from './Export.module.css';
import { OptionPicker } from './OptionPicker';
import { centeringResults, storeScanList } from './sources';
import { useExportOptions, type Option } from './useExportOptions';

/** The button that turns what the user has into files, and the dialog behind it. */
export function ExportListModal() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const [visible, setVisible] = useState(false);
  // Serves as the dialog's key, so each opening starts without the last choice or error and counts
  // the sources again. At zero no dialog is mounted, and nothing is counted before it is asked
  // for.
  const [openings, setOpenings] = useState(0);
  // Visibility is kept here for the dialog and mirrored in the store, so both have to change
  // together.
  const show = (on: boolean) => {
    setVisible(on);
    dispatch(toggleExportModalVisible(on));
  };
  return (
    <>
      <IconButton
        icon="export-variant"
        accessibilityLabel={t('components.collectionHeader.exportA11y')}
        aria-haspopup="dialog"
        onPress={() => {
          setOpenings(openings + 1);
          show(true);
        }}
      />
      {openings > 0 && <ExportDialog key={openings} visible={visible} onClose={() => show(false)} />}
    </>
  );
}

function ExportDialog({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const titleId = useId();
  const lists = useSortedLists('nameasc');
  const centering = useCenteringExport();
  const options = useExportOptions(lists.length > 0);
  const [chosen, setChosen] = useState<Option>();
  // Until the user chooses, this is the first enabled option. With no lists and 4 scanned cards it
  // is 'collection' while the sources are being counted, then 'scanList'.
  const option = chosen ?? options.find(({ disabled }) => !disabled)?.value ?? 'collection';

  const [chosenList, setChosenList] = useState<string>();
  // A single list needs no choosing. With several it is undefined until one is picked, and again
  // if the picked one disappears.
  const list = lists.length === 1 ? lists[0] : lists.find(({ id }) => id === chosenList);
  const [isListMissing, setListMissing] = useState(false);
  const [running, setRunning] = useState<Option>();
  // The ref stops a second run at once, and the running state is what the dialog draws. Both are
  // set and cleared together in run.
  const isRunning = useRef(false);

  // True means the export is complete. False leaves the dialog open without an error notice from
  // here.
  async function exportChosen(): Promise<boolean> {
    switch (option) {
      case 'collection':
        return (await exportCollection()).success;
      case 'scanList':
        // Has to be awaited first, or the newest scans would be absent from the file.
        await storeScanList();
        return (await exportScanList()).success;
      case 'centering':
        return (await centering.run(centeringResults)) === 'shared';
      case 'list':
        return list ? (await exportList(list.id)).success : false;
    }
  }

  async function run() {
    if (isRunning.current) return;
    // Checked before anything is marked as running, so the user can pick a list and press again.
    if (option === 'list' && !list) return setListMissing(true);
    isRunning.current = true;
    setRunning(option);
    try {
      // The finally block below still runs after this return and frees the dialog.
      if (!(await exportChosen())) return;
      // Centering exports aren't logged as collection exports, but they do count for the review
      // prompt.
      if (option !== 'centering') logExportCollection();
      dispatch(requestReviewPromptCheck('export'));
      onClose();
    } catch (error) {
      tellExportFailed(error);
    } finally {
      isRunning.current = false;
      setRunning(undefined);
      // After a cancel, leave has not closed the dialog. It closes here, once the export has
      // really stopped.
      if (centering.wasCancelled()) onClose();
    }
  }

  // With nothing running this closes the dialog. A centering export is asked to stop, and any
  // other running export has no way to be cancelled, so the call does nothing.
  function leave() {
    if (!running) onClose();
    else if (running === 'centering') centering.cancel();
  }

  const choose = (wanted: Option) => {
    // The choice is fixed during an export, so the dialog keeps showing the option that is
    // running.
    if (running) return;
    setChosen(wanted);
    setListMissing(false);
  };
  const selectList = t('components.exportModal.selectList');
  return (
    <Modal
      visible={visible}
      onDismiss={leave}
      dismissable={!running}
      showCloseButton
      scrollable
      aria-labelledby={titleId}
      style={listFormContainerStyle}
    >
      <div className={styles.content}>
        <ListFormTitle title={t('components.exportModal.title')} id={titleId} />
        <OptionPicker options={options} chosen={option} onChoose={choose} labelledBy={titleId} />
        {option === 'centering' && <Status progress={centering.progress} />}
        {option === 'list' && (
          <div>
            <SelectMenu
              options={lists.map(({ id, name }) => ({ value: id, label: name }))}
              value={list?.id}
              onSelect={(id) => {
                setChosenList(id);
                setListMissing(false);
              }}
              className={styles.list}
              anchor={(menu) => (
                <SelectAnchor
                  {...menu}
                  wide
                  label={list?.name ?? selectList}
                  accessibilityLabel={selectList}
                />
              )}
            />
            <FieldError message={isListMissing ? selectList : null} />
          </div>
        )}
        <ActionRow className={styles.buttons}>
          <Button
            mode="outlined"
            disabled={
              running !== undefined && (running !== 'centering' || centering.progress === 'cancelling')
            }
            onPress={leave}
          >
            {t('buttons.cancel')}
          </Button>
          <Button mode="contained" loading={running !== undefined} onPress={() => void run()}>
            {t('components.exportModal.export')}
          </Button>
        </ActionRow>
      </div>
    </Modal>
  );
}

/**
 * Running counts get no status role, since a screen reader would otherwise announce each step. The
 * other states are words that complete the translation key, so a new one needs a text of its own.
 */
function Status({ progress }: Pick<ReturnType<typeof useCenteringExport>, 'progress'>) {
  const { t } = useTranslation();
  if (!progress || progress === 'starting') return null;
  const isCounting = typeof progress === 'object';
  return (
    <CustomText as="p" variant="bodySmall" role={isCounting ? undefined : 'status'} className={styles.subtle}>
      {isCounting
        ? t('screens:centering.export.progress', progress)
        : t(`screens:centering.export.${progress}`)}
    </CustomText>
  );
}
