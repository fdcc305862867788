import { useEffect, useRef } from 'react';
import { windowIds } from '@app/lib/catalog/hooks';
import { useStable } from './useStable';

/** In sight, until the list has told what is. */
const FIRST_ITEMS = { first: 0, last: 11 };
/** A fast finger passes whole screens that nobody reads: their records would keep those waiting that it stops at. */
const PAUSE = 80;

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
    timer.current = undefined;
    const last = Math.min(seen.current.last, ids.length - 1);
    const first = Math.max(0, last - (seen.current.last - seen.current.first));
    requestRows(windowIds(ids, first, last));
  });
  useEffect(request, [request, ids, requestRows]);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      timer.current = undefined;
    },
    [],
  );

  return (firstRow, lastRow) => {
    seen.current = { first: firstRow * columns, last: (lastRow + 1) * columns - 1 };
    timer.current ??= setTimeout(request, PAUSE);
  };
}
