import { useEffect, useEffectEvent, useRef } from 'react';
import { addRecentSearch } from '@app/actions/collectionActions';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useAppDispatch } from '@app/store/useAppState';
import { logSearch } from '@app/utils/analytics';
import { isCaughtUp } from './terms';

interface Search {
  query: string;
  committedQuery: string;
  found: number;
  category: CategoryId;
}

/** Searches are remembered when they led somewhere, and not with every letter. */
export function useSearchRecord({ query, committedQuery, found, category }: Search) {
  const dispatch = useAppDispatch();
  /** The last logged text, so that a search counts once however often its results are touched. */
  const logged = useRef('');
  /** The text was submitted before its results were there. */
  const awaited = useRef('');

  function record(term: string) {
    const key = `${category}:${term}`;
    if (key !== logged.current) logSearch(term);
    logged.current = key;
    dispatch(addRecentSearch(term));
  }

  function recordFound() {
    if (found > 0 && isCaughtUp(query, committedQuery)) record(committedQuery.trim());
  }

  const settle = useEffectEvent(() => {
    if (query === '') logged.current = '';
    const term = awaited.current;
    const isAnswered = committedQuery.trim() === term;
    // The text may have changed since it was submitted, even back to one whose results are shown already.
    if (query.trim() !== term || isAnswered) awaited.current = '';
    if (term && isAnswered) recordFound();
  });
  useEffect(() => settle(), [query, committedQuery, found]);

  return {
    /** The user has done something with the results. */
    engage: recordFound,
    /** The search key was pressed. */
    submit() {
      if (isCaughtUp(query, committedQuery)) recordFound();
      else awaited.current = query.trim();
    },
    /** A term was chosen, whatever it finds. */
    choose: record,
  };
}
