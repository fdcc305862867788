/** The interface between the analyses' screens and their tabs. */
import type { Region } from '@app/lib/catalog/regions';
import type { DisplayCurrency } from '@app/lib/currency';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import type { GradeTarget } from './grading';
import type { AnalyticsSummary, GradingFilter, ProductFilter } from './scope';

/** Where a tapped bucket or row leads. */
export type AnalyticsLink =
  | { to: 'set'; setId: number }
  | { to: 'pokemon'; dexId: string }
  | { to: 'list'; listId: string }
  | { to: 'pokedex' }
  | { to: 'artist'; artist: string }
  | { to: 'type'; type: string };

export const LIST_WINDOWS = ['7d', '30d', '3m'] as const;
export type ListWindow = (typeof LIST_WINDOWS)[number];

export const SET_ORDERS = ['closest', 'cheapest'] as const;
export type SetOrder = (typeof SET_ORDERS)[number];

/** A whole list, of which a tab shows the first rows. */
type AnalyticsListRequest =
  | { kind: 'movers'; window?: ListWindow }
  | { kind: 'topHoldings'; product?: 'cards' | 'sealed' }
  | { kind: 'duplicates' }
  | { kind: 'unpriced' }
  | { kind: 'sets'; sort?: SetOrder }
  | { kind: 'missing'; setId: number; setName?: string }
  | { kind: 'buys' }
  | { kind: 'gradeCandidates'; target?: GradeTarget };

export type AnalyticsListKind = AnalyticsListRequest['kind'];

/** The list together with what the screen that asks for it looks at. */
export interface AnalyticsListParams {
  kind: AnalyticsListKind;
  listId?: string;
  region?: Region;
  product?: 'cards' | 'sealed';
  grading?: 'ungraded' | 'graded';
  setId?: number;
  /** Shown until the catalogue has said what the set is called. */
  setName?: string;
  sort?: SetOrder;
  window?: ListWindow;
  target?: GradeTarget;
  watchlistId?: string;
  allWatchlists?: boolean;
}

export interface AnalyticsTabProps {
  /** The rows of the list, region, product and grading that the user has chosen. */
  rows: readonly AnalyticsRow[];
  /** They take in all copies and prices that are on the device. */
  isSettled: boolean;
  summary: AnalyticsSummary;
  /** Null for all lists. */
  listId: string | null;
  /** Null for all regions. */
  region: Region | null;
  product: ProductFilter;
  grading: GradingFilter;
  heldRegions: readonly Region[];
  listNames: ReadonlyMap<string, string>;
  currency: DisplayCurrency;
  /** The user has hidden what the whole collection is worth. */
  hideValues: boolean;
  openList: (request: AnalyticsListRequest) => void;
  /** Opens one of the items; the others can be leafed through. */
  openCard: (ids: readonly string[], index: number) => void;
  openLink: (link: AnalyticsLink) => void;
}
