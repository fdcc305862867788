/**
 * Puts a snapshot in the place of a category's content, in one transaction. The rows go over in slices, since reads and
 * the user's own changes wait for the statement that is running, but not for the transaction.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId } from '@formats/cardData';
import { columnsOf, CONTENT_TABLES, type ContentTable } from '@formats/catalogSchema';
import type { Connection, Queries } from '@platform/sqlite';
import {
  getWriterDb,
  shrinkWriterCacheHandle,
  withWriteLock,
  WRITER_CACHE_IMPORT_KB,
  writeSyncState,
} from '../db';
import type { CatalogSyncResource } from '../db/schema';
import { deleteCategoryRows, slicesOf, type Slice } from '../db/slices';
import { fault } from './errors';

interface ImportSteps {
  /** Called once the import has the write lock. */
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

/** The file must have all that the app reads, and be about this category. */
async function demandContent(writer: Queries, category: CategoryId): Promise<void> {
  const found = await writer.all<{ place: string }>(
    `SELECT tables.value || '.' || columns.name AS place
       FROM json_each(?) AS tables, pragma_table_info(tables.value, 'src') AS columns`,
    [JSON.stringify(CONTENT_TABLES)],
  );
  const places = new Set(found.map(({ place }) => place));
  for (const table of CONTENT_TABLES)
    if (!columnsOf(table).every((column) => places.has(`${table}.${column}`)))
      throw fault('schemaMismatch', category);

  const item = await writer.first<{ category_id: number }>('SELECT category_id FROM src.items LIMIT 1');
  if (item?.category_id !== category) throw fault('notSqlite', category);
}

async function copyContent(queries: Queries, onProgress: ImportSteps['onProgress']): Promise<void> {
  const parts: [ContentTable, Slice][] = [];
  for (const table of CONTENT_TABLES)
    for (const slice of await slicesOf(queries, `src.${table}`)) parts.push([table, slice]);

  for (const [done, [table, slice]] of parts.entries()) {
    const columns = columnsOf(table).join(', ');
    await queries.run(
      `INSERT OR REPLACE INTO main.${table} (${columns})
         SELECT ${columns} FROM src.${table} WHERE rowid > ? AND rowid <= ?`,
      slice,
    );
    onProgress(done + 1, parts.length);
  }
}
