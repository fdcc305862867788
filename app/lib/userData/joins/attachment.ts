/**
 * Keeps the catalogue attached to the user database's reader, so that one statement reads both. The catalogue can be
 * closed and replaced at any time; what was attached before is worth nothing then.
 */
import type { Connection } from '@platform/sqlite';
import {
  DB_NAME,
  getCatalogGeneration,
  getReaderDb,
  isCatalogResetting,
  onBeforeCatalogClose,
} from '@app/lib/catalog/db';
import { recordErrorOnce } from '@app/utils/logs';
import { getUserDataReader, peekUserDataReader } from '../db';

/** The generation of the attached catalogue. */
let attached: number | null = null;
let attaching: Promise<boolean> | null = null;
/** Whether any catalogue may still be attached, also a stale one. */
let occupied = false;

/** The reader with the catalogue as `cat`; null while there is no catalogue to join. */
export async function ensureAttached(): Promise<Connection | null> {
  if (isCatalogResetting()) return null;
  const reader = await getUserDataReader();
  const generation = getCatalogGeneration();
  if (attached === generation) return reader;
  attaching ??= attach(reader, generation).finally(() => (attaching = null));
  return (await attaching) ? reader : null;
}

async function attach(reader: Connection, generation: number): Promise<boolean> {
  // Opens the catalogue first, which creates its file and tables if necessary.
  await getReaderDb();
  await detachQuietly(reader);
  occupied = true;
  await reader.attach(DB_NAME, 'cat');
  if (getCatalogGeneration() !== generation || isCatalogResetting()) {
    await detachQuietly(reader);
    return false;
  }
  attached = generation;
  return true;
}

async function detachQuietly(reader: Connection): Promise<void> {
  if (!occupied) return;
  occupied = false;
  try {
    await reader.detach('cat');
  } catch (error) {
    if (!/no such database: cat/i.test(String(error))) recordErrorOnce(error);
  }
}

onBeforeCatalogClose(async () => {
  attached = null;
  const reader = await peekUserDataReader()?.catch(() => null);
  if (reader) await detachQuietly(reader);
});
