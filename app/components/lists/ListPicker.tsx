/** Where a card goes: one of the user's lists, or a new one made on the spot. */
import { Fragment, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { createList, setSelectedListId } from '@app/actions/collectionActions';
import { ListFormModal } from '@app/components/lists/ListForm';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import type { ListSortOrder } from '@app/store/slices/list';
import { nextTempId } from '@app/store/sync/pending';
import { useListTotals } from '@app/lib/userData/hooks';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { logCollectionCreated } from '@app/utils/analytics';
import styles from './ListPicker.module.css';
import {
  ListCreateRow,
  ListPickerCaption,
  ListPickerCard,
  ListPickerRow,
  ListRowDivider,
} from './ListPickerParts';
import { SortListsModal } from './ListSort';
import { useSortedLists } from './useSortedLists';

interface Choice {
  /** The picker closes, whatever the reason. */
  onHide: () => void;
  /** Without it, the chosen list becomes the one that the whole app adds to. */
  onSelect?: (listId: string) => void;
  /** The list that is marked. */
  selectedListId?: string;
  /** How many copies of the card each list has already. */
  holdingCounts?: ReadonlyMap<string, number>;
  /** Told of a list that was made here, after `onSelect`. */
  onCreate?: (listId: string) => void;
}

interface Props extends Choice {
  visible: boolean;
  title?: string;
}

export function ListPickerModal({ visible, title, ...choice }: Props) {
  const { t } = useTranslation();
  const kept = useAppState(({ listReducer }) => listReducer.sortOrderLists);
  // The saved order only seeds this state. Later choices arrive through `onSort`, and the state
  // sits here rather than in `Lists`, because `Lists` loses its own state each time the picker
  // closes.
  const [sortOrder, setSortOrder] = useState(kept);
  return (
    <ListFormModal
      visible={visible}
      onDismiss={choice.onHide}
      showCloseButton
      title={title ?? t('components.listPickerModal.title')}
      className={styles.panel}
      contentClassName={styles.content}
    >
      <Lists {...choice} sortOrder={sortOrder} onSort={setSortOrder} />
    </ListFormModal>
  );
}

interface ListsProps extends Choice {
  sortOrder: ListSortOrder;
  onSort: (order: ListSortOrder) => void;
}

/** Begins anew each time the picker opens. */
function Lists({ sortOrder, onSort, onHide, onSelect, selectedListId, holdingCounts, onCreate }: ListsProps) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const current = useAppState(({ listReducer }) => listReducer.selectedListId);
  const lists = useSortedLists(sortOrder);
  const totals = useListTotals();
  // An explicit `selectedListId` wins. With `onSelect` but no id nothing is marked, since the
  // choice then doesn't touch the app-wide list; only without both does `current` get the mark.
  const marked = selectedListId ?? (onSelect ? undefined : current);

  const [creating, setCreating] = useState(false);
  const [name, setName] = useState('');
  const [error, setError] = useState<'' | 'required' | 'unique'>('');
  // Opening, typing and cancelling all pass through here, so a keystroke clears the error of the
  // last attempt, and opening or cancelling empties the name.
  const edit = (open: boolean, text = '') => {
    setCreating(open);
    setName(text);
    setError('');
  };

  // Somebody without a list has nothing else to do here.
  const isEmpty = lists.length === 0;
  // Starts as false, so that a first render without lists already counts as a change and opens the
  // field.
  const [wasEmpty, setWasEmpty] = useState(false);
  // State is set during the render here, which React answers by rendering again at once. The
  // comparison ends that: after `setWasEmpty` both values agree. Because only a change counts,
  // cancelling while there are still no lists leaves the field closed.
  if (isEmpty !== wasEmpty) {
    setWasEmpty(isEmpty);
    if (isEmpty) setCreating(true);
  }

  const choose = (id: string) => {
    if (onSelect) onSelect(id);
    else dispatch(setSelectedListId(id));
  };

  // Validates, then makes the list, chooses it and closes. Each refusal returns before anything is
  // dispatched, so the picker stays open with the typed name.
  function create() {
    const wanted = name.trim();
    // Names are compared without regard to case or to spaces around the new one: typing " Trades "
    // is refused when "trades" exists.
    const isSame = (list: { name: string }) => list.name.toLowerCase() === wanted.toLowerCase();
    if (!wanted) return setError('required');
    if (lists.some(isSame)) return setError('unique');
    if (!onlineOrRefuse()) return;
    // The temporary id lets the new list be chosen and reported right away, without waiting for an
    // answer from the backend.
    const id = nextTempId();
    dispatch(createList({ id, name: wanted }));
    choose(id);
    onCreate?.(id);
    logCollectionCreated();
    onHide();
  }

  return (
    <>
      <ListPickerCaption
        label={t('common.lists')}
        sortControl={
          lists.length > 1 && <SortListsModal sortOrder={sortOrder} sendSortOrder={onSort} iconSize={24} />
        }
      />
      <ListPickerCard>
        <ListCreateRow
          creating={creating}
          onStart={() => edit(true)}
          name={name}
          onChangeName={(text) => edit(true, text)}
          error={error}
          onSubmit={create}
          onCancel={() => edit(false)}
        />
        {isEmpty && (
          <>
            <ListRowDivider />
            <CustomText as="p" variant="bodySmall" className={styles.empty}>
              {t('components.collectionModalScanner.noLists')}
            </CustomText>
          </>
        )}
        <div {...useFirstTapForKeyboard()} className={styles.rows}>
          {lists.map((list) => (
            <Fragment key={list.id}>
              <ListRowDivider />
              <ListPickerRow
                testID={`list-picker-row-${list.id}`}
                name={list.name}
                image={list.image}
                count={totals.get(list.id) ?? 0}
                holding={holdingCounts?.get(list.id)}
                selected={list.id === marked}
                onPress={() => {
                  choose(list.id);
                  onHide();
                }}
              />
            </Fragment>
          ))}
        </div>
      </ListPickerCard>
    </>
  );
}

/** While the keyboard is open, the first tap beside the field only closes it, and chooses no list. */
function useFirstTapForKeyboard() {
  const wasTyping = useRef(false);
  return {
    onTouchMove: keyboard.dismiss,
    // Read as the pointer goes down, since the keyboard may already have closed by the time the
    // click comes.
    onPointerDownCapture: () => void (wasTyping.current = keyboard.height > 0),
    onClickCapture(event: { stopPropagation(): void }) {
      // Without an open keyboard the click passes. At a keyboard height of 300 it is swallowed
      // below, and the next tap, which finds 0, reaches its row.
      if (!wasTyping.current) return;
      wasTyping.current = false;
      // Stopping the click in the capture phase keeps it from the rows inside.
      event.stopPropagation();
      keyboard.dismiss();
    },
  };
}
