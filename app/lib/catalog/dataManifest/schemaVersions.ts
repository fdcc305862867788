import { FILE_SCHEMA_VERSIONS, type ManifestFileType } from '@formats/cardData';

/** The newest version of each kind of file that this app can read. */
export const APP_SCHEMA_VERSIONS: Readonly<Record<ManifestFileType, number>> = FILE_SCHEMA_VERSIONS;

export const CATALOG_SCHEMA_VERSION = APP_SCHEMA_VERSIONS.catalog;
export const VALUES_SCHEMA_VERSION = APP_SCHEMA_VERSIONS.values;
export const HASH_SCHEMA_VERSION = APP_SCHEMA_VERSIONS.hash;
export const MARKET_INDEX_SCHEMA_VERSION = APP_SCHEMA_VERSIONS['market-index'];
export const SET_INDEX_SCHEMA_VERSION = APP_SCHEMA_VERSIONS['set-index'];
