import { useEffect, useRef, type RefObject } from 'react';
import { windowIds, type ListRows } from '@app/lib/catalog/hooks';
import { useStable } from '@app/utils/useStable';

/** The items that count as visible until the list has told which ones are. */
const FIRST_ITEMS = { first: 0, last: 11 };
const NOTHING = { first: 0, last: -1 };
/** In screens: records are asked for this far to either side, once less than `LEAST_AROUND` is left on one. */
const AROUND = 4;
const LEAST_AROUND = 2;

/**
 * Asks for the full records of what is in sight and around it, so that a card has its record before it comes into sight
 * from either side. `onRowsSeen` is to be told of the rows in sight, and `seen` knows their cards; nothing renders for it.
 */
export function useVisibleRows(
  ids: readonly string[],
  columns: number,
  requestRows: RefObject<ListRows['requestRows'] | null>,
) {
  const seen = useRef(FIRST_ITEMS);
  const asked = useRef(NOTHING);

  const around = (screens: number) => {
    const screen = seen.current.last - seen.current.first + 1;
    const last = Math.min(seen.current.last, ids.length - 1);
    return {
      first: Math.max(0, last + 1 - screen * (screens + 1)),
      last: Math.min(ids.length - 1, last + screen * screens),
    };
  };
  const request = useStable(() => {
    const { first, last } = (asked.current = around(AROUND));
    requestRows.current?.(windowIds(ids, first, last, 0));
  });
  useEffect(request, [request, ids]);

  const onRowsSeen = useStable((firstRow: number, lastRow: number) => {
    seen.current = { first: firstRow * columns, last: (lastRow + 1) * columns - 1 };
    const { first, last } = around(LEAST_AROUND);
    if (first < asked.current.first || last > asked.current.last) request();
  });
  return { seen, onRowsSeen };
}
