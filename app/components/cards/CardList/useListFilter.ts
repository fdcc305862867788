import { useMemo, useState } from 'react';
import { applyListFilter } from '@app/actions/collectionActions';
import type { CardFilter } from '@app/lib/cardFilter';
import { VALUE_GROUP, withValueRange } from '@app/lib/cardFilter/valueRange';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

const NO_FILTER: CardFilter = {};

interface Inputs {
  initialFilter?: CardFilter;
  /** Another value brings the initial filter back. */
  resetKey: unknown;
  pricesHidden: boolean;
}

/** The list's own filter, or the one that goes along from list to list. */
export function useListFilter({ initialFilter, resetKey, pricesHidden }: Inputs) {
  const dispatch = useAppDispatch();
  const isSticky = useAppState(({ listReducer }) => listReducer.filterSticky);
  const sticky = useAppState(({ listReducer }) => listReducer.stickyFilter) ?? NO_FILTER;

  const start = { filter: initialFilter ?? NO_FILTER, isInitial: initialFilter !== undefined };
  const [own, setOwn] = useState(start);
  const [seen, setSeen] = useState({ resetKey, isSticky });
  if (seen.resetKey !== resetKey || seen.isSticky !== isSticky) {
    setSeen({ resetKey, isSticky });
    if (seen.resetKey !== resetKey) setOwn(start);
    // Switching the sticky filter off leaves the shown cards as they are.
    else if (!isSticky && !own.isInitial) setOwn({ ...own, filter: sticky });
  }

  const inEffect = isSticky && !own.isInitial ? sticky : own.filter;
  const isPriced = VALUE_GROUP in inEffect;
  const isHidden = pricesHidden && isPriced;
  return {
    filter: useMemo(() => (isHidden ? withValueRange(inEffect, null) : inEffect), [inEffect, isHidden]),
    applyFilter(filter: CardFilter) {
      // A range that was set elsewhere outlives a change made where it can't be seen.
      const next = pricesHidden && isPriced ? { ...filter, [VALUE_GROUP]: inEffect[VALUE_GROUP]! } : filter;
      setOwn({ filter: next, isInitial: false });
      dispatch(applyListFilter(next));
    },
  };
}
