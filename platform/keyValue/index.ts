/**
 * Small things that are kept by name and read at once: settings, markers, the last good copy of an answer.
 *
 * Everything stands in memory. `loadKeyValues` fills it before the app starts, except for the large texts, which
 * `loadLargeTexts` brings after the first paint. Changes go to the disk at the end of the step that made them; those of
 * one step are stored together or not at all. Only one page may use it at a time: another's changes are not seen.
 */
import { appState } from '@platform/appState';
import { storageLoss } from '@platform/restart';
import { StorageLostError } from '@platform/storage';
import { isLarge, openDatabase, readLargeText, readSmallValues, write, type Value } from './database';
import { forgetHandedOver, handedOver, handOver } from './handover';

export { forgetHandedOver } from './handover';

/** The value may well exist, but it has not been read from the disk yet. */
export class NotLoadedError extends Error {
  override name = 'NotLoadedError';
}

export interface KeyValueStore {
  /** The getters answer null for a key that is absent or holds a value of another kind. */
  getText(key: string): string | null;
  getNumber(key: string): number | null;
  getBoolean(key: string): boolean | null;
  has(key: string): boolean;
  keys(prefix?: string): string[];
  set(key: string, value: Value): void;
  remove(key: string): void;
  /** Calls the watcher after every change of the key, and when its large text has come; returns an unsubscribe function. */
  watch(key: string, watcher: () => void): () => void;
}

let database: IDBDatabase | undefined;
const values = new Map<string, Value>();
/** The names of large texts that are stored but not loaded yet. */
const awaited = new Set<string>();
const watchers = new Map<string, Set<() => void>>();

const REOPENING_PAUSES_MS = [100, 1000];

let loading: Promise<void> | undefined;
let loadingLargeTexts: Promise<void> | undefined;

/** Must finish before any store is read. After a failure, another call retries. */
export function loadKeyValues(): Promise<void> {
  loading ??= load().catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}

/** Texts of more than some 250,000 characters are not loaded at the start: await this before reading one. */
export function loadLargeTexts(): Promise<void> {
  loadingLargeTexts ??= readAwaited().catch((error) => {
    loadingLargeTexts = undefined;
    throw error;
  });
  return loadingLargeTexts;
}

async function load() {
  const opened = await openDatabase();
  const stored = await readSmallValues(opened, tell);
  for (const [name, value] of stored.values) if (value !== undefined) values.set(name, value);
  for (const name of stored.largeNames) awaited.add(name);
  adopt(opened);
  const left = handedOver();
  for (const [name, value] of left) put(name, value ?? undefined);
  if (left.length > 0) void save(left.map(([name]) => name)).then(forgetHandedOver);
}

function adopt(opened: IDBDatabase) {
  database = opened;
  opened.onclose = reopen;
}

/** The browser has closed the database. Until it is open again, changes are left to the next page. */
let isClosed = false;

/**
 * Reopens the database after the browser closed it: its storage process has failed, or the user has cleared the page's
 * data while the app was running. Safari refuses that to this page for ever, and gives it to the next one.
 */
async function reopen() {
  isClosed = true;
  void saveAgain(unsaved);
  let cause: unknown;
  for (const pause of REOPENING_PAUSES_MS) {
    // Waits before each retry, since the browser is still busy with whatever made it close the database.
    await new Promise((resolve) => setTimeout(resolve, pause));
    try {
      adopt(await openDatabase());
      isClosed = false;
      await Promise.all([saveAgain(unsaved), save([...values.keys()])]);
      return forgetHandedOver();
    } catch (error) {
      cause = error;
    }
  }
  storageLoss.emit(new StorageLostError('The stored settings can’t be reached any more', { cause }));
}

