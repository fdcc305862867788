/** Any card list can open the one filter sheet. The sheet works from what the request carries, and from nothing else. */
import type { CardFilter, FilterMembership, ListKeys } from '@app/lib/cardFilter';
import type { DisplayCurrency } from '@app/lib/currency';
import { createSheetRequestStore, type SheetRequest } from '@app/lib/sheets/sheetRequest';

/** Prices in US dollars that replace the catalogue's; null while they are on their way. */
export type PriceOverride = ReadonlyMap<string, number | null> | null | undefined;

export interface FilterSheetPayload {
  /** The button that opened it. */
  owner: unknown;
  /** The list's items without its filter, but within its search. */
  ids: readonly string[];
  keys: ListKeys;
  membership: FilterMembership;
  /** The filter that the sheet starts from. */
  filter: CardFilter;
  /** How many items the list would show with another filter. */
  countFor: (filter: CardFilter) => number;
  onApply: (filter: CardFilter) => void;
  currency?: DisplayCurrency;
  priceOverride?: PriceOverride;
}

export type FilterSheetRequest = SheetRequest<FilterSheetPayload>;

const requests = createSheetRequestStore<FilterSheetPayload>();

export const openFilterSheet = requests.open;
export const updateFilterSheet = requests.update;
export const closeFilterSheet = requests.close;
export const getFilterSheetRequest = requests.get;
export const subscribeFilterSheet = requests.subscribe;
export const useFilterSheetRequest = requests.useRequest;
