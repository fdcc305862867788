/** What the card-data service offers for download, and up to when it publishes changes. */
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
