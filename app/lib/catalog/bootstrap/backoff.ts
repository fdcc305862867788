import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { keyValueStore } from '@platform/keyValue';
import { readStoredJson } from '@app/utils/storedJson';
import { number, object, textOrNull } from '@app/utils/validation';

/** Installs that failed for a reason that stays: when they may be tried again without the user asking. */
export interface BootstrapBackoff {
  /** How many installs have failed in a row. */
  failures: number;
  nextAt: number;
  /** The message that the user has seen. */
  error: string | null;
}

export const BACKOFF_BASE_MS = 15 * 60_000;
export const BACKOFF_MAX_MS = 6 * 60 * 60_000;

const storage = keyValueStore();
const keyOf = (category: CategoryId) => `catalog.bootstrapBackoff.${category}`;

/** The back-off while it holds. */
export function getBootstrapBackoff(category: CategoryId, now = Date.now()): BootstrapBackoff | null {
  const stored = read(category);
  if (!stored || now >= stored.nextAt) return null;
  // Further ahead than any wait: the device's clock was set back.
  return stored.nextAt - now <= BACKOFF_MAX_MS ? stored : null;
}

export function recordBootstrapFailure(category: CategoryId, error: string, now = Date.now()): void {
  const failures = (read(category)?.failures ?? 0) + 1;
  const wait = Math.min(BACKOFF_BASE_MS * 2 ** Math.min(failures - 1, 16), BACKOFF_MAX_MS);
  const backoff: BootstrapBackoff = { failures, nextAt: now + wait, error };
  storage.set(keyOf(category), JSON.stringify(backoff));
}

export const clearBootstrapBackoff = (category: CategoryId): void => storage.remove(keyOf(category));

export const clearAllBootstrapBackoffs = (): void => CATEGORY_IDS.forEach(clearBootstrapBackoff);

const backoffs = object<BootstrapBackoff>({ failures: number, nextAt: number, error: textOrNull });
const read = (category: CategoryId) => readStoredJson(keyOf(category), backoffs);
