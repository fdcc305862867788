import { useEffect, useRef } from 'react';
import { windowIds } from '@app/lib/catalog/hooks';
import { useStable } from './useStable';

/** In sight, until the list has told what is. */
const FIRST_ITEMS = { first: 0, last: 11 };
const NOTHING = { first: 0, last: -1 };
/**
 * Rows that have gone by within this time were too fast for anyone to look at. Their records and pictures would slow
 * the list down, and keep those waiting that it comes to rest at.
 */
const GLANCE = 80;

/**
 * Asks for the full records of what is in sight and of what comes next. Returns what to tell of the rows that are seen;
 * nothing renders for it.
 */
export function useVisibleRows(
  ids: readonly string[],
  columns: number,
  requestRows: (ids: readonly string[]) => void,
): (first: number, last: number) => void {
  const seen = useRef(FIRST_ITEMS);
  const asked = useRef(NOTHING);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const request = useStable(() => {
    const last = Math.min(seen.current.last, ids.length - 1);
    const first = Math.max(0, last - (seen.current.last - seen.current.first));
    const wanted = windowIds(ids, first, last);
    asked.current = { first, last: first + wanted.length - 1 };
    requestRows(wanted);
  });
  /** New records draw the list anew, so they come by the screenful and not by the row. */
  const requestNext = useStable(() => {
    const { first, last } = seen.current;
    const next = Math.min(last + (last - first), ids.length - 1);
    if (first < asked.current.first || next > asked.current.last) request();
  });
  useEffect(request, [request, ids, requestRows]);
  useEffect(() => () => clearTimeout(timer.current), []);

  return (firstRow, lastRow) => {
    seen.current = { first: firstRow * columns, last: (lastRow + 1) * columns - 1 };
    clearTimeout(timer.current);
    timer.current = setTimeout(requestNext, GLANCE);
  };
}
