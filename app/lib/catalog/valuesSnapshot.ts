/** Replaces all prices of a category at once, when single changes would be too many or are no longer to be had. */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestFileEntry, ValuesSnapshot } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';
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
import { readLists } from './readLists';
import { deleteValues } from './slices';
import { bumpValuesVersion, setValuesSyncedAt } from './status';
import { cacheDir, deleteFile, downloadToFile, readText } from './transport';

/**
 * With `ok: false` the earlier prices are still in place, and `reason` tells why.
 */
export type ValuesSnapshotResult = { ok: true; rows: number; cursor: string } | { ok: false; reason: string };

/**
 * Rows are checked and stored in portions of this size at most, as `readLists` hands them over.
 */
const ROWS_AT_ONCE = 500;

/**
 * Named apart so that `fetchText` can return a failure but never a success, which only
 * `replaceValues` may report.
 */
type Failure = Extract<ValuesSnapshotResult, { ok: false }>;

/**
 * Loads under way by category. An entry goes when its load settles, so results are shared but not
 * kept.
 */
const running = new Map<CategoryId, Promise<ValuesSnapshotResult>>();

/** Fails only when the database does; whoever asks meanwhile shares the load. */
export function loadValuesSnapshot(category: CategoryId): Promise<ValuesSnapshotResult> {
  let current = running.get(category);
  if (!current) {
    // `finally` runs its callback in a later microtask, so the entry is removed after the line
    // below has set it, even when `load` ends without waiting. The stored promise is the one
    // `finally` returns, so a rejection reaches the callers too.
    current = load(category).finally(() => running.delete(category));
    running.set(category, current);
  }
  return current;
}

const failure = (reason: string): Failure => ({ ok: false, reason });

/**
 * Finds the file in the manifest, fetches it and hands the text to `replaceValues`. Expected
 * troubles come back as a `Failure`; errors of the database are thrown.
 */
async function load(category: CategoryId, retried = false): Promise<ValuesSnapshotResult> {
  const entry = getFileEntry(category, 'values');
  if (!entry) return failure('no values file in manifest');
  const fetched = await fetchText(category, entry);
  // The three outcomes are told apart by their keys, not their values, so an empty text still
  // counts as a text.
  if ('ok' in fetched) return fetched;
  if ('status' in fetched) {
    // Only a missing file is worth a new look at the manifest, and only once: `load(category,
    // true)` can't come back here for a third attempt.
    const again =
      !retried && fetched.missing && (await refreshAfterMissing(category, 'values', entry.publicUrl));
    return again ? load(category, true) : failure(`HTTP ${fetched.status}`);
  }
  try {
    // The `await` is needed: without it a rejection would leave this function past the `catch`,
    // and a refusal would reach the caller as an error.
    return await replaceValues(category, fetched.text, entry);
  } catch (error) {
    if (error instanceof RefusedError) return failure(error.message);
    throw error;
  }
}

async function fetchText(
  category: CategoryId,
  { publicUrl }: ManifestFileEntry,
): Promise<{ text: string } | { status: number; missing: boolean } | Failure> {
  // One fixed name per category, which works because `running` admits only one load of a category
  // at a time.
  const path = `${cacheDir()}values-${category}.tmp.json`;
  try {
    const { status } = await downloadToFile(publicUrl, path);
    // Read before the return, while the file still exists; `finally` deletes it right after. If
    // the reading fails, that counts as a failed download.
    if (status >= 200 && status <= 299) return { text: await readText(path) };
    // The start of the body is enough to recognise a missing object. A body that is empty or can't
    // be read becomes null, and the status is still reported.
    const body = (await readText(path, 300).catch(() => '')) || null;
    return { status, missing: isMissingObjectResponse(status, body) };
  } catch {
    return failure('download failed');
  } finally {
    await deleteFile(path);
  }
}

/** The prices can't be taken over; all stay as they were. */
class RefusedError extends Error {}

function replaceValues(
  category: CategoryId,
  text: string,
  entry: ManifestFileEntry,
): Promise<ValuesSnapshotResult> {
  // The lock covers the deletion, the copy and the notices after it, so no other holder of the
  // lock can write in between.
  return withWriteLock(async () => {
    const writer = await getWriterDb();
    const cursor = completeUpTo(entry);
    let rows = 0;
    try {
      // The minus sign makes SQLite take the number as KiB and not as pages.
      await writer.script(`PRAGMA cache_size = -${WRITER_CACHE_IMPORT_KB}`);
      await writer.transaction(async (queries) => {
        // Prices alone are of no use.
        if ((await readSyncState(queries, category, 'catalog_delta')) === null)
          throw new RefusedError('category not imported');
        // Old rows go first, for an item that is missing from the new file must end up without a
        // price. Until the commit this can still be undone.
        await deleteValues(queries, category);
        rows = await copySnapshot(queries, text, category);
        // These three belong to the same transaction: if the copy throws, the old cursor stays
        // along with the old prices, and a pending snapshot stays pending.
        await writeSyncState(queries, category, 'values_delta', cursor);
        await writeSyncState(queries, category, 'values_snapshot', entry.versionLabel);
        await writeSyncState(queries, category, 'values_snapshot_pending', '0');
      });
    } finally {
      // Runs after a failure too. Its own error is only recorded, so that it can't replace the one
      // that is on its way out.
      await shrinkWriterCacheHandle(writer).catch(recordErrorOnce);
    }
    // An error above skips these, so nobody is told of prices that were rolled back.
    setValuesSyncedAt(category);
    clearCategory(category);
    bumpValuesVersion(category);
    return { ok: true, rows, cursor };
  });
}

/** Answers how many items have prices. */
async function copySnapshot(queries: Queries, text: string, category: CategoryId): Promise<number> {
  const malformed = new RefusedError('malformed payload (summary/variants)');
  const lists = readLists(text, ROWS_AT_ONCE);
  let items = 0;
  // Rows are stored as they are read, before the end of the text has been seen. A file that turns
  // out to be cut off or of another category has therefore already changed tables, and only the
  // rollback in `replaceValues` restores them.
  for (;;) {
    const { done, value } = next(lists);
    if (done) {
      // The id is known for certain only at the end. `Number` also accepts it as text, and turns a
      // missing one into NaN, which is refused.
      const { categoryId, summary, variants } = (value ?? {}) as Partial<ValuesSnapshot>;
      if (Number(categoryId) !== category) throw new RefusedError('categoryId mismatch in payload');
      // An empty list passes, a missing one doesn't: a file with no prices is valid and gives 0
      // rows.
      if (!Array.isArray(summary) || !Array.isArray(variants)) throw malformed;
      return items;
    }
    const { name, rows } = value;
    if (name === 'summary') {
      if (!areSummaries(rows)) throw malformed;
      await upsertValuesSummary(queries, rows);
      // Counts summaries only; printings are stored but don't add to the number.
      items += rows.length;
    } else if (name === 'variants') {
      if (!arePrintings(rows)) throw malformed;
      await upsertValuesVariants(queries, rows);
    }
  }
}

/**
 * Turns an error of the parser into a refusal. The upserts are outside of it, so their errors stay
 * errors.
 */
function next(lists: ReturnType<typeof readLists>) {
  try {
    return lists.next();
  } catch (error) {
    throw new RefusedError(`parse failed: ${(error as Error).message}`);
  }
}
