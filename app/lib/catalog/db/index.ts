/**
 * The way to `catalog.db`: a reader for every screen, a writer for installs and updates, and one lock that lets them
 * write one after the other.
 */
export {
  closeCatalogDb,
  deleteCatalogDb,
  getCatalogGeneration,
  getReaderDb,
  getWriterDb,
  isCatalogResetting,
  onBeforeCatalogClose,
  onCatalogRepaired,
  recoverCorruptCatalog,
  shrinkWriterCacheHandle,
  WRITER_CACHE_IMPORT_KB,
} from './connections';
export { DB_NAME } from './schema';
export { isCatalogCorruption } from './damage';
export { readSyncState, writeSyncState } from './syncState';
export { withWriteLock } from './writeLock';
