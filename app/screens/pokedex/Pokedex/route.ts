import {
  DEFAULT_FILTERS,
  POKEDEX_STATUSES,
  type PokedexFilters,
  type PokedexStatus,
} from '@app/lib/pokedex/filter';
import type { RouteParams } from '@app/navigation/routes';

/** The one filter that the screen was opened with, in place of all others; undefined without any. */
export function filtersOfRoute(params: RouteParams['Pokedex']): PokedexFilters | undefined {
  const { typeFilter, specialFilter, generationFilter } = params ?? {};
  if (!typeFilter && !specialFilter && !generationFilter) return undefined;
  const status = POKEDEX_STATUSES.includes(specialFilter as PokedexStatus)
    ? [specialFilter as PokedexStatus]
    : [];
  return {
    ...DEFAULT_FILTERS,
    types: typeFilter ? [typeFilter] : [],
    status,
    generations: generationFilter ? [Number(generationFilter)] : [],
  };
}
