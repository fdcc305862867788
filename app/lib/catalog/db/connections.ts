/**
 * The two connections to `catalog.db`, opened when they are first needed, and what happens when its file is damaged:
 * it is deleted, at most once while the app runs, and the catalogues are downloaded again. A browser that empties the
 * file of a page that nobody uses may do so more often.
 */
import { recordErrorOnce } from '@app/utils/logs';
import { deleteDatabase, openDatabase, type Connection, type Queries } from '@platform/sqlite';
import { forgetCatalogImports } from '../catalogReset';
import { isAnyInstalled } from '../status';
import { DB_NAME, runMigrations, SCHEMA_SQL, SCHEMA_VERSION } from './schema';
import { hasTables, isCatalogCorruption, isSound, isTableLost } from './damage';
import { withWriteLock } from './writeLock';

// Screens read far more than updates write; only a large import needs much for a while.
const READER_CACHE_KB = 16_384;
const WRITER_CACHE_RESTING_KB = 8192;
export const WRITER_CACHE_IMPORT_KB = 65_536;

/** A file that is damaged again so soon would be downloaded for ever. */
const LOST_AGAIN_MS = 5 * 60_000;

/** The connections from one opening of the file to its closing. */
interface Generation {
  number: number;
  writer?: Promise<Connection>;
  reader?: Promise<Connection>;
}

let current: Generation = { number: 0 };
let reset: Promise<void> | undefined;
let repairableFrom = 0;

/** The file was closed while this opened it; whoever waits gets a connection to what comes next. */
class OvertakenError extends Error {
  constructor() {
    super(`${DB_NAME} was closed while opening`);
  }
}

export const getWriterDb = (): Promise<Connection> => connection(writerOf);
export const getReaderDb = (): Promise<Connection> => connection(readerOf);

/**
 * The generation goes up whenever the connections are closed. What was taken in an earlier generation, be it a
 * connection or anything that is kept outside the database, has to be taken anew.
 */
export const getCatalogGeneration = (): number => current.number;

/** Whether the file is being deleted right now. */
export const isCatalogResetting = (): boolean => reset !== undefined;

async function connection(of: (generation: Generation) => Promise<Connection>): Promise<Connection> {
  for (;;) {
    while (reset) await reset;
    try {
      return await of(current);
    } catch (error) {
      if (!(error instanceof OvertakenError)) throw error;
    }
  }
}

// A failed opening is forgotten, so that the next caller tries again.
const writerOf = (generation: Generation) =>
  (generation.writer ??= openWriter(generation).catch((error) => {
    generation.writer = undefined;
    throw error;
  }));

const readerOf = (generation: Generation) =>
  (generation.reader ??= openReader(generation).catch((error) => {
    generation.reader = undefined;
    throw error;
  }));

async function openWriter(generation: Generation): Promise<Connection> {
  const open = () =>
    openHandle(generation, false, async (handle) => {
      // Without the triggers of replaced rows, the search would go on finding their old names.
      await handle.script(
        `PRAGMA temp_store = MEMORY; PRAGMA cache_size = -${WRITER_CACHE_RESTING_KB}; PRAGMA recursive_triggers = ON;`,
      );
      const isLost = isAnyInstalled() && !(await hasTables(handle));
      await handle.script(SCHEMA_SQL);
      await runMigrations(handle, SCHEMA_VERSION);
      if (isLost) forgetInstalls();
    });
  try {
    return await open();
  } catch (error) {
    const mine = await claimRepair(error, generation);
    demandCurrent(generation);
    if (!mine) throw error;
    recordErrorOnce(error);
    await deleteDatabase(DB_NAME).catch(recordErrorOnce);
    forgetInstalls();
    return open();
  }
}

async function openReader(generation: Generation): Promise<Connection> {
  // The writer makes the tables that the reader reads.
  await writerOf(generation);
  demandCurrent(generation);
  return openHandle(generation, true, (handle) => handle.script(`PRAGMA cache_size = -${READER_CACHE_KB}`));
}

async function openHandle(
  generation: Generation,
  readOnly: boolean,
  setUp: (handle: Connection) => Promise<void>,
): Promise<Connection> {
  const handle = await openDatabase(DB_NAME, { readOnly });
  try {
    demandCurrent(generation);
    await setUp(handle);
    demandCurrent(generation);
    return handle;
  } catch (error) {
    await handle.close().catch(() => {});
    throw error;
  }
}

function demandCurrent(generation: Generation): void {
  if (generation !== current) throw new OvertakenError();
}

const closeListeners = new Set<() => unknown>();
const repairListeners = new Set<() => void>();

/** Lets others who have the file open close it first: the closing waits until the listener is done. */
export function onBeforeCatalogClose(listener: () => unknown): () => void {
  closeListeners.add(listener);
  return () => void closeListeners.delete(listener);
}

/** Called once a damaged catalogue is gone and its installs are forgotten: it has to be downloaded again. */
export function onCatalogRepaired(listener: () => void): () => void {
  repairListeners.add(listener);
  return () => void repairListeners.delete(listener);
}

export async function closeCatalogDb(): Promise<void> {
  const told = await Promise.allSettled([...closeListeners].map(async (listener) => listener()));
  for (const answer of told) if (answer.status === 'rejected') recordErrorOnce(answer.reason);

  const { number, reader, writer } = current;
  current = { number: number + 1 };
  const handles = await Promise.allSettled([reader, writer]);
  await Promise.allSettled(handles.map(async (handle) => 'value' in handle && handle.value?.close()));
}

/** Deletes the catalogue. Callers that ask for a connection meanwhile wait for one to a new file. */
export function deleteCatalogDb(afterwards?: () => void): Promise<void> {
  return withWriteLock(async () => {
    let finish = () => {};
    reset = new Promise((resolve) => (finish = resolve));
    try {
      await closeCatalogDb();
      await deleteDatabase(DB_NAME);
      afterwards?.();
    } finally {
      reset = undefined;
      finish();
    }
  });
}

/**
 * Takes the failure of anything that used the catalogue. When the file is damaged, it is deleted and downloaded again.
 * Never fails. Nobody who holds the write lock may wait for it.
 */
export async function recoverCorruptCatalog(error: unknown): Promise<void> {
  recordErrorOnce(error);
  try {
    if (await claimRepair(error, current)) await deleteCatalogDb(forgetInstalls);
  } catch (failure) {
    // Where the browser has thrown the file away, the app starts again and downloads it.
    recordErrorOnce(failure);
  }
}

/** Whether this failure is the one that gets the file deleted. */
async function claimRepair(error: unknown, generation: Generation): Promise<boolean> {
  const isTooSoon = () => performance.now() < repairableFrom;
  if (isTooSoon() || !isCatalogCorruption(error) || (await isSound())) return false;
  // During the check, another failure may have claimed the repair, or the file may have been replaced.
  if (isTooSoon() || generation !== current) return false;
  repairableFrom = isTableLost(error) ? performance.now() + LOST_AGAIN_MS : Infinity;
  return true;
}

function forgetInstalls(): void {
  for (const step of [forgetCatalogImports, ...repairListeners]) {
    try {
      step();
    } catch (error) {
      recordErrorOnce(error);
    }
  }
}

/** Gives back the memory that an import took. */
export async function shrinkWriterCacheHandle(writer: Queries): Promise<void> {
  await writer.script(`PRAGMA cache_size = -${WRITER_CACHE_RESTING_KB}; PRAGMA shrink_memory;`);
}
