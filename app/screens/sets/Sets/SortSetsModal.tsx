/*
 * Lets the user pick the order of the sets. The current order comes from the list slice of the
 * store, SortButton shows it by an icon and a colour, and FIELDS gives the choices that it offers.
 * A choice goes back to the store as a dispatched saveSortOrderSets. The component keeps no state
 * of its own, so the button changes when the store does.
 */
import { saveSortOrderSets } from '@app/actions/collectionActions';
import type { GlyphName } from '@app/components/ui/Icon';
import type { SortField } from '@app/components/ui/SortDialog';
import { SortButton } from '@app/components/ui/SortDialog/SortButton';
import type { SetSortOrder } from '@app/store/slices/list';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

/**
 * The Record type demands an icon for each SetSortOrder, so a new order doesn't compile until it
 * has one here.
 */
const ICONS: Readonly<Record<SetSortOrder, GlyphName>> = {
  grouped: 'sort',
  nameasc: 'sort-alphabetical-ascending',
  namedesc: 'sort-alphabetical-descending',
  cardtotalasc: 'sort-numeric-ascending',
  cardtotaldesc: 'sort-numeric-descending',
  dateasc: 'sort-calendar-ascending',
  datedesc: 'sort-calendar-descending',
};

/**
 * Each choice pairs the name of a text with the order that it stores. Unlike ICONS, this list
 * isn't checked for completeness: an order left out still compiles, but isn't offered.
 */
const FIELDS: readonly SortField<SetSortOrder>[] = [
  { choices: [['groupedBySeries', 'grouped']] },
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
    label: 'releaseDate',
    choices: [
      ['new', 'datedesc'],
      ['old', 'dateasc'],
    ],
  },
];

/** The button that shows how the sets are ordered, and the dialog behind it. */
export function SortSetsModal() {
  const dispatch = useAppDispatch();
  const current = useAppState(({ listReducer }) => listReducer.sortOrderSets);
  // Just 'grouped' leaves the colour undefined; with 'nameasc', for example, the button gets
  // var(--primary-text).
  return (
    <SortButton
      icons={ICONS}
      color={current === 'grouped' ? undefined : 'var(--primary-text)'}
      fields={FIELDS}
      texts="components.sortSetsModal"
      value={current}
      onChoose={(order) => dispatch(saveSortOrderSets(order))}
    />
  );
}
