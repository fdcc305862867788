/*
 * Shows the current sort order as a button and opens a dialog of radio choices built from the
 * `FIELDS` table. The table decides which fields a list offers; `choose` then passes the picked
 * order to the owner, closes the dialog and saves the order through the store. The dialog keeps no
 * order of its own: the mark follows `sortFilterCards`, so it moves once the owner passes new
 * preferences down.
 */
import { useId, useState } from 'react';
import { saveSortFilterCards, saveSortOrderSealed } from '@app/actions/collectionActions';
import { Divider } from '@app/components/placeholders';
import { MaterialDesignIcons } from '@app/components/Icon';
import { dialogStyles, Modal } from '@app/components/Modal';
import { Pressable } from '@app/components/Pressable';
import { CustomText } from '@app/components/Text';
import { COMMUNITY_ENABLED } from '@app/config/features';
import { COMMUNITY_SORTS, type CardSortOrder } from '@app/lib/catalog/sortOrders';
import { useTranslation } from '@app/lib/i18n';
import type { CardListPreferences } from '@app/store/slices/list';
import { useAppDispatch } from '@app/store/useAppState';
import { logCommunitySort } from '@app/utils/analytics';
import { classNames } from '@app/utils/classNames';
import controls from './controls.module.css';
import { SortIcon } from './SortIcon';
import styles from './SortCardsModal.module.css';

interface Props {
  /** With the order that is in effect. */
  sortFilterCards: CardListPreferences;
  /**
   * Gets the full preferences, with only `sortOrder` replaced.
   */
  sendOptions: (options: CardListPreferences) => void;
  /** The list holds sealed products. */
  sealed?: boolean;
  /**
   * These flags and `sealed` reach the component gathered as `list`, which is what `isShown` is
   * asked with.
   */
  hidePrice?: boolean;
  hideDate?: boolean;
  size?: number;
}

/**
 * `label` and the first entry of a choice are the ends of translation keys; the second entry is
 * the order that is sent and saved.
 */
interface Field {
  label: string;
  choices: readonly (readonly [text: string, order: CardSortOrder])[];
  /**
   * Left out, the field is offered in each list.
   */
  isShown?: (list: Pick<Props, 'sealed' | 'hidePrice' | 'hideDate'>) => boolean;
}

const ofCards = ({ sealed }: Pick<Props, 'sealed'>) => !sealed;

/**
 * Drawn from top to bottom as listed. Labels have to differ, and so do the orders within a field,
 * since React uses them as keys. A sealed list with prices and without community sorts is left
 * with two fields, name and value.
 */
const FIELDS: readonly Field[] = [
  {
    label: 'name',
    choices: [
      ['aToZ', 'nameasc'],
      ['zToA', 'namedesc'],
    ],
  },
  {
    label: 'cardNumber',
    choices: [
      ['low', 'cardasc'],
      ['high', 'carddesc'],
    ],
    isShown: ofCards,
  },
  {
    label: 'dexNumber',
    choices: [
      ['low', 'dexasc'],
      ['high', 'dexdesc'],
    ],
    isShown: ofCards,
  },
  {
    label: 'rarity',
    choices: [
      ['low', 'rarityasc'],
      ['high', 'raritydesc'],
    ],
    isShown: ofCards,
  },
  {
    label: 'releaseDate',
    choices: [
      ['new', 'datedesc'],
      ['old', 'dateasc'],
    ],
    isShown: ({ sealed, hideDate }) => !sealed && !hideDate,
  },
  {
    label: 'value',
    choices: [
      ['low', 'priceasc'],
      ['high', 'pricedesc'],
    ],
    isShown: ({ hidePrice }) => !hidePrice,
  },
  {
    label: 'collected',
    choices: [
      ['least', 'collectedasc'],
      ['most', 'collecteddesc'],
    ],
    isShown: () => COMMUNITY_ENABLED,
  },
  {
    label: 'watched',
    choices: [
      ['least', 'watchedasc'],
      ['most', 'watcheddesc'],
    ],
    isShown: () => COMMUNITY_ENABLED,
  },
];

/** The button that tells a list's order, and the choice of another. */
export function SortCardsModal({ sortFilterCards, sendOptions, size, ...list }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const titleId = useId();
  const [open, setOpen] = useState(false);
  const text = (key: string) => t(`components.sortCardsModal.${key}`);
  const title = text(list.sealed ? 'titleSealed' : 'title');

  const choose = (sortOrder: CardSortOrder) => {
    // The table of community sorts is asked by key, so an order counts as one as soon as it's
    // listed there.
    if (sortOrder in COMMUNITY_SORTS) logCommunitySort(sortOrder);
    const options = { ...sortFilterCards, sortOrder };
    // The owner hears of the order first, through a copy, so the preferences it passed in stay
    // unchanged. Picking the order already in effect runs through the same steps.
    sendOptions(options);
    setOpen(false);
    // Sealed lists save the order alone; card lists save the whole preferences, including whatever
    // else `sortFilterCards` holds.
    dispatch(list.sealed ? saveSortOrderSealed(sortOrder) : saveSortFilterCards(options));
  };

  return (
    <>
      <Pressable
        accessibilityLabel={title}
        aria-haspopup="dialog"
        className={controls.button}
        onPress={() => setOpen(true)}
      >
        <SortIcon sortOrder={sortFilterCards.sortOrder} size={size} />
      </Pressable>
      <Modal
        visible={open}
        onDismiss={() => setOpen(false)}
        aria-labelledby={titleId}
        showCloseButton
        scrollable
      >
        <CustomText as="h2" id={titleId} className={classNames(dialogStyles.title, styles.title)}>
          {title}
        </CustomText>
        <div role="radiogroup" aria-labelledby={titleId} className={styles.fields}>
          {FIELDS.filter(({ isShown }) => isShown?.(list) ?? true).map(({ label, choices }, place) => (
            <div key={label} role="presentation" className={styles.field}>
              {place > 0 && <Divider className={styles.line} />}
              <CustomText numberOfLines={1} className={styles.label} aria-hidden>
                {text(label)}
              </CustomText>
              {choices.map(([name, order]) => (
                <Pressable
                  key={order}
                  role="radio"
                  aria-checked={order === sortFilterCards.sortOrder}
                  accessibilityLabel={t('a11y.sortOption', { field: text(label), order: text(name) })}
                  className={styles.choice}
                  onPress={() => choose(order)}
                >
                  <MaterialDesignIcons name="arrow-down" size={16} />
                  {text(name)}
                </Pressable>
              ))}
            </div>
          ))}
        </div>
      </Modal>
    </>
  );
}
