/** Parses the route's parameters. A link may bring anything: values that aren't accepted count as absent. */
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { isGradeTarget, type GradeTarget } from '@app/lib/analytics/grading';
import type { GradingFilter, ProductFilter } from '@app/lib/analytics/scope';
import {
  LIST_WINDOWS,
  SET_ORDERS,
  type AnalyticsListKind,
  type AnalyticsListParams,
  type ListWindow,
  type SetOrder,
} from '@app/lib/analytics/types';
import { isRegion, type Region } from '@app/lib/catalog/regions';

/**
 * With the feature switched off, 'buys' is an unknown kind like any other, and a link to it gives
 * a null kind.
 */
const KINDS: readonly AnalyticsListKind[] = [
  ...(['movers', 'topHoldings', 'duplicates', 'unpriced', 'sets', 'missing', 'gradeCandidates'] as const),
  ...(COST_BASIS_SOLD_ENABLED ? (['buys'] as const) : []),
];

export interface ListRequest {
  /** Null when it names no list that there is. */
  kind: AnalyticsListKind | null;
  region: Region | null;
  product: ProductFilter;
  grading: GradingFilter;
  /**
   * Null for the list of sets and for an unknown kind, whatever the link says.
   */
  setId: number | null;
  setName: string | null;
  sort: SetOrder;
  window: ListWindow;
  target: GradeTarget;
  /** One watchlist, all watchlists (a null id), or the collection (null). */
  watchlists: { id: string | null } | null;
}

/**
 * Compares strictly and converts nothing, and returns the known value, which gives the result its
 * type.
 */
const oneOf = <Value>(values: readonly Value[], value: unknown): Value | undefined =>
  values.find((known) => known === value);

/**
 * An empty string counts as absent, like anything that isn't a string.
 */
const text = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

/**
 * Never rejects a request: each field falls back by itself, so one bad value doesn't cost the
 * others. The default covers a route opened without parameters.
 */
export function readRequest(params: Partial<Record<keyof AnalyticsListParams, unknown>> = {}): ListRequest {
  const kind = oneOf(KINDS, params.kind) ?? null;
  // Product and grading describe copies that someone has. For sets and missing cards they become
  // 'all', even if the link carries 'cards'.
  const isOfCopies = kind !== null && kind !== 'sets' && kind !== 'missing';
  const { setId, watchlistId } = params;
  // Number.isFinite doesn't convert, so '4' fails as NaN does. That is what makes the cast to
  // number below hold.
  const hasSet = kind !== null && kind !== 'sets' && Number.isFinite(setId);
  // The flag for all watchlists counts only if no id was given. An id that is present but
  // unusable, such as an empty string, doesn't widen the request to all watchlists; it falls back
  // to the collection.
  const isOfWatchlists =
    text(watchlistId) !== null || (watchlistId === undefined && params.allWatchlists === true);
  return {
    kind,
    region: isRegion(params.region) ? params.region : null,
    product: (isOfCopies && oneOf(['cards', 'sealed'] as const, params.product)) || 'all',
    grading: (isOfCopies && oneOf(['ungraded', 'graded'] as const, params.grading)) || 'all',
    setId: hasSet ? (setId as number) : null,
    setName: kind === 'missing' ? text(params.setName) : null,
    sort: oneOf(SET_ORDERS, params.sort) ?? 'closest',
    window: oneOf(LIST_WINDOWS, params.window) ?? '7d',
    target: isGradeTarget(params.target) ? params.target : 'psa10',
    watchlists: isOfWatchlists ? { id: text(watchlistId) } : null,
  };
}
