/**
 * The manifest of the card-data service: the files that it offers for download, and up to when it publishes changes.
 */
export type {
  ChangeRange,
  DataManifest,
  ManifestCategory,
  ManifestFileEntry,
  ManifestFileType,
} from '@formats/cardData';
export * from './missing';
export * from './parse';
export * from './refresh';
export * from './schemaVersions';
export * from './store';
