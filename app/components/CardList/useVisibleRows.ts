import { useEffect, useRef } from 'react';
import { windowIds } from '@app/lib/catalog/hooks';
import { useStable } from './useStable';

/** In sight, until the list has told what is. */
const FIRST_ITEMS = { first: 0, last: 11 };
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
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const request = useStable(() => {
    const last = Math.min(seen.current.last, ids.length - 1);
    const first = Math.max(0, last - (seen.current.last - seen.current.first));
    requestRows(windowIds(ids, first, last));
  });
  useEffect(request, [request, ids, requestRows]);
  useEffect(() => () => clearTimeout(timer.current), []);

  return (firstRow, lastRow) => {
    seen.current = { first: firstRow * columns, last: (lastRow + 1) * columns - 1 };
    clearTimeout(timer.current);
    timer.current = setTimeout(request, GLANCE);
  };
}
