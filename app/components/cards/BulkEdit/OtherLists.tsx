/*
 * Holds the two forms that take the selected cards out of a list or bring them to another one.
 * Both get their list from a shared hook, ask for confirmation, and only then send a command
 * through the task of the surrounding dialog. That task refuses a second command while one is
 * waiting, and its waiting state drives the loading look of the buttons.
 */
import { useState } from 'react';
import { bulkMoveToList, bulkRemoveFromList } from '@app/actions/collectionActions';
import { useListAdd } from '@app/components/lists/ListAdd';
import { useSortedLists } from '@app/components/lists/useSortedLists';
import { Button } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './BulkEdit.module.css';
import { ListChoice } from './ListChoice';
import { useTask } from './useBulkTask';

/** The list that was chosen, as long as there is one. */
function useListChoice(usual: string | undefined, except?: string) {
  // The chosen id is translated through these aliases at each render, so a choice made under an id
  // that has since got an alias still finds its list.
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  const lists = useSortedLists('nameasc').filter(({ id }) => id !== except);
  // The usual list is only the initial value: if it changes later, the choice doesn't follow.
  const [chosen, choose] = useState(usual);
  const wanted = chosen && resolveAlias(aliases, chosen);
  // Looked up anew at each render, so the result is undefined if nothing was chosen, if the list
  // has gone, or if it is the excepted one. Callers have to handle that case.
  return { lists, choose, list: lists.find(({ id }) => id === wanted) };
}

/** Takes every copy of the selected cards out of a list. */
export function RemoveFromList({ sourceListId }: { sourceListId: string | undefined }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { ids, isWaiting, run } = useTask();
  const { confirm, dialog } = useConfirmDialog();
  const selected = useAppState(({ listReducer }) => listReducer.selectedListId);
  // The list in which the cards were selected comes first; the one selected in the store is used
  // only if there is no such list.
  const { lists, list, choose } = useListChoice(sourceListId ?? selected);
  const count = ids.length;

  function remove() {
    // Without a list there is nothing to name in the question, so a notice appears and no dialog
    // opens.
    if (!list) return notify(t('components.bulkEditModal.chooseList'));
    confirm({
      title: t('components.bulkEditModal.removeConfirm', { count, listName: list.name }),
      confirmText: t('buttons.remove'),
      destructive: true,
      // The closure keeps the list of the moment the button was pressed, so the command goes to
      // the list named in the question. The final true marks the command as silent, which makes
      // the task call tellDone after a success.
      onConfirm: () => run((answer) => dispatch(bulkRemoveFromList(list.id, ids, answer)), true),
    });
  }

  return (
    <>
      <ListChoice label="removingFromList" lists={lists} value={list?.id} onSelect={choose} />
      <CustomText as="p" variant="bodySmall" className={styles.label}>
        {t('components.bulkEditModal.allVariantQtyDesc')}
      </CustomText>
      <Button mode="contained" loading={isWaiting} onPress={remove} className={styles.destructiveFill}>
        {t('components.bulkEditModal.removeNCards', { count })}
      </Button>
      {dialog}
    </>
  );
}

/** Brings every copy of the selected cards from the list that is shown to another. */
export function MoveToList({ sourceListId }: { sourceListId: string }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { ids, isWaiting, run } = useTask();
  const { confirm, dialog } = useConfirmDialog();
  // Nothing is chosen at first, and the source list is left out so that it isn't offered as its
  // own target.
  const { lists, list, choose } = useListChoice(undefined, sourceListId);
  const newList = useListAdd();
  // Falls back to the first list by name: with B and C on offer and nothing chosen, the target is
  // B. It is undefined only where no other list exists, and then the form shows a button for a new
  // list in place of the menu. A list that is created there becomes the target as soon as it
  // appears among the lists.
  const target = list ?? lists[0];
  const count = ids.length;

  function move() {
    // Reached only when there is no other list, since otherwise the first one is the target.
    if (!target) return notify(t('components.bulkEditModal.chooseTargetList'));
    confirm({
      title: t('components.bulkEditModal.moveConfirm', { count, listName: target.name }),
      confirmText: t('components.bulkEditModal.opMove'),
      // The command needs both ids, the source first and the target second.
      onConfirm: () => run((answer) => dispatch(bulkMoveToList(sourceListId, target.id, ids, answer)), true),
    });
  }

  return (
    <>
      {target ? (
        <ListChoice label="movingTo" lists={lists} value={target.id} onSelect={choose} />
      ) : (
        <div className={styles.section}>
          <CustomText variant="label" className={styles.label}>
            {t('components.bulkEditModal.movingTo')}
          </CustomText>
          <Button mode="outlined" icon="plus" onPress={newList.open}>
            {newList.title}
          </Button>
        </div>
      )}
      <CustomText as="p" variant="bodySmall" className={styles.label}>
        {t('components.bulkEditModal.moveDesc')}
      </CustomText>
      <Button mode="contained" loading={isWaiting} onPress={move}>
        {t('components.bulkEditModal.moveNCards', { count })}
      </Button>
      {dialog}
      {newList.dialog}
    </>
  );
}
