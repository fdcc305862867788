import {
  CATEGORY_IDS,
  type CategoryId,
  type ChangeRange,
  type DataManifest,
  type ManifestCategory,
  type ManifestFileEntry,
  type ManifestFileType,
} from '@formats/cardData';
import { keyValueStore } from '@platform/keyValue';
import { APP_SCHEMA_VERSIONS } from './schemaVersions';

export type { ChangeRange, DataManifest, ManifestCategory, ManifestFileEntry, ManifestFileType };
void CATEGORY_IDS;

export const MANIFEST_KEY = 'catalog.manifest';

const storage = keyValueStore();
let held: DataManifest | null | undefined;

/** The last good copy, or null when there has never been one. */
export function getManifest(): DataManifest | null {
  held ??= null;
  return held;
}

export function setManifest(manifest: DataManifest): void {
  held = manifest;
  const text = JSON.stringify(manifest);
  if (storage.getText(MANIFEST_KEY) !== text) storage.set(MANIFEST_KEY, text);
}

export const getManifestCategory = (category: CategoryId): ManifestCategory | null =>
  getManifest()?.categories.find(({ categoryId }) => categoryId === category) ?? null;

function newest(category: CategoryId, type: ManifestFileType, highest: number): ManifestFileEntry | null {
  const files = getManifestCategory(category)?.files ?? [];
  return files
    .filter(({ fileType, schemaVersion }) => fileType === type && schemaVersion <= highest)
    .reduce<ManifestFileEntry | null>(
      (best, file) => (best && best.schemaVersion >= file.schemaVersion ? best : file),
      null,
    );
}

/** The newest file that this app can read. */
export const getFileEntry = (category: CategoryId, type: ManifestFileType): ManifestFileEntry | null =>
  newest(category, type, APP_SCHEMA_VERSIONS[type]);

/** The newest file, whether or not this app can read it. */
export const getNewestFileEntry = (category: CategoryId, type: ManifestFileType): ManifestFileEntry | null =>
  newest(category, type, Infinity);

export type FileUrl = Pick<ManifestFileEntry, 'publicUrl' | 'versionLabel' | 'builtAt'>;

export function getFileUrl(category: CategoryId, type: ManifestFileType): FileUrl | null {
  const entry = getFileEntry(category, type);
  return entry && { publicUrl: entry.publicUrl, versionLabel: entry.versionLabel, builtAt: entry.builtAt };
}

export const getCurrentVersionLabel = (category: CategoryId, type: ManifestFileType): string | null =>
  getFileEntry(category, type)?.versionLabel ?? null;

/** Whether newer cards exist that only a newer app can read. */
export function isCatalogUpdateRequired(category: CategoryId): boolean {
  const newestFile = getNewestFileEntry(category, 'catalog');
  const usable = getFileEntry(category, 'catalog');
  return Boolean(
    newestFile && usable && newestFile.schemaVersion > usable.schemaVersion && !usable.generated,
  );
}
