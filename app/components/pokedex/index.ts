import { lazySheet } from '@app/components/ui/lazySheet';
import { pokedexFilterSheetRequest } from '@app/lib/sheets/pokedexFilter';

/** Stands once beside the tabs for every Pokédex that is open in one of them. */
export const PokedexFilterSheetHost = lazySheet(
  pokedexFilterSheetRequest,
  () => import('./PokedexFilterSheet'),
);
