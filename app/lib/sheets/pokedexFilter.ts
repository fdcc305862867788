/** The Pokédex opens its filter sheet by this request; the sheet works from what it carries. */
import type { PokedexFilters } from '@app/lib/pokedex/filter';
import { createSheetRequestStore, type SheetRequest } from './sheetRequest';

export interface PokedexFilterPayload {
  owner: unknown;
  /** The filters that the sheet starts from. */
  filters: PokedexFilters;
  /** How many species the screen would show with other filters. */
  countFor: (filters: PokedexFilters) => number;
  onApply: (filters: PokedexFilters) => void;
}

export type PokedexFilterSheetRequest = SheetRequest<PokedexFilterPayload>;

export const pokedexFilterSheetRequest = createSheetRequestStore<PokedexFilterPayload>();

export const openPokedexFilterSheet = pokedexFilterSheetRequest.open;
export const closePokedexFilterSheet = pokedexFilterSheetRequest.close;
export const updatePokedexFilterSheet = pokedexFilterSheetRequest.update;
