/**
 * Large files that a server builds anew now and then, one for each category. The last good copy stays on the device and
 * is used for half a day, or for as long as there is no newer one to be had.
 */
import type { CategoryId } from '@formats/cardData';
import { isMissingObjectResponse } from '@app/lib/catalog/dataManifest';
import { fetchWithTimeout } from '@app/lib/catalog/service/transport';
import { isNetworkOnline } from '@app/lib/network/flag';
import { recordErrorOnce } from '@app/utils/logs';
import { keyValueStore, loadLargeTexts, NotLoadedError } from '@platform/keyValue';
import { createSignal } from '@platform/signal';

export const INDEX_TTL_MS = 43_200_000;
export const INDEX_FETCH_TIMEOUT_MS = 20_000;

export interface FileReference {
  publicUrl: string;
  /** A label that changes whenever the file's content does. */
  versionLabel: string;
}

/** Knows where a category's file is at the moment. */
export interface IndexFileLocator {
  /** Null when there is none; fails when nobody could be asked. */
  locate(category: CategoryId): Promise<FileReference | null>;
  /** After a file was gone from its address: null when it is still said to be there, else where it is now, if anywhere. */
  afterMissing(category: CategoryId, url: string): Promise<{ relisted: FileReference | null } | null>;
}

export interface IndexFileEntry<Payload> {
  versionLabel: string;
  fetchedAt: number;
  payload: Payload;
}

export interface IndexFileStore<Payload> {
  /** The file that the device has, if any. The same entry until a new file has come. */
  peek(category: CategoryId): IndexFileEntry<Payload> | null;
  /** Refreshes the file if it is old. Fails only when there is no file at all. */
  ensure(category: CategoryId): Promise<IndexFileEntry<Payload> | null>;
  /** Calls the listener after every new file, of whatever category; returns an unsubscribe function. */
  subscribe(listener: () => void): () => void;
}

export class IndexFileHttpError extends Error {
  override name = 'IndexFileHttpError';
  constructor(
    readonly status: number,
    /** True when the file is gone from its address. */
    readonly missing: boolean,
  ) {
    super(`index file HTTP ${status}`);
  }
}

export class IndexFileInvalidError extends Error {
  override name = 'IndexFileInvalidError';
  constructor(type: string, category: CategoryId) {
    super(`invalid ${type} payload for category ${category}`);
  }
}

interface Options<Payload> {
  /** The name of the file's kind in reports. */
  type: string;
  keyPrefix: string;
  /** Null for what is no such file. */
  validate: (raw: unknown, category: CategoryId) => Payload | null;
  locator: IndexFileLocator;
}

export function createIndexFileStore<Payload>({
  type,
  keyPrefix,
  validate,
  locator,
}: Options<Payload>): IndexFileStore<Payload> {
  const entries = new Map<CategoryId, IndexFileEntry<Payload> | null>();
  const loads = new Map<CategoryId, Promise<IndexFileEntry<Payload> | null>>();
  const changed = createSignal();

  function readStored(category: CategoryId): IndexFileEntry<Payload> | null {
    const text = keyValueStore().getText(keyPrefix + category);
    try {
      const { versionLabel, fetchedAt, payload: raw } = JSON.parse(text || 'null') ?? {};
      if (typeof versionLabel !== 'string' || typeof fetchedAt !== 'number') return null;
      const payload = validate(raw, category);
      return payload && { versionLabel, fetchedAt, payload };
    } catch {
      return null;
    }
  }

  function peek(category: CategoryId) {
    const known = entries.get(category);
    if (known !== undefined) return known;
    try {
      const entry = readStored(category);
      entries.set(category, entry);
      return entry;
    } catch (error) {
      // The file may turn out to be there once the large texts have loaded.
      if (error instanceof NotLoadedError) loadLargeTexts().then(changed.emit, recordErrorOnce);
      return null;
    }
  }

  async function download(category: CategoryId, reference: FileReference) {
    const response = await fetchWithTimeout(reference.publicUrl, {}, INDEX_FETCH_TIMEOUT_MS);
    if (!response.ok) {
      const body = await response.text().catch(() => null);
      throw new IndexFileHttpError(response.status, isMissingObjectResponse(response.status, body || null));
    }
    const payload = validate(await response.json(), category);
    if (!payload) throw new IndexFileInvalidError(type, category);
    return { versionLabel: reference.versionLabel, fetchedAt: Date.now(), payload };
  }

  async function fetchListed(category: CategoryId, reference: FileReference) {
    try {
      return await download(category, reference);
    } catch (error) {
      if (!(error instanceof IndexFileHttpError && error.missing)) throw error;
      const answer = await locator.afterMissing(category, reference.publicUrl);
      if (!answer) throw error;
      return answer.relisted && download(category, answer.relisted);
    }
  }

  function keep(category: CategoryId, entry: IndexFileEntry<Payload>) {
    entries.set(category, entry);
    try {
      keyValueStore().set(keyPrefix + category, JSON.stringify(entry));
    } catch (error) {
      recordErrorOnce(error);
    }
    changed.emit();
  }

  async function load(category: CategoryId) {
    // Only then is it known whether there is a stored copy. One that can't be read is fetched anew.
    await loadLargeTexts().catch(recordErrorOnce);
    const stored = peek(category);
    const reference = await locator.locate(category).catch((error) => {
      if (stored) return null;
      throw error;
    });
    if (!reference) return stored;
    const age = stored ? Date.now() - stored.fetchedAt : -1;
    const isCurrent = stored?.versionLabel === reference.versionLabel && age >= 0 && age < INDEX_TTL_MS;
    if (isCurrent) return stored;
    try {
      const entry = await fetchListed(category, reference);
      if (!entry) return stored;
      keep(category, entry);
      return entry;
    } catch (error) {
      if (isWorthReporting(error)) recordErrorOnce(error);
      if (stored) return stored;
      throw error;
    }
  }

  return {
    peek,
    ensure(category) {
      const running = loads.get(category);
      if (running) return running;
      const started = load(category).finally(() => loads.delete(category));
      loads.set(category, started);
      return started;
    },
    subscribe: changed.subscribe,
  };
}

function isWorthReporting(error: unknown): boolean {
  if (error instanceof IndexFileInvalidError) return true;
  if (error instanceof IndexFileHttpError) return !error.missing;
  // A timeout is never reported, and other errors only while there is a network: without one they are to be expected.
  return !(error instanceof DOMException && error.name === 'AbortError') && isNetworkOnline();
}
