/** The hashes by which the scanner recognises the cards of a category: kept on the device and up to date. */
export { clearHash, getHashLabel, hasHashBlob, readHashJson } from './hashSnapshotStorage';
export { loadCategoryHashes, type HashLoadResult } from './loadCategoryHashes';
export type { HashEntry } from './loadHashSnapshot';
export { refreshHashIfNeeded } from './refreshHash';
