/** What the card-data service offers for download, and up to when it publishes changes. */
export * from './schemaVersions';
export * from './store';
