/*
 * Keeps the sort order of one list, with separate state for cards and for sealed products. The
 * store is read only for the first render and never subscribed to, so a choice made in another
 * list doesn't reorder this one.
 */
import { useState } from 'react';
import { RELEVANCE_ORDER, toSealedSortOrder, type CardSortOrder } from '@app/lib/catalog/sortOrders';
import { store } from '@app/store/handle';
import type { CardListPreferences } from '@app/store/slices/list';

interface Inputs {
  relevanceOrder?: boolean;
  sealedSort?: boolean;
  hideDateSort?: boolean;
  pricesHidden: boolean;
}

const DEFAULT_ORDER: CardSortOrder = 'cardasc';

/** Begins with the order chosen last anywhere; from then on each list has its own. */
export function useListOrder({ relevanceOrder, sealedSort, hideDateSort, pricesHidden }: Inputs) {
  const [cards, setCards] = useState<CardListPreferences>(() => {
    const { sortFilterCards } = store.getState().listReducer;
    return relevanceOrder ? { ...sortFilterCards, sortOrder: RELEVANCE_ORDER } : sortFilterCards;
  });
  const [sealed, setSealed] = useState(() => toSealedSortOrder(store.getState().listReducer.sortOrderSealed));

  const chosen = sealedSort ? sealed : cards.sortOrder;
  // An order that isn't offered is masked, not dropped: with `pricesHidden`, a chosen 'pricedesc'
  // comes out as 'cardasc', and applies again once prices may be shown.
  const isOffered =
    !(pricesHidden && chosen.startsWith('price')) && !(hideDateSort && chosen.startsWith('date'));
  const sortOrder = isOffered ? chosen : DEFAULT_ORDER;
  return {
    sortOrder,
    options: { ...cards, sortOrder },
    choose: (options: CardListPreferences) => (sealedSort ? setSealed(options.sortOrder) : setCards(options)),
  };
}
