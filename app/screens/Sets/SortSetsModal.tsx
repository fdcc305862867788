/*
 * Lets the user choose how the sets are ordered, through a button and a dialog of radio options.
 * The current order is read from the store, so the button's icon, its colour and the checked radio
 * cannot disagree. A press on an option dispatches the new order and closes the dialog; only
 * whether the dialog is open is kept here. The options are drawn from one table of fields, apart
 * from the grouped order, which stands alone above them.
 */
import { Fragment, useState } from 'react';
import { saveSortOrderSets } from '@app/actions/collectionActions';
import { MaterialDesignIcons, type GlyphName } from '@app/components/Icon';
import { IconButton } from '@app/components/IconButton';
import { dialogStyles, Modal } from '@app/components/Modal';
import { Pressable } from '@app/components/Pressable';
import { moveFocus } from '@app/components/roving';
import { CustomText } from '@app/components/Text';
import { useTranslation } from '@app/lib/i18n';
import type { SetSortOrder } from '@app/store/slices/list';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './SortSetsModal.module.css';

/**
 * The record type demands an icon for each order, so a new one does not compile until it has a
 * glyph here. `FIELDS` has no such check: an order left out there has no option in the dialog.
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

interface Field {
  /**
   * Also the React key of the field's block, so no two fields may share a label.
   */
  label: string;
  options: readonly { order: SetSortOrder; label: string }[];
}

/** By the keys of their texts. */
const FIELDS: readonly Field[] = [
  {
    label: 'name',
    options: [
      { order: 'nameasc', label: 'aToZ' },
      { order: 'namedesc', label: 'zToA' },
    ],
  },
  {
    label: 'totalCards',
    options: [
      { order: 'cardtotalasc', label: 'low' },
      { order: 'cardtotaldesc', label: 'high' },
    ],
  },
  {
    label: 'releaseDate',
    options: [
      { order: 'datedesc', label: 'new' },
      { order: 'dateasc', label: 'old' },
    ],
  },
];

/** The button that shows how the sets are ordered, and the dialog behind it. */
export function SortSetsModal() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const current = useAppState(({ listReducer }) => listReducer.sortOrderSets);
  const [isOpen, setOpen] = useState(false);
  const text = (name: string) => t(`components.sortSetsModal.${name}`);
  const close = () => setOpen(false);

  // Visible texts such as that of `low` do not say which field they belong to, so `spoken` names
  // both: `cardtotalasc` is announced with the texts of `totalCards` and `low`. The grouped option
  // needs none. `|| undefined` leaves the data attribute out, as React would write `false` into it
  // as a text.
  const option = (order: SetSortOrder, label: string, spoken?: string) => (
    <Pressable
      role="radio"
      aria-checked={order === current}
      accessibilityLabel={spoken}
      className={styles.option}
      data-whole-row={order === 'grouped' || undefined}
      onPress={() => {
        dispatch(saveSortOrderSets(order));
        close();
      }}
    >
      {label}
      {order !== 'grouped' && <MaterialDesignIcons name="arrow-down" size={16} />}
    </Pressable>
  );

  // The fallback icon covers an order that is not in the table at run time, although the type
  // rules that out.
  return (
    <>
      <IconButton
        icon={ICONS[current] ?? 'sort'}
        color={current === 'grouped' ? undefined : 'var(--primary-text)'}
        accessibilityLabel={text('title')}
        aria-haspopup="dialog"
        onPress={() => setOpen(true)}
      />
      <Modal visible={isOpen} onDismiss={close} showCloseButton accessibilityLabel={text('title')}>
        <CustomText as="h2" variant="title" className={`${dialogStyles.title} ${styles.title}`}>
          {text('title')}
        </CustomText>
        <div
          role="radiogroup"
          aria-label={text('title')}
          className={styles.options}
          onKeyDown={(event) => moveFocus(event, '[role=radio]')}
        >
          {option('grouped', text('groupedBySeries'))}
          {FIELDS.map(({ label, options }) => (
            <Fragment key={label}>
              <hr className={styles.line} />
              <CustomText className={styles.label}>{text(label)}</CustomText>
              {options.map((one) => (
                <Fragment key={one.order}>
                  {option(
                    one.order,
                    text(one.label),
                    t('a11y.sortOption', { field: text(label), order: text(one.label) }),
                  )}
                </Fragment>
              ))}
            </Fragment>
          ))}
        </div>
      </Modal>
    </>
  );
}
