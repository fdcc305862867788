/*
 * Shows the dialog in which one operation is carried out on the selected cards. The modal creates
 * one task, which holds the card ids and the waiting state, and hands it by context to the form
 * that the tabs pick. That form sends its command through the task, and a success clears the
 * selection and closes the dialog through the same function that a dismissal uses. While a command
 * waits for its answer the dialog can't be dismissed.
 */
import { useId, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { listFormContainerStyle, ListFormTitle } from '@app/components/lists/ListForm';
import { Modal } from '@app/components/ui/Modal';
import { SegmentedTabs, ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { AddToList } from './AddToList';
import styles from './BulkEdit.module.css';
import { MoveToList, RemoveFromList } from './OtherLists';
import { BulkTaskProvider, useBulkTask } from './useBulkTask';
import { WatchlistTab } from './WatchlistTab';

export interface BulkSource {
  /** The user's own list or watchlist in which the cards were selected, if it was one. */
  sourceListId?: string;
  sourceWatchlistId?: string;
  /**
   * Moving is offered only if this is set and there is a sourceListId as well.
   */
  isCollection?: boolean;
}

interface Props extends BulkSource {
  visible: boolean;
  onHide: () => void;
}

/** Does one thing to all selected cards. It has to be drawn anew for each selection. */
export function BulkEditModal({ visible, onHide, ...source }: Props) {
  const { t } = useTranslation();
  const titleId = useId();
  // Serves both as the modal's dismissal and as the end of a successful task, so the keyboard is
  // put away in either case.
  const hide = () => {
    keyboard.dismiss();
    onHide();
  };
  // The task reads the selected ids once, at the first render. The number shown therefore stays
  // the same when success clears the selection, but a later selection needs a new instance, which
  // the parent gets by changing the key.
  const task = useBulkTask(hide);
  return (
    <Modal
      visible={visible}
      onDismiss={hide}
      dismissable={!task.isWaiting}
      showCloseButton={!task.isWaiting}
      scrollable
      aria-labelledby={titleId}
      style={listFormContainerStyle}
    >
      <div className={styles.content}>
        <div>
          <ListFormTitle title={t('components.bulkEditModal.title')} id={titleId} />
          <CustomText as="p" variant="bodySmall" className={styles.label}>
            {t('components.bulkEditModal.nCardsSelected', { count: task.ids.length })}
          </CustomText>
        </div>
        <BulkTaskProvider value={task}>
          <Tabs {...source} />
        </BulkTaskProvider>
      </div>
    </Modal>
  );
}

function Tabs({ sourceListId, sourceWatchlistId, isCollection }: BulkSource) {
  const { t } = useTranslation();
  // The source decides only the tab at the start; afterwards the user's choice holds.
  const [tab, setTab] = useState<'collection' | 'watchlist'>(sourceWatchlistId ? 'watchlist' : 'collection');
  // Kept above the forms, so it survives a switch to the watchlist tab and back, while a list
  // chosen within a form is lost as that form unmounts. An empty answer from the button group is
  // ignored, so one operation stays chosen.
  const [operation, setOperation] = useState<'add' | 'remove' | 'move'>('add');
  // Undefined both hides the move button and keeps its form from being drawn. A sourceListId
  // without isCollection, for instance, leaves just adding and removing.
  const movesFrom = isCollection ? sourceListId : undefined;
  return (
    <>
      <SegmentedTabs
        options={[
          { value: 'collection', label: t('common.collection'), icon: 'cards-outline' },
          { value: 'watchlist', label: t('screens:user.watchlist'), icon: 'star-outline' },
        ]}
        value={tab}
        onChange={setTab}
      />
      {tab === 'watchlist' ? (
        <WatchlistTab sourceWatchlistId={sourceWatchlistId} />
      ) : (
        <>
          <ToggleButtonGroup
            accessibilityLabel={t('components.bulkEditModal.operation')}
            fullWidth
            equalWidth
            options={[
              { value: 'add', label: t('buttons.add') },
              { value: 'remove', label: t('buttons.remove') },
              { value: 'move', label: t('components.bulkEditModal.opMove'), hidden: !movesFrom },
            ]}
            value={operation}
            onChange={(chosen) => chosen && setOperation(chosen)}
          />
          {operation === 'add' && <AddToList />}
          {operation === 'remove' && <RemoveFromList sourceListId={sourceListId} />}
          {operation === 'move' && movesFrom && <MoveToList sourceListId={movesFrom} />}
        </>
      )}
    </>
  );
}
