import type {
  CategoryId,
  DataManifest,
  ManifestCategory,
  ManifestFileEntry,
  ManifestFileType,
} from '@formats/cardData';
import { keyValueStore } from '@platform/keyValue';
import { readStoredJson } from '@app/utils/storedJson';
import { toEpochMs } from '../service/timestamps';
import { parseManifestDocument } from './parse';
import { APP_SCHEMA_VERSIONS } from './schemaVersions';

export const MANIFEST_KEY = 'catalog.manifest';

const storage = keyValueStore();
let held: DataManifest | null | undefined;

/** The last valid manifest, or null when there has never been one. */
export function getManifest(): DataManifest | null {
  if (held === undefined) held = readStoredJson(MANIFEST_KEY, parseManifestDocument);
  return held;
}

export function setManifest(manifest: DataManifest): void {
  held = manifest;
  const text = JSON.stringify(manifest);
  if (storage.getText(MANIFEST_KEY) !== text) storage.set(MANIFEST_KEY, text);
}

export const getManifestCategory = (category: CategoryId): ManifestCategory | null =>
  getManifest()?.categories.find(({ categoryId }) => categoryId === category) ?? null;

/** The newest file of a type. Of equally new ones the first, since the service names the best first. */
export function newestFile(
  files: readonly ManifestFileEntry[],
  type: ManifestFileType,
  highestSchema: number,
): ManifestFileEntry | null {
  let newest: ManifestFileEntry | null = null;
  for (const file of files) {
    if (file.fileType !== type || file.schemaVersion > highestSchema) continue;
    if (!newest || file.schemaVersion > newest.schemaVersion) newest = file;
  }
  return newest;
}

const filesOf = (category: CategoryId) => getManifestCategory(category)?.files ?? [];

/** The newest file that this app can read. */
export const getFileEntry = (category: CategoryId, type: ManifestFileType): ManifestFileEntry | null =>
  newestFile(filesOf(category), type, APP_SCHEMA_VERSIONS[type]);

/** The newest file, whether or not this app can read it. */
export const getNewestFileEntry = (category: CategoryId, type: ManifestFileType): ManifestFileEntry | null =>
  newestFile(filesOf(category), type, Infinity);

type FileUrl = Pick<ManifestFileEntry, 'publicUrl' | 'versionLabel' | 'builtAt'>;

export function getFileUrl(category: CategoryId, type: ManifestFileType): FileUrl | null {
  const entry = getFileEntry(category, type);
  return entry && { publicUrl: entry.publicUrl, versionLabel: entry.versionLabel, builtAt: entry.builtAt };
}

export const getCurrentVersionLabel = (category: CategoryId, type: ManifestFileType): string | null =>
  getFileEntry(category, type)?.versionLabel ?? null;

/** Up to when a file holds all changes. A time that nobody can read would have it fetched again and again. */
export const completeUpTo = ({ sourceMaxUpdatedAt, builtAt }: ManifestFileEntry): string =>
  sourceMaxUpdatedAt !== null && toEpochMs(sourceMaxUpdatedAt) !== null ? sourceMaxUpdatedAt : builtAt;

/** Whether newer cards exist that only a newer app can read. */
export function isCatalogUpdateRequired(category: CategoryId): boolean {
  const newest = getNewestFileEntry(category, 'catalog');
  const usable = getFileEntry(category, 'catalog');
  return Boolean(newest && usable && newest.schemaVersion > usable.schemaVersion && !usable.generated);
}
