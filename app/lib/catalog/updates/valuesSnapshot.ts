/** Replaces all prices of a category at once, when single changes would be too many or are no longer to be had. */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestFileEntry, ValuesSnapshot } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';
import { StorageFullError } from '@platform/storage';
import { completeUpTo, getFileEntry, refreshAfterMissing } from '../dataManifest';
import {
  getWriterDb,
  readSyncState,
  shrinkWriterCacheHandle,
  withWriteLock,
  WRITER_CACHE_IMPORT_KB,
  writeSyncState,
} from '../db';
import { arePrintings, areSummaries, upsertValuesSummary, upsertValuesVariants } from './deltas';
import { downloadText } from '../service/downloadText';
import { clearCategory } from '../itemCache';
import { readLists } from './readLists';
import { shareRuns } from './shareRuns';
import { deleteValues } from '../db/slices';
import { bumpValuesVersion, setValuesSyncedAt } from '../status';
import { cacheDir } from '../service/transport';

/**
 * `rows` counts price summaries, and `cursor` is the time from which single changes have to
 * follow.
 */
export type ValuesSnapshotResult = { ok: true; rows: number; cursor: string } | { ok: false; reason: string };

const ROWS_AT_ONCE = 500;

/** The prices can't be taken over, for this reason; all stay as they were. */
class RefusedError extends Error {}

/**
 * Kept at module level, so that callers from different places meet in the same load. It also keeps
 * two loads of one category from writing the same temporary file.
 */
const share = shareRuns<CategoryId, ValuesSnapshotResult>();

/** Fails only when the database does or the device is full; whoever asks meanwhile shares the load. */
export const loadValuesSnapshot = (category: CategoryId): Promise<ValuesSnapshotResult> =>
  share(category, () =>
    load(category).catch((error) => {
      // Only a refusal becomes a result. A full device or a database error rejects, and does so
      // for whoever shares the load.
      if (error instanceof RefusedError) return { ok: false, reason: error.message };
      throw error;
    }),
  );

/**
 * `retried` limits this to one more attempt. That attempt looks up the entry again, because the
 * refreshed manifest may name another address.
 */
async function load(category: CategoryId, retried = false): Promise<ValuesSnapshotResult> {
  const entry = getFileEntry(category, 'values');
  if (!entry) throw new RefusedError('no values file in manifest');
  const { publicUrl } = entry;
  // A full device is passed on as it is, since it is no fault of the file; other errors of the
  // download become a refusal.
  const answer = await downloadText(publicUrl, `${cacheDir()}values-${category}.tmp.json`).catch((error) => {
    throw error instanceof StorageFullError ? error : new RefusedError('download failed');
  });
  // Compared with null, so that an empty text goes to the parser and is not reported as an HTTP
  // status.
  if (answer.text !== null) return replaceValues(category, answer.text, entry);
  // The manifest is refreshed only for a missing file and only on the first attempt: a 500 is
  // refused at once, a 404 when the refresh brings nothing or the second attempt fails too.
  if (!retried && answer.missing && (await refreshAfterMissing(category, 'values', publicUrl)))
    return load(category, true);
  throw new RefusedError(`HTTP ${answer.status}`);
}

function replaceValues(
  category: CategoryId,
  text: string,
  entry: ManifestFileEntry,
): Promise<ValuesSnapshotResult> {
  return withWriteLock(async () => {
    const writer = await getWriterDb();
    const cursor = completeUpTo(entry);
    let rows = 0;
    try {
      // SQLite reads a negative size as KiB. The larger cache serves this import only and is given
      // back below, whether it succeeds or not.
      await writer.script(`PRAGMA cache_size = -${WRITER_CACHE_IMPORT_KB}`);
      await writer.transaction(async (queries) => {
        // Prices are of no use without their cards.
        if ((await readSyncState(queries, category, 'catalog_delta')) === null)
          throw new RefusedError('category not imported');
        // Upserts alone would leave the prices of items that the new file no longer lists.
        await deleteValues(queries, category);
        rows = await copySnapshot(queries, text, category);
        // Written in the transaction of the rows, so the cursor can never be ahead of the prices
        // it vouches for.
        await writeSyncState(queries, category, 'values_delta', cursor);
        await writeSyncState(queries, category, 'values_snapshot', entry.versionLabel);
        await writeSyncState(queries, category, 'values_snapshot_pending', '0');
      });
    } finally {
      // A failure here is only recorded; thrown, it would hide the import's own error or make a
      // committed import look failed.
      await shrinkWriterCacheHandle(writer).catch(recordErrorOnce);
    }
    // Reached only after the commit. The cache is cleared before the version changes, so that
    // whoever reads again because of it doesn't get old prices.
    setValuesSyncedAt(category);
    clearCategory(category);
    bumpValuesVersion(category);
    return { ok: true, rows, cursor };
  });
}

/** Returns how many items have prices. */
async function copySnapshot(queries: Queries, text: string, category: CategoryId): Promise<number> {
  const malformed = new RefusedError('malformed payload (summary/variants)');
  const lists = readLists(text, ROWS_AT_ONCE);
  let items = 0;
  for (;;) {
    const { done, value } = next(lists);
    if (done) {
      // What remains after the last list is checked at the end, when rows have already been
      // written; the transaction of the caller has to undo them if this throws.
      const { categoryId, summary, variants } = (value ?? {}) as Partial<ValuesSnapshot>;
      // Takes 3 as well as "3"; a missing id becomes NaN, which equals no category.
      if (Number(categoryId) !== category) throw new RefusedError('categoryId mismatch in payload');
      if (!Array.isArray(summary) || !Array.isArray(variants)) throw malformed;
      return items;
    }
    const { name, rows } = value;
    // Lists with other names are passed over.
    if (name === 'summary') {
      if (!areSummaries(rows)) throw malformed;
      await upsertValuesSummary(queries, rows);
      items += rows.length;
    } else if (name === 'variants') {
      if (!arePrintings(rows)) throw malformed;
      await upsertValuesVariants(queries, rows);
    }
  }
}

/**
 * Wraps the reading alone, so that an error of the database during an upsert is not mistaken for a
 * bad file.
 */
function next(lists: ReturnType<typeof readLists>) {
  try {
    return lists.next();
  } catch (error) {
    throw new RefusedError(`parse failed: ${(error as Error).message}`);
  }
}
