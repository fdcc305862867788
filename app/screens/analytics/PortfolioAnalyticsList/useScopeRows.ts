/*
 * Loads the user's rows and narrows them by region, then product, then grading. The narrowing is a
 * hook of its own, so that rows from elsewhere, such as watchlists, can go through the same
 * filters.
 */
import { useMemo } from 'react';
import { filterByGrading, filterByProduct, filterByRegion } from '@app/lib/analytics/scope';
import { useAnalyticsRows } from '@app/lib/userData/joinHooks';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import type { ListProps } from '.';
import type { Source } from './ListFrame';

type Rows = readonly AnalyticsRow[];
type Narrowing = Pick<ListProps, 'region' | 'product' | 'grading'>;

export interface ScopeRows extends Source {
  rows: Rows;
}

/**
 * A shared empty array for rows that are null.
 */
const NONE: Rows = [];

/** The rows that the list is narrowed to. */
export function useNarrowed(
  { rows, loading, error, reload }: Omit<Source, 'unavailable'> & { rows: Rows | null },
  { region, product, grading }: Narrowing,
): ScopeRows {
  const narrowed = useMemo(
    () => filterByGrading(filterByProduct(filterByRegion(rows ?? NONE, region), product), grading),
    [rows, region, product, grading],
  );
  // Judged by the rows before narrowing: filters that leave nothing make an empty list, not an
  // unavailable one.
  return { rows: narrowed, unavailable: rows === null, loading, error, reload };
}

/**
 * The list and the set already limit what is loaded; the remaining props are filtered afterwards.
 */
export const useScopeRows = ({ listId, setId, ...narrowing }: ListProps): ScopeRows =>
  useNarrowed(useAnalyticsRows(listId, { setId }), narrowing);
