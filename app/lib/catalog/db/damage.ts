/** Tells a damaged catalogue from everything that only looks like one. */
import { CONTENT_TABLES } from '@formats/catalogSchema';
import { recordErrorOnce } from '@app/utils/logs';
import { openDatabase, SqliteError, type Connection, type Queries } from '@platform/sqlite';
import { DB_NAME } from './schema';

const LOST_TABLE = new RegExp(`no such table: ((main|cat)\\.)?(${CONTENT_TABLES.join('|')})\\b`);

/** Browsers may empty a page's private files while it runs, and answer as if nothing had ever been in them. */
export const isTableLost = (error: unknown): boolean =>
  error instanceof SqliteError && LOST_TABLE.test(error.message);

/** Only SQLite's own errors count: a server's answer may hold any words. */
export const isCatalogCorruption = (error: unknown): boolean =>
  error instanceof SqliteError && (error.damaged || isTableLost(error));

export async function hasTables(queries: Queries): Promise<boolean> {
  const tables = await queries.all<{ name: string }>("SELECT name FROM sqlite_schema WHERE type = 'table'");
  return CONTENT_TABLES.every((table) => tables.some(({ name }) => name === table));
}

// The check reads the whole file, and what fails once on screen may fail with every key typed.
const TRUSTED_FOR_MS = 60_000;
let trustedUntil = 0;
let checking: Promise<boolean> | undefined;

/** Failures share one check: a second one still running would keep the file from being deleted. */
export async function isSound(): Promise<boolean> {
  if (performance.now() < trustedUntil) return true;
  checking ??= check();
  try {
    const sound = await checking;
    if (sound) trustedUntil = performance.now() + TRUSTED_FOR_MS;
    return sound;
  } finally {
    checking = undefined;
  }
}

/** The damage may lie in a downloaded file that was attached: the catalogue's own file has the last word. */
async function check(): Promise<boolean> {
  let handle: Connection | undefined;
  try {
    handle = await openDatabase(DB_NAME, { readOnly: true });
    const found = await handle.first<{ quick_check: string }>('PRAGMA quick_check(1)');
    return found?.quick_check === 'ok' && (await hasTables(handle));
  } catch (error) {
    return !isCatalogCorruption(error);
  } finally {
    await handle?.close().catch(recordErrorOnce);
  }
}
