/** Replaces all prices of a category at once, when single changes would be too many or are no longer to be had. */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestFileEntry, ValuesSnapshot } from '@formats/cardData';
import { completeUpTo, getFileEntry, isMissingObjectResponse, refreshAfterMissing } from './dataManifest';
import {
  getWriterDb,
  readSyncState,
  shrinkWriterCacheHandle,
  withWriteLock,
  WRITER_CACHE_IMPORT_KB,
  writeSyncState,
} from './db';
import { arePrintings, areSummaries, upsertValuesSummary, upsertValuesVariants } from './deltas';
import { clearCategory } from './itemCache';
import { deleteValues } from './slices';
import { bumpValuesVersion, setValuesSyncedAt } from './status';
import { cacheDir, deleteFile, downloadToFile, readText } from './transport';

export type ValuesSnapshotResult = { ok: true; rows: number; cursor: string } | { ok: false; reason: string };

type Failure = Extract<ValuesSnapshotResult, { ok: false }>;

const running = new Map<CategoryId, Promise<ValuesSnapshotResult>>();

/** Fails only when the database does; whoever asks meanwhile shares the load. */
export function loadValuesSnapshot(category: CategoryId): Promise<ValuesSnapshotResult> {
  let current = running.get(category);
  if (!current) {
    current = load(category).finally(() => running.delete(category));
    running.set(category, current);
  }
  return current;
}

const failure = (reason: string): Failure => ({ ok: false, reason });

async function load(category: CategoryId, retried = false): Promise<ValuesSnapshotResult> {
  const entry = getFileEntry(category, 'values');
  if (!entry) return failure('no values file in manifest');
  const fetched = await fetchText(category, entry);
  if ('ok' in fetched) return fetched;
  if ('status' in fetched) {
    const again =
      !retried && fetched.missing && (await refreshAfterMissing(category, 'values', entry.publicUrl));
    return again ? load(category, true) : failure(`HTTP ${fetched.status}`);
  }
  const snapshot = readSnapshot(fetched.text, category);
  if ('ok' in snapshot) return snapshot;

  const cursor = completeUpTo(entry);
  const stored = await replaceValues(category, snapshot, { cursor, label: entry.versionLabel });
  return stored ? { ok: true, rows: snapshot.summary.length, cursor } : failure('category not imported');
}

async function fetchText(
  category: CategoryId,
  { publicUrl }: ManifestFileEntry,
): Promise<{ text: string } | { status: number; missing: boolean } | Failure> {
  const path = `${cacheDir()}values-${category}.tmp.json`;
  try {
    const { status } = await downloadToFile(publicUrl, path);
    if (status >= 200 && status <= 299) return { text: await readText(path) };
    const body = (await readText(path, 300).catch(() => '')) || null;
    return { status, missing: isMissingObjectResponse(status, body) };
  } catch {
    return failure('download failed');
  } finally {
    await deleteFile(path);
  }
}

function readSnapshot(text: string, category: CategoryId): ValuesSnapshot | Failure {
  let document: Partial<ValuesSnapshot> | null;
  try {
    document = JSON.parse(text);
  } catch (error) {
    return failure(`parse failed: ${(error as Error).message}`);
  }
  const { categoryId, summary, variants } = document ?? {};
  if (Number(categoryId) !== category) return failure('categoryId mismatch in payload');
  if (!areSummaries(summary) || !arePrintings(variants))
    return failure('malformed payload (summary/variants)');
  return { categoryId: category, summary, variants };
}

/** False when the category isn't installed: prices alone are of no use. */
async function replaceValues(
  category: CategoryId,
  { summary, variants }: ValuesSnapshot,
  { cursor, label }: { cursor: string; label: string },
): Promise<boolean> {
  return withWriteLock(async () => {
    const writer = await getWriterDb();
    if ((await readSyncState(writer, category, 'catalog_delta')) === null) return false;
    try {
      await writer.script(`PRAGMA cache_size = -${WRITER_CACHE_IMPORT_KB}`);
      await writer.transaction(async (queries) => {
        await deleteValues(queries, category);
        await upsertValuesVariants(queries, variants);
        await upsertValuesSummary(queries, summary);
        await writeSyncState(queries, category, 'values_delta', cursor);
        await writeSyncState(queries, category, 'values_snapshot', label);
        await writeSyncState(queries, category, 'values_snapshot_pending', '0');
      });
    } finally {
      await shrinkWriterCacheHandle(writer).catch(recordErrorOnce);
    }
    setValuesSyncedAt(category);
    clearCategory(category);
    bumpValuesVersion(category);
    return true;
  });
}