async function readAwaited() {
  await loadKeyValues();
  // One by one: each keeps the page busy for a moment, and drawing goes on in between.
  for (const name of awaited) {
    const value = await readLargeText(database!, name, tell);
    // The text was changed or deleted in the meantime, so the stored one is outdated.
    if (!awaited.delete(name)) continue;
    if (value !== undefined) values.set(name, value);
    notify(name);
  }
}

let changed = new Set<string>();
/** The names of changes that aren't known to be stored, grouped by transaction. */
const unsaved = new Set<string[]>();
/** Those of them that the database has refused. The others are on their way. */
const refused = new Set<string[]>();

function change(name: string, value?: Value) {
  if (!database) throw new NotLoadedError(`${name} was written before the stored values were loaded`);
  put(name, value);
  if (changed.size === 0) queueMicrotask(saveChanged);
  changed.add(name);
  notify(name);
}

function put(name: string, value?: Value) {
  awaited.delete(name);
  if (value === undefined) values.delete(name);
  else values.set(name, value);
}

function saveChanged() {
  const names = [...changed];
  changed = new Set();
  void save(names);
}

async function save(names: string[]) {
  unsaved.add(names);
  refused.delete(names);
  try {
    if (isClosed) return leaveToNextPage();
    await write(
      database!,
      names.map((name) => [name, values.get(name)]),
    );
    unsaved.delete(names);
  } catch (error) {
    refused.add(names);
    tell(error);
  }
}

/** Large texts stay behind: they can be downloaded again, and there is no room for them. */
function leaveToNextPage() {
  const names = new Set([...unsaved].flat().filter((name) => !isLarge(values.get(name))));
  handOver([...names].map((name) => [name, values.get(name) ?? null]));
}

const saveAgain = (changes: ReadonlySet<string[]>) => Promise.all([...changes].map(save));
// Retries when the app is hidden or shown: the user may have freed space elsewhere, and a hidden app may be closed
// without another chance. What is on its way isn't sent twice, or the last changes of a page that closes would wait
// behind it and be lost.
appState.watch(() => void saveAgain(refused));

const failureWatchers = new Set<(error: unknown) => void>();

/**
 * Calls the watcher when changes could not be stored (a `StorageFullError` when there is no room) or when a stored
 * value turns out to be lost. Changes stay in memory and are tried again whenever the app is left or comes back.
 */
export function watchFailures(watcher: (error: unknown) => void): () => void {
  failureWatchers.add(watcher);
  return () => void failureWatchers.delete(watcher);
}

function tell(error: unknown) {
  if (failureWatchers.size === 0) reportError(error);
  for (const watcher of [...failureWatchers]) watcher(error);
}

function notify(name: string) {
  for (const watcher of [...(watchers.get(name) ?? [])]) watcher();
}

function read(name: string) {
  if (!database || awaited.has(name)) throw new NotLoadedError(`${name} has not been loaded yet`);
  return values.get(name);
}

/** The store of that name; each has keys of its own. */
export function keyValueStore(store = 'default'): KeyValueStore {
  const start = `${store}/`;
  return {
    getText(key) {
      const value = read(start + key);
      return typeof value === 'string' ? value : null;
    },
    getNumber(key) {
      const value = read(start + key);
      return typeof value === 'number' ? value : null;
    },
    getBoolean(key) {
      const value = read(start + key);
      return typeof value === 'boolean' ? value : null;
    },
    has(key) {
      return awaited.has(start + key) || read(start + key) !== undefined;
    },
    keys(prefix = '') {
      if (!database) throw new NotLoadedError(`The keys of ${store} have not been loaded yet`);
      return [...values.keys(), ...awaited]
        .filter((name) => name.startsWith(start + prefix))
        .map((name) => name.slice(start.length));
    },
    set: (key, value) => change(start + key, value),
    remove: (key) => change(start + key),
    watch(key, watcher) {
      const name = start + key;
      const ofKey = watchers.get(name) ?? new Set();
      watchers.set(name, ofKey.add(watcher));
      return () => void ofKey.delete(watcher);
    },
  };
}
