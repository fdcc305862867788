/** Everything that screens read from the catalogue. Each question is one message to the database, and takes no lock. */
export { asCategory, strings } from './columns';
export { conditionPricesOf, fetchItemRows, fetchListKeys, fetchPokemonItems, getItemsByIds } from './items';
export {
  getDexCollectedSpecies,
  getScannableIds,
  listArtistCounts,
  listCardRarities,
  listDistinctJsonValues,
  type ArtistCount,
  type ScannerFilter,
} from './overviews';
export {
  getItemPrices,
  getItemPrintingsByIds,
  getItemVariantsByIds,
  type ItemPrintings,
  type VariantPrice,
} from './printings';
export type { CatalogItem, CatalogListKey, CatalogSet, ConditionPrices, ProductType } from './records';
export { getSet, getSetCollectedCounts, getSetItemIds, getSetsByIds, listSetsByCategory } from './sets';
export { listVariantTypes, refreshVariantTypes } from './variants';
