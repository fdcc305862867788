/*
 * Shows the current sort order as an icon and opens a dialog to pick another. The fields on offer
 * depend on what the list holds: each entry of the table may carry a test against the list's
 * flags. A choice goes first to the list through sendOptions, then closes the dialog, and is then
 * dispatched to be saved.
 */
import { useState } from 'react';
import { saveSortFilterCards, saveSortOrderSealed } from '@app/actions/collectionActions';
import { Pressable } from '@app/components/ui/Pressable';
import { SortDialog, type SortField } from '@app/components/ui/SortDialog';
import { COMMUNITY_SORTS, type CardSortOrder } from '@app/lib/catalog/sortOrders';
import { useTranslation } from '@app/lib/i18n';
import type { CardListPreferences } from '@app/store/slices/list';
import { useAppDispatch } from '@app/store/useAppState';
import { logCommunitySort } from '@app/utils/analytics';
import controls from './controls.module.css';
import { SortIcon } from './SortIcon';

interface Props {
  /** With the order that is in effect. */
  sortFilterCards: CardListPreferences;
  sendOptions: (options: CardListPreferences) => void;
  /** The list holds sealed products. */
  sealed?: boolean;
  hidePrice?: boolean;
  hideDate?: boolean;
  size?: number;
}

interface Field extends SortField<CardSortOrder> {
  /**
   * A field without this test is offered for all lists.
   */
  isShown?: (list: Pick<Props, 'sealed' | 'hidePrice' | 'hideDate'>) => boolean;
}

/**
 * Used for fields that are left out of lists of sealed products. Such a list keeps name, value,
 * collected and watched, the value only if prices aren't hidden.
 */
const ofCards = ({ sealed }: Pick<Props, 'sealed'>) => !sealed;

/**
 * The order here is the order in the dialog. The second string of a choice is the sort order
 * itself, and SortIcon splits it into topic and direction by its ending, so a new one should end
 * in asc or desc and have a matching topic there.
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
    // Either flag is enough to drop the release date: sealed products never offer it, and a list
    // of cards can switch it off alone.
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
  },
  {
    label: 'watched',
    choices: [
      ['least', 'watchedasc'],
      ['most', 'watcheddesc'],
    ],
  },
];

/** The button that tells a list's order, and the choice of another. */
export function SortCardsModal({ sortFilterCards, sendOptions, size, ...list }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const [open, setOpen] = useState(false);
  const title = t(`components.sortCardsModal.${list.sealed ? 'titleSealed' : 'title'}`);

  const choose = (sortOrder: CardSortOrder) => {
    if (sortOrder in COMMUNITY_SORTS) logCommunitySort(sortOrder);
    // A copy with only the order replaced, so the other preferences of the list survive the
    // choice.
    const options = { ...sortFilterCards, sortOrder };
    sendOptions(options);
    setOpen(false);
    // Sealed lists save the order alone, through an action of their own, so sorting them leaves
    // the saved preferences for cards as they were. Other lists save the whole set of options.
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
      <SortDialog
        visible={open}
        onDismiss={() => setOpen(false)}
        title={title}
        fields={FIELDS.filter(({ isShown }) => isShown?.(list) ?? true)}
        texts="components.sortCardsModal"
        value={sortFilterCards.sortOrder}
        onChoose={choose}
      />
    </>
  );
}
