/**
 * The records that no server has taken yet, oldest first. They stand in memory, where a page that is about to go can
 * still send them, and in a database of their own: they tell of trouble with the app's other data too.
 */

/** How many records are kept, which is more than an evening without a network brings. Beyond it the oldest go. */
const MOST = 500;

/** Records by a number that is made from the time, so that it grows with every record and over restarts. */
const waiting = new Map<number, string>();

let latest = 0;

const database = new Promise<IDBDatabase>((resolve, reject) => {
  const request = indexedDB.open('reports');
  request.onupgradeneeded = () => request.result.createObjectStore('records');
  request.onsuccess = () => resolve(request.result);
  request.onerror = () => reject(request.error);
});

/**
 * Changes the stored records; resolves once that is done. Where the browser stores nothing, records last as long as the
 * page.
 */
async function store(change: (records: IDBObjectStore) => void): Promise<void> {
  try {
    const transaction = (await database).transaction('records', 'readwrite');
    change(transaction.objectStore('records'));
    await new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = reject;
    });
  } catch {
    // The records are still in memory.
  }
}

/** Loads the records of earlier runs, which come first. */
export const recordsRestored = store((records) => {
  const numbers = records.getAllKeys();
  const texts = records.getAll();
  texts.onsuccess = () => {
    const own = [...waiting];
    waiting.clear();
    numbers.result.forEach((number, index) => waiting.set(number as number, texts.result[index] as string));
    for (const [number, text] of own) waiting.set(number, text);
    dropOldest();
  };
});

export function addRecord(text: string): void {
  const number = (latest = Math.max(latest + 1, Date.now() * 1000));
  waiting.set(number, text);
  void store((records) => records.put(text, number));
  dropOldest();
}

export function removeRecords(numbers: number[]): void {
  for (const number of numbers) waiting.delete(number);
  void store((records) => {
    for (const number of numbers) records.delete(number);
  });
}

function dropOldest(): void {
  const surplus = waiting.size - MOST;
  if (surplus > 0) removeRecords([...waiting.keys()].slice(0, surplus));
}

export const waitingRecords = (): ReadonlyMap<number, string> => waiting;
