/**
 * The scanner's hashes of all cards, as tables beside the catalogue: so cards with the same picture can be found by one
 * question to the database. They follow the downloaded files, category by category.
 */
import type { CategoryId } from '@formats/cardData';
import type { Connection, Queries } from '@platform/sqlite';
import { whenIdle } from '@platform/idle';
import { loadLargeTexts } from '@platform/keyValue';
import { recordErrorOnce } from '@app/utils/logs';
import { getCatalogGeneration, getWriterDb, withWriteLock } from '../db';
import { PRINTING_HASHES_SQL } from '../db/schema';
import { CATEGORY_IDS } from '../regions';
import { getHashLabel, hasHashBlob, readHashJson } from '../scanner';
import { getCatalogStatus, subscribeCatalogStatus } from '../status';

/** The state of the tables, which are lost when the database is closed. */
interface Tables {
  generation: number;
  /** The version of the file that each category's rows come from. */
  labels: Map<CategoryId, string>;
}

let tables: Tables | undefined;
/** Files that could not be taken in. They are tried again when the scanner has stored them anew. */
let failures = { generation: -1, files: new Map<CategoryId, string>() };

let version = 0;
const listeners = new Set<() => void>();

/** A version that changes whenever the tables may give another answer. */
export const getPrintingHashVersion = (): number => version;

export function subscribePrintingHashVersion(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function bumpVersion() {
  version++;
  for (const listener of [...listeners])
    try {
      listener();
    } catch (error) {
      recordErrorOnce(error);
    }
}

export const isPrintingHashTableReady = (): boolean => tables?.generation === getCatalogGeneration();

/** Brings the tables in step with the files. Most often there is nothing to do. */
export const reconcilePrintingHashes = (): Promise<void> =>
  withWriteLock(async () => {
    const writer = await getWriterDb();
    const isNew = !isPrintingHashTableReady();
    if (isNew) tables = await openTables(writer);
    let hasChanged = false;
    for (const category of CATEGORY_IDS) if (await reconcile(category, writer)) hasChanged = true;
    if (isNew && !hasChanged) bumpVersion();
  });

async function openTables(writer: Connection): Promise<Tables> {
  const generation = getCatalogGeneration();
  await writer.script(PRINTING_HASHES_SQL);
  const rows = await writer.all<{ category_id: CategoryId; label: string }>(
    'SELECT category_id, label FROM printing_hash_labels',
  );
  if (failures.generation !== generation) failures = { generation, files: new Map() };
  return { generation, labels: new Map(rows.map((row) => [row.category_id, row.label])) };
}

const fileKey = (category: CategoryId, label: string) =>
  `${getCatalogStatus().hashVersion[category]}:${label}`;

/** Whether anything has changed. */
async function reconcile(category: CategoryId, writer: Connection): Promise<boolean> {
  const { labels } = tables!;
  const stored = labels.get(category);
  const current = hasHashBlob(category) ? getHashLabel(category) : null;
  if (current === (stored ?? null)) return false;
  const file = current && fileKey(category, current);
  if (file && failures.files.get(category) === file) return false;
  try {
    await loadLargeTexts();
    await writer.transaction(async (queries) => {
      await clear(category, queries);
      if (current === null) return;
      await takeIn(category, readHashJson(category) ?? '', queries);
      await queries.run('INSERT INTO printing_hash_labels (category_id, label) VALUES (?, ?)', [
        category,
        current,
      ]);
    });
  } catch (error) {
    recordErrorOnce(error);
    if (file) failures.files.set(category, file);
    return empty(category, writer, stored !== undefined);
  }
  if (current === null) labels.delete(category);
  else labels.set(category, current);
  failures.files.delete(category);
  bumpVersion();
  return true;
}

async function clear(category: CategoryId, queries: Queries) {
  await queries.run('DELETE FROM printing_hashes WHERE category_id = ?', [category]);
  await queries.run('DELETE FROM printing_hash_labels WHERE category_id = ?', [category]);
}

/** Screens wait for the statement that is running, so a file comes over in slices. */
const SLICE = 4000;

async function takeIn(category: CategoryId, text: string, queries: Queries) {
  const counted = await queries.first<{ cards: number }>("SELECT json_array_length(?, '$.cards') AS cards", [
    text,
  ]);
  for (let from = 0; from < (counted?.cards ?? 0); from += SLICE)
    await queries.run(
      `INSERT OR REPLACE INTO printing_hashes (item_id, category_id, hash64, hash256)
        SELECT CAST(value ->> 'id' AS INTEGER), ?, lower(value ->> 'hash64'), lower(value ->> 'hash256')
        FROM json_each(?, '$.cards')
        WHERE key >= ? AND key < ? AND value ->> 'hash64' IS NOT NULL AND value ->> 'hash256' IS NOT NULL`,
      [category, text, from, from + SLICE],
    );
}

/** Empties a category's tables after a failure, since half of a file would be worse than none. */
async function empty(category: CategoryId, writer: Connection, hadRows: boolean): Promise<boolean> {
  try {
    await writer.transaction((queries) => clear(category, queries));
    tables!.labels.delete(category);
    if (hadRows) bumpVersion();
    return hadRows;
  } catch (error) {
    recordErrorOnce(error);
    // The tables' content is unknown now, so the next run makes them anew.
    tables = undefined;
    return false;
  }
}

const IDLE_WITHIN_MS = 500;

let starts = 0;
let isRunning = false;
let isWanted = false;

/** Runs are coalesced: however many are requested during one, only one more follows. */
async function run() {
  isWanted = true;
  if (isRunning) return;
  isRunning = true;
  while (isWanted && starts > 0) {
    isWanted = false;
    await reconcilePrintingHashes().catch(recordErrorOnce);
  }
  isRunning = false;
}

/** Keeps the tables in step until it is stopped by what it returns. */
export function startPrintingHashReconcile(): () => void {
  starts++;
  let unwatch = () => {};
  const cancel = whenIdle(() => {
    unwatch = subscribeCatalogStatus(() => void run());
    void run();
  }, IDLE_WITHIN_MS);
  let isStopped = false;
  return () => {
    if (isStopped) return;
    isStopped = true;
    starts--;
    cancel();
    unwatch();
  };
}
