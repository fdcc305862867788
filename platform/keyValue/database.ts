/**
 * The stored copy of all key-value pairs, in IndexedDB. Large texts stand in a store of their own, of which a start
 * reads the names only.
 */
import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';

export type Value = string | number | boolean;

/**
 * The number of characters above which a text counts as large. Settings and user input stay far below, downloaded files
 * far above it. Each text just below costs the start a few milliseconds.
 */
const LARGE = 250_000;

export const isLarge = (value?: Value): boolean => typeof value === 'string' && value.length > LARGE;

const SMALL_VALUES = 'smallValues';
const LARGE_TEXTS = 'largeTexts';

/** Opening has no time limit of its own: it waits for whoever holds or deletes the database. */
const OPENING_LIMIT_MS = 10_000;

export async function openDatabase(): Promise<IDBDatabase> {
  let limit: ReturnType<typeof setTimeout> | undefined;
  try {
    return await new Promise<IDBDatabase>((resolve, reject) => {
      const opening = indexedDB.open('keyValues', 1);
      opening.onupgradeneeded = () => {
        opening.result.createObjectStore(SMALL_VALUES);
        opening.result.createObjectStore(LARGE_TEXTS);
      };
      opening.onsuccess = () => resolve(opening.result);
      opening.onerror = () => reject(opening.error);
      limit = setTimeout(
        () => reject(new StorageBusyError('The stored settings are held by another page')),
        OPENING_LIMIT_MS,
      );
    });
  } catch (error) {
    if (error instanceof StorageBusyError) throw error;
    throw asStorageError(error, new StorageRefusedError('The browser gives no storage', { cause: error }));
  } finally {
    clearTimeout(limit);
  }
}

function asStorageError(error: unknown, otherwise = error) {
  return error instanceof Error && error.name === 'QuotaExceededError'
    ? new StorageFullError('The storage is full', { cause: error })
    : otherwise;
}

const answer = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = (event) => {
      // One record that can't be read would end the transaction for all others.
      event.preventDefault();
      reject(request.error);
    };
  });

/** The browser keeps long values in files, which cleaning programs and failing disks take away one by one. */
const isLost = (error: unknown) =>
  error instanceof Error && (error.name === 'NotReadableError' || error.name === 'DataError');

async function readOne(store: IDBObjectStore, name: string, onLost: (error: unknown) => void) {
  try {
    return await answer<Value | undefined>(store.get(name));
  } catch (error) {
    if (!isLost(error)) throw error;
    onLost(new Error(`The stored value of ${name} is lost`, { cause: error }));
  }
}

export async function readSmallValues(database: IDBDatabase, onLost: (error: unknown) => void) {
  const transaction = database.transaction([SMALL_VALUES, LARGE_TEXTS]);
  const store = transaction.objectStore(SMALL_VALUES);
  const [names, values, largeNames] = await Promise.all([
    answer(store.getAllKeys() as IDBRequest<string[]>),
    answer<(Value | undefined)[]>(store.getAll()).catch(() => null),
    answer(transaction.objectStore(LARGE_TEXTS).getAllKeys() as IDBRequest<string[]>),
  ]);
  // Reading all at once is faster, but fails as a whole when one value is lost. Then they are read one by one.
  const found = values ?? (await Promise.all(names.map((name) => readOne(store, name, onLost))));
  return { values: names.map((name, index) => [name, found[index]] as const), largeNames };
}

export const readLargeText = (database: IDBDatabase, name: string, onLost: (error: unknown) => void) =>
  readOne(database.transaction(LARGE_TEXTS).objectStore(LARGE_TEXTS), name, onLost);

/** Stores all changes or none; a change without a value removes the name. Calls take effect in their order. */
export const write = (database: IDBDatabase, changes: (readonly [name: string, value?: Value])[]) =>
  new Promise<void>((resolve, reject) => {
    const transaction = database.transaction([SMALL_VALUES, LARGE_TEXTS], 'readwrite');
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(asStorageError(transaction.error));
    const smallValues = transaction.objectStore(SMALL_VALUES);
    const largeTexts = transaction.objectStore(LARGE_TEXTS);
    for (const [name, value] of changes) {
      const [home, other] = isLarge(value) ? [largeTexts, smallValues] : [smallValues, largeTexts];
      if (value === undefined) home.delete(name);
      else home.put(value, name);
      other.delete(name);
    }
    // Commits at once: otherwise a page that is closed before the requests are answered would lose the changes.
    transaction.commit();
  });
