/**
 * The state of the catalogue, which every screen may read without touching its database: which categories are
 * installed, what an install is doing right now, and whether content has changed since it was last read.
 */
import { keyValueStore } from '@platform/keyValue';
import { createSignal } from '@platform/signal';
import { clearAllBootstrapBackoffs } from './bootstrap/backoff';
import { CATALOG_SCHEMA_VERSION } from './dataManifest/schemaVersions';
import { CATEGORY_IDS, type CategoryId } from './regions';
import { readStoredJson } from '@app/utils/storedJson';
import { anything, fieldsOf } from '@app/utils/validation';

export type CategoryPhase = 'idle' | 'queued' | 'downloading' | 'waiting' | 'installing' | 'ready' | 'error';

export interface InstallStatus {
  status: CategoryPhase;
  /** From 0 to 1. */
  progress: number;
  /** What the user is told of the last failure. */
  error: string | null;
  errorKind?: 'storage' | 'other';
}

type PerCategory<Value> = Readonly<Record<CategoryId, Value>>;
type Known<Value> = Readonly<Partial<Record<CategoryId, Value>>>;

export interface CatalogStatus {
  /** The schema version that a category was installed with. */
  bootstrapped: Known<number>;
  category: PerCategory<Readonly<InstallStatus>>;
  /** The files that the scanner recognises cards by. */
  hash: PerCategory<Readonly<InstallStatus>>;
  /** These three only tell that something has changed; they start at 0 with the app. */
  catalogVersion: PerCategory<number>;
  valuesVersion: PerCategory<number>;
  hashVersion: PerCategory<number>;
  valuesSyncedAt: Known<number>;
}

const KEY_BOOTSTRAPPED = 'catalog.bootstrapped';
const KEY_LAST_CHECK = 'catalog.lastCheckAt';
const KEY_PRICED = 'catalog.pricedAt';
const valuesSyncedAtKey = (category: CategoryId) => `catalog.valuesSyncedAt.${category}`;

const stored = keyValueStore();
const changed = createSignal();
// Built at the first question: this module may load before the stored values have.
let current: CatalogStatus | undefined;

export function getCatalogStatus(): CatalogStatus {
  return (current ??= firstStatus());
}

export const subscribeCatalogStatus = changed.subscribe;

/**
 * A newer schema brings columns that only a new snapshot fills, so what was installed under an older one has to be
 * installed again before it is of use.
 */
export const isCategoryReady = (category: CategoryId): boolean =>
  isInstalled(getCatalogStatus().bootstrapped[category]);

export const isAnyInstalled = (): boolean => CATEGORY_IDS.some(isCategoryReady);

export const needsBootstrap = (category: CategoryId): boolean => !isCategoryReady(category);

export function markBootstrapped(category: CategoryId, version: number): void {
  const bootstrapped = { ...getCatalogStatus().bootstrapped, [category]: version };
  stored.set(KEY_BOOTSTRAPPED, JSON.stringify(bootstrapped));
  commit({ bootstrapped });
}

/** Forgets every installation. */
export function clearBootstrapped(): void {
  stored.remove(KEY_BOOTSTRAPPED);
  stored.remove(KEY_PRICED);
  for (const category of CATEGORY_IDS) stored.remove(valuesSyncedAtKey(category));
  clearAllBootstrapBackoffs();
  commit({ bootstrapped: {}, category: forEach(() => IDLE), valuesSyncedAt: {} });
}

export function setBootstrapStatus(category: CategoryId, patch: Partial<InstallStatus>): void {
  const { category: entries } = getCatalogStatus();
  const begun = patch.progress !== undefined && !patch.status && entries[category].status === 'idle';
  const entry = { ...entries[category], ...patch, ...(begun && { status: 'downloading' as const }) };
  commit({ category: { ...entries, [category]: entry } });
}

export function setHashStatus(category: CategoryId, patch: Partial<InstallStatus>): void {
  const { hash } = getCatalogStatus();
  commit({ hash: { ...hash, [category]: { ...hash[category], ...patch } } });
}

export const bumpCatalogVersion = (category: CategoryId): void => bump('catalogVersion', category);
export const bumpValuesVersion = (category: CategoryId): void => bump('valuesVersion', category);
export const bumpHashVersion = (category: CategoryId): void => bump('hashVersion', category);

export function setValuesSyncedAt(category: CategoryId, time = Date.now()): void {
  stored.set(valuesSyncedAtKey(category), time);
  commit({ valuesSyncedAt: { ...getCatalogStatus().valuesSyncedAt, [category]: time } });
}

/** When the last check for updates ran. Some of its jobs may have failed. */
export const getLastCheckAt = (): number | null => stored.getNumber(KEY_LAST_CHECK);
export const setLastCheckAt = (time: number): void => stored.set(KEY_LAST_CHECK, time);

/** When the device last had all prices that there were. */
export const getPricedAt = (): number | null => stored.getNumber(KEY_PRICED);
export const setPricedAt = (time: number): void => stored.set(KEY_PRICED, time);
export const subscribePricedAt = (listener: () => void) => stored.watch(KEY_PRICED, listener);

const IDLE: Readonly<InstallStatus> = { status: 'idle', progress: 0, error: null };
const READY: Readonly<InstallStatus> = { status: 'ready', progress: 1, error: null };

const isInstalled = (version: number | undefined) => version === CATALOG_SCHEMA_VERSION;

const forEach = <Value>(valueOf: (category: CategoryId) => Value): PerCategory<Value> =>
  Object.fromEntries(CATEGORY_IDS.map((category) => [category, valueOf(category)])) as PerCategory<Value>;

/** Leaves out the categories that have no value. */
const known = (valueOf: (category: CategoryId) => unknown): Known<number> =>
  Object.fromEntries(
    CATEGORY_IDS.map((category) => [category, valueOf(category)]).filter(
      ([, value]) => typeof value === 'number',
    ),
  );

function firstStatus(): CatalogStatus {
  const versions = fieldsOf(readStoredJson(KEY_BOOTSTRAPPED, anything));
  const bootstrapped = known((category) => versions[category]);
  return {
    bootstrapped,
    category: forEach((category) => (isInstalled(bootstrapped[category]) ? READY : IDLE)),
    hash: forEach(() => IDLE),
    catalogVersion: forEach(() => 0),
    valuesVersion: forEach(() => 0),
    hashVersion: forEach(() => 0),
    valuesSyncedAt: known((category) => stored.getNumber(valuesSyncedAtKey(category))),
  };
}

function bump(counter: 'catalogVersion' | 'valuesVersion' | 'hashVersion', category: CategoryId): void {
  const counts = getCatalogStatus()[counter];
  commit({ [counter]: { ...counts, [category]: counts[category] + 1 } });
}

function commit(change: Partial<CatalogStatus>): void {
  current = { ...getCatalogStatus(), ...change };
  changed.emit();
}
