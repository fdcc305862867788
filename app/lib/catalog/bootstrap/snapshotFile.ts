/** Fetches a category's snapshot and makes sure that it is one, before anything installed is touched. */
import type { CategoryId, ManifestFileEntry } from '@formats/cardData';
import {
  getFileEntry,
  getManifest,
  isMissingObjectResponse,
  manifestInFailureCooldown,
  refreshAfterMissing,
} from '../dataManifest';
import { SCHEMA_VERSION } from '../db/schema';
import {
  cacheDir,
  deleteFile,
  downloadToFile,
  fileSize,
  readHeaderBytes,
  readText,
} from '../service/transport';
import { BootstrapError, fault, httpFault } from './errors';

export const snapshotPath = (category: CategoryId): string => `${cacheDir()}catalog-${category}.sqlite`;

/** Downloads the file that the manifest names, and returns its entry. */
export async function fetchSnapshot(
  category: CategoryId,
  onProgress: (fraction: number) => void,
): Promise<ManifestFileEntry> {
  const entry = demandEntry(category);
  try {
    await downloadSnapshot(category, entry, onProgress);
    return entry;
  } catch (error) {
    const missing = error instanceof BootstrapError ? error.missingObjectUrl : undefined;
    if (missing === undefined || !(await refreshAfterMissing(category, 'catalog', missing))) throw error;
    const newer = demandEntry(category);
    await downloadSnapshot(category, newer, onProgress);
    return newer;
  }
}

function demandEntry(category: CategoryId): ManifestFileEntry {
  const entry = getFileEntry(category, 'catalog');
  if (entry?.schemaVersion === SCHEMA_VERSION) return entry;
  if (entry) throw fault('schemaMismatch', category);
  const unreachable = getManifest() === null && manifestInFailureCooldown();
  throw fault(unreachable ? 'network' : 'noSnapshot', category);
}

async function downloadSnapshot(
  category: CategoryId,
  { publicUrl, byteSize }: ManifestFileEntry,
  onProgress: (fraction: number) => void,
): Promise<void> {
  const path = snapshotPath(category);
  const { status } = await downloadToFile(publicUrl, path, (written, total) => {
    const expected = total ?? byteSize ?? 0;
    onProgress(expected > 0 ? Math.min(1, written / expected) : 0);
  });
  if (status < 200 || status > 299) {
    const body = (await readText(path, 200).catch(() => '')) || null;
    throw httpFault(status, isMissingObjectResponse(status, body) ? publicUrl : undefined);
  }
  const size = await fileSize(path);
  if (byteSize && size > 0 && size !== byteSize) throw fault('downloadFailed', category);
}

// The file's own header tells all that has to be known, and reading it spares a copy of the whole file.
const HEADER_BYTES = 100;
const MAGIC = 'SQLite format 3';
const PAGE_SIZE = 16;
const CHANGE_COUNTER = 24;
const PAGE_COUNT = 28;
const USER_VERSION = 60;
const PAGE_COUNT_VALID_FOR = 92;

/** Throws unless the file is a whole snapshot. Returns its size. */
export async function verifySnapshot(category: CategoryId): Promise<number> {
  const path = snapshotPath(category);
  const size = await fileSize(path);
  if (size === 0) throw fault('emptyFile', category);
  const bytes = await readHeaderBytes(path, HEADER_BYTES);
  const start = String.fromCharCode(...bytes.subarray(0, MAGIC.length));
  if (start !== MAGIC) throw fault(start.startsWith('{') ? 'snapshotUnavailable' : 'notSqlite', category);
  if (bytes.length < HEADER_BYTES || size < sizeInHeader(bytes)) throw fault('downloadFailed', category);
  if (new DataView(bytes.buffer).getUint32(USER_VERSION) !== SCHEMA_VERSION)
    throw fault('schemaMismatch', category);
  return size;
}

/** The file's full size by its own header, or 0 if that isn't up to date. */
function sizeInHeader(bytes: Uint8Array<ArrayBuffer>): number {
  const header = new DataView(bytes.buffer);
  if (header.getUint32(CHANGE_COUNTER) !== header.getUint32(PAGE_COUNT_VALID_FOR)) return 0;
  const pageSize = header.getUint16(PAGE_SIZE);
  // The largest page size doesn't fit into its field, and is written as 1.
  return header.getUint32(PAGE_COUNT) * (pageSize === 1 ? 65_536 : pageSize);
}

export const deleteSnapshot = (category: CategoryId): Promise<void> => deleteFile(snapshotPath(category));
