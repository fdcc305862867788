import { memo } from 'react';
import { saveSortOrderLists } from '@app/actions/collectionActions';
import type { GlyphName } from '@app/components/ui/Icon';
import type { SortField } from '@app/components/ui/SortDialog';
import { SortButton } from '@app/components/ui/SortDialog/SortButton';
import type { ListSortOrder } from '@app/store/slices/list';
import { useAppDispatch } from '@app/store/useAppState';

/** Dates ascend from the newest, so their icons look the other way. */
const ICONS: Readonly<Record<ListSortOrder, GlyphName>> = {
  nameasc: 'sort-alphabetical-ascending',
  namedesc: 'sort-alphabetical-descending',
  cardtotalasc: 'sort-numeric-ascending',
  cardtotaldesc: 'sort-numeric-descending',
  dateCreatedasc: 'sort-calendar-descending',
  dateCreateddesc: 'sort-calendar-ascending',
  dateUpdatedasc: 'sort-calendar-descending',
  dateUpdateddesc: 'sort-calendar-ascending',
};

const FIELDS: readonly SortField<ListSortOrder>[] = [
  {
    label: 'name',
    choices: [
      ['aToZ', 'nameasc'],
      ['zToA', 'namedesc'],
    ],
  },
  {
    label: 'totalCards',
    choices: [
      ['low', 'cardtotalasc'],
      ['high', 'cardtotaldesc'],
    ],
  },
  {
    label: 'createdDate',
    choices: [
      ['new', 'dateCreatedasc'],
      ['old', 'dateCreateddesc'],
    ],
  },
  {
    label: 'updatedDate',
    choices: [
      ['new', 'dateUpdatedasc'],
      ['old', 'dateUpdateddesc'],
    ],
  },
];

interface Props {
  /** The order in effect. */
  sortOrder: ListSortOrder;
  /** Told of a choice, which is kept for the whole app as well. */
  sendSortOrder?: (order: ListSortOrder) => void;
  iconSize?: number;
}

/** The button that tells in which order the user's lists stand, and the choice of another. */
export const SortListsModal = memo(function SortListsModal({ sortOrder, sendSortOrder, iconSize }: Props) {
  const dispatch = useAppDispatch();
  return (
    <SortButton
      icons={ICONS}
      size={iconSize || 28}
      fields={FIELDS}
      texts="components.sortListsModal"
      value={sortOrder}
      onChoose={(order) => {
        dispatch(saveSortOrderLists(order));
        sendSortOrder?.(order);
      }}
    />
  );
});
