/**
 * Puts a snapshot in the place of a category's content, in one transaction. The rows go over in slices, since reads and
 * the user's own changes wait for the statement that is running, but not for the transaction.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId } from '@formats/cardData';
import { columnsOf, CONTENT_TABLES } from '@formats/catalogSchema';
import type { Connection, Queries } from '@platform/sqlite';
import {
  getWriterDb,
  shrinkWriterCacheHandle,
  withWriteLock,
  WRITER_CACHE_IMPORT_KB,
  writeSyncState,
} from '../db';
import type { CatalogSyncResource } from '../schema';
import { deleteValues, SLICE_ROWS, slices } from '../slices';
import { fault } from './errors';

export interface ImportSteps {
  /** Nobody else writes from now on. */
  onStart(): void;
  onProgress(copied: number, total: number): void;
  /** The new content stands, and still nobody else writes. */
  onCommit(): void;
}

export function importSnapshot(
  category: CategoryId,
  path: string,
  state: Partial<Record<CatalogSyncResource, string>>,
  { onStart, onProgress, onCommit }: ImportSteps,
): Promise<void> {
  return withWriteLock(async () => {
    const writer = await getWriterDb();
    onStart();
    await detachLeftOver(writer);
    try {
      await writer.script(`PRAGMA cache_size = -${WRITER_CACHE_IMPORT_KB}`);
      await writer.attach({ file: path }, 'src');
      try {
        await demandContent(writer, category);
        await writer.transaction(async (queries) => {
          await deleteCategoryRows(queries, category);
          await copyContent(queries, onProgress);
          for (const [resource, value] of Object.entries(state))
            await writeSyncState(queries, category, resource as CatalogSyncResource, value);
        });
        onCommit();
      } finally {
        await writer.detach('src').catch(recordErrorOnce);
      }
    } finally {
      await shrinkWriterCacheHandle(writer).catch(recordErrorOnce);
    }
  });
}

/** An earlier install may have failed to let go of its file. */
async function detachLeftOver(writer: Connection): Promise<void> {
  const databases = await writer.all<{ name: string }>('PRAGMA database_list');
  if (databases.some(({ name }) => name === 'src')) await writer.detach('src').catch(recordErrorOnce);
}

/** The file must have all that the app reads, and be about this category alone. */
async function demandContent(writer: Queries, category: CategoryId): Promise<void> {
  for (const table of CONTENT_TABLES) {
    const found = await writer.all<{ name: string }>(`PRAGMA src.table_info(${table})`);
    const names = new Set(found.map(({ name }) => name));
    if (!columnsOf(table).every((column) => names.has(column))) throw fault('schemaMismatch', category);
  }
  const wrong = await writer.first<{ found: number }>(
    `SELECT NOT EXISTS (SELECT 1 FROM src.items)
         OR EXISTS (SELECT 1 FROM src.items WHERE category_id IS NOT ?1)
         OR EXISTS (SELECT 1 FROM src.sets WHERE category_id IS NOT ?1) AS found`,
    [category],
  );
  if (wrong?.found) throw fault('notSqlite', category);
}

async function deleteCategoryRows(queries: Queries, category: CategoryId): Promise<void> {
  await deleteValues(queries, category);
  const slice = `SELECT id FROM items WHERE category_id = ? LIMIT ${SLICE_ROWS}`;
  while ((await queries.run(`DELETE FROM items WHERE id IN (${slice})`, [category])) > 0);
  await queries.run('DELETE FROM sets WHERE category_id = ?', [category]);
}

async function copyContent(queries: Queries, onProgress: ImportSteps['onProgress']): Promise<void> {
  const counts = CONTENT_TABLES.map((table) => `(SELECT count(*) FROM src.${table})`);
  const { total } = (await queries.first<{ total: number }>(`SELECT ${counts.join(' + ')} AS total`))!;
  let copied = 0;
  for (const table of CONTENT_TABLES) {
    const columns = columnsOf(table).join(', ');
    for await (const range of slices(queries, `src.${table}`)) {
      copied += await queries.run(
        `INSERT OR REPLACE INTO main.${table} (${columns})
           SELECT ${columns} FROM src.${table} WHERE rowid > ? AND rowid <= ?`,
        range,
      );
      onProgress(copied, total);
    }
  }
}
