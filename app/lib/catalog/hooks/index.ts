/**
 * How screens read the catalogue. What a hook has shown stays while it loads again after an install or an update, a
 * failure is reported and ends the loading, and answers that come too late are dropped.
 */
export { useItem, useItems, usePeekItem } from './items';
export { useListRows, type ListRows } from './lists';
export {
  useArtistCounts,
  useItemPrices,
  usePokemonItems,
  useSet,
  useSetItems,
  useSets,
  useSetsByIds,
} from './questions';
export { windowIds } from './rowWindow';
export { useSearch } from './search';
export * from './status';
export { refreshVariantTypes as reloadVariantTypes } from '../queries';
