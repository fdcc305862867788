/*
 * Gives a list its edit button and the dialog behind it, which also holds the export and the
 * destructive actions. Saving lays the changes from the form over the latest stored fields and
 * dispatches the result. A destructive button checks the connection, closes the form and only then
 * asks its two questions, in a confirm dialog that stands outside the form. Deleting the list goes
 * through `leaveFirst`, since the screen can't stay without it, while emptying it is dispatched
 * directly.
 */
import { useState } from 'react';
import { editList, removeCardsFromList, removeList } from '@app/actions/collectionActions';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import { ListDialog, useOpenForm } from '@app/components/lists/ListDialog';
import { Button, type ButtonProps } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { IconButton } from '@app/components/ui/IconButton';
import { Divider } from '@app/components/ui/placeholders';
import { exportList } from '@app/lib/export/exportToCsv';
import { tellExportFailed } from '@app/lib/export/notices';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import type { IndexedList } from '@app/lib/userData/hooks';
import { getList } from '@app/lib/userData/reads';
import type { AppAction } from '@app/store/handle';
import { aliasOf } from '@app/store/sync/pending';
import { useAppDispatch } from '@app/store/useAppState';
import { logExportCollection } from '@app/utils/analytics';
import styles from './CollectionList.module.css';

interface Props {
  list: IndexedList;
  /** Closes the screen before it dispatches the command that deletes the list. */
  leaveFirst: (command: AppAction) => void;
}

/** The button behind which a list is renamed, exported, emptied and deleted. */
export function ListEditModal({ list, leaveFirst }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const text = (key: string) => t(`components.listEditModal.${key}`);
  const { confirm, dialog } = useConfirmDialog();
  const [visible, setVisible] = useState(false);
  // Serves as the key of the dialog, so each opening mounts a new form without what was left in
  // the one before. At 0 the dialog isn't rendered at all. It is kept apart from `visible`,
  // because closing must hide the dialog without changing its key.
  const [openings, setOpenings] = useState(0);

  /** Nobody loses a list by one slip of the finger. */
  const confirmTwice = (questions: readonly [string, string], yes: string, onConfirm: () => void) =>
    confirm({
      title: text(`${questions[0]}Title`),
      body: text(`${questions[0]}Message`),
      confirmText: text(yes),
      destructive: true,
      onConfirm: () =>
        confirm({
          title: text(`${questions[1]}Title`),
          body: text(`${questions[1]}Message`),
          confirmText: text('yesDelete'),
          destructive: true,
          actionsFirst: true,
          onConfirm,
        }),
    });

  return (
    <>
      <IconButton
        icon="square-edit-outline"
        accessibilityLabel={text('title')}
        aria-haspopup="dialog"
        onPress={() => {
          // Counts up on opening and not on closing, so the first press goes from 0 to 1 and
          // mounts the dialog already visible.
          setOpenings(openings + 1);
          setVisible(true);
        }}
      />
      {openings > 0 && (
        <ListDialog
          key={openings}
          visible={visible}
          hideModal={() => setVisible(false)}
          ns="listEditModal"
          list={list}
          onSave={(changes) => {
            // The list is read again, since another device may have changed its other fields.
            const { id, name, description, image, isPrivate } = getList(aliasOf(list.id)) ?? list;
            // `changes` comes last and so wins over the fields just read, while a field it doesn't
            // contain keeps its stored value. The id is taken from the stored list too, as it may
            // differ from the one this component was rendered with.
            dispatch(editList({ listId: id, name, description, image, isPrivate, ...changes }));
          }}
        >
          <Divider className={styles.divider} />
          <ExportButton listId={list.id} />
          <div className={styles.destructive}>
            <CloseAndAsk
              icon="trash-can-outline"
              ask={() =>
                confirmTwice(['removeList', 'confirmDelete'], 'yesDelete', () =>
                  leaveFirst(removeList(list.id)),
                )
              }
            >
              {text('deleteList')}
            </CloseAndAsk>
            {list.counts.uniques > 0 && (
              <CloseAndAsk
                icon="cards-outline"
                ask={() =>
                  confirmTwice(['removeCards', 'confirmDeleteCards'], 'yesDeleteAll', () =>
                    dispatch(removeCardsFromList(list.id)),
                  )
                }
              >
                {text('deleteCards')}
              </CloseAndAsk>
            )}
          </div>
        </ListDialog>
      )}
      {dialog}
    </>
  );
}

/**
 * A button for actions that can't be taken back. It has to stand inside the dialog, whose form it
 * closes.
 */
function CloseAndAsk({ ask, ...button }: Pick<ButtonProps, 'icon' | 'children'> & { ask: () => void }) {
  const { close } = useOpenForm();
  return (
    <Button
      {...button}
      compact
      onPress={() => {
        // The order matters: a refusal while offline leaves the form open with its entries, and
        // closing before asking keeps the question from lying over the form.
        if (!onlineOrRefuse()) return;
        close();
        ask();
      }}
    />
  );
}

/**
 * Exports the list and shows the button as loading meanwhile. `run` catches its own errors, which
 * is why the press handler can drop the promise.
 */
function ExportButton({ listId }: { listId: string }) {
  const { t } = useTranslation();
  const { closeIfUnchanged } = useOpenForm();
  const dispatch = useAppDispatch();
  const [isExporting, setExporting] = useState(false);

  async function run() {
    setExporting(true);
    try {
      const { success } = await exportList(listId);
      // An export that ends without success and without an error is passed over quietly: nothing
      // is logged, no review prompt is requested and the form stays. The `finally` below still
      // runs.
      if (!success) return;
      logExportCollection();
      dispatch(requestReviewPromptCheck('export'));
      // The form isn't simply closed, since it may hold edits that haven't been saved.
      closeIfUnchanged();
    } catch (error) {
      tellExportFailed(error);
    } finally {
      // Reached after success, early return and error alike, so the button can't stay in its
      // loading state.
      setExporting(false);
    }
  }

  return (
    <Button
      mode="outlined"
      icon="file-delimited-outline"
      loading={isExporting}
      onPress={() => void run()}
      className={styles.export}
    >
      {t('components.listEditModal.exportToCsv')}
    </Button>
  );
}
