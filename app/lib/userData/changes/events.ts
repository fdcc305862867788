/**
 * Tells screens what a write changed. Each key has a version; whoever remembers the one it read for knows by comparing
 * whether it must read again, and needs no database for that.
 */
import { recordErrorOnce } from '@app/utils/logs';
import { cellKey, type ChangeBuilder } from './builder';
import type { OwnedChange } from './owned';

export interface ChangeCounters {
  /** Rises when all data is deleted: then nothing that was read before holds. */
  epoch: number;
  listIndex: number;
  listSet: number;
  watchlistIndex: number;
  watchlistItems: number;
  watchlistMembership: number;
  sync: number;
  sales: number;
  owned: number;
  ownedMembership: number;
  cells: number;
}

interface JournalEntry {
  /** The list's counter after the write. */
  v: number;
  items: string[];
}

const JOURNAL_LENGTH = 64;

const totals: ChangeCounters = {
  epoch: 0,
  listIndex: 0,
  listSet: 0,
  watchlistIndex: 0,
  watchlistItems: 0,
  watchlistMembership: 0,
  sync: 0,
  sales: 0,
  owned: 0,
  ownedMembership: 0,
  cells: 0,
};

class KeyCounters {
  readonly #counts = new Map<string, number>();

  count(key: string): number {
    return this.#counts.get(key) ?? 0;
  }

  raise(key: string): number {
    const next = this.count(key) + 1;
    this.#counts.set(key, next);
    return next;
  }

  raiseAll(keys: Iterable<string>): void {
    for (const key of keys) this.raise(key);
  }

  version(key: string): string {
    return `${totals.epoch}:${this.count(key)}`;
  }

  clear(): void {
    this.#counts.clear();
  }
}

const lists = new KeyCounters();
const memberships = new KeyCounters();
const cells = new KeyCounters();
const items = new KeyCounters();
const watchlists = new KeyCounters();
const watched = new KeyCounters();
const journals = new Map<string, JournalEntry[]>();

const subscribers = new Set<() => void>();
const systemListeners = new Set<() => void>();

export const counters = (): ChangeCounters => ({ ...totals });

/** A text that changes with any of these counters, and with the epoch. */
export const globalVersion = (...names: Exclude<keyof ChangeCounters, 'epoch'>[]): string =>
  [totals.epoch, ...names.map((name) => totals[name])].join(':');

export const listVersion = (listId: string): string => lists.version(listId);
export const listMembershipVersion = (listId: string): string => memberships.version(listId);
export const cellVersion = (listId: string, itemId: string): string => cells.version(cellKey(listId, itemId));
export const itemVersion = (itemId: string): string => items.version(itemId);
export const watchlistVersion = (watchlistId: string): string => watchlists.version(watchlistId);
export const watchedVersion = (itemId: string): string => watched.version(itemId);
export const salesVersion = (): string => globalVersion('sales');
export const listCounter = (listId: string): number => lists.count(listId);

/** Called after every change; returns an unsubscribe function. */
export function subscribeUserData(listener: () => void): () => void {
  subscribers.add(listener);
  return () => void subscribers.delete(listener);
}

/** Called after all subscribers. */
export function addSystemListener(listener: () => void): void {
  systemListeners.add(listener);
}

/** The items whose rows in the list changed since its counter stood there; null when that is too long ago to tell. */
export function listJournalSince(listId: string, since: number): string[] | null {
  if (lists.count(listId) === since) return [];
  const journal = journals.get(listId);
  if (!journal?.length || journal[0]!.v > since + 1) return null;
  return [...new Set(journal.filter(({ v }) => v > since).flatMap((entry) => entry.items))];
}

/** Publishes the changes of a committed write. Only `write` calls it. */
export function emit(changes: ChangeBuilder, owned: OwnedChange): void {
  if (changes.wiped) forgetAll();
  else raise(changes, owned);
  for (const listener of [...subscribers, ...systemListeners]) {
    try {
      listener();
    } catch (error) {
      recordErrorOnce(error);
    }
  }
}

function forgetAll(): void {
  for (const name of Object.keys(totals) as (keyof ChangeCounters)[]) totals[name]++;
  for (const each of [lists, memberships, cells, items, watchlists, watched]) each.clear();
  journals.clear();
}

function raise(changes: ChangeBuilder, owned: OwnedChange): void {
  // Touching a cell has also touched its list.
  const changedItems = new Map([...changes.lists].map((listId) => [listId, [] as string[]]));
  for (const key of changes.cells) {
    cells.raise(key);
    const [listId, itemId] = key.split('|') as [string, string];
    changedItems.get(listId)!.push(itemId);
  }
  for (const [listId, itemIds] of changedItems) note(listId, itemIds);
  items.raiseAll(changes.items);
  memberships.raiseAll(changes.listMembership);
  watchlists.raiseAll(changes.watchlists);
  watched.raiseAll(changes.watchedItems);

  if (changes.cells.size) totals.cells++;
  if (changes.listIndex) totals.listIndex++;
  if (changes.listSet) totals.listSet++;
  if (changes.watchlistIndex) totals.watchlistIndex++;
  if (changes.watchlistMembership) totals.watchlistMembership++;
  if (changes.sync) totals.sync++;
  if (changes.sales) totals.sales++;
  if (changes.watchedItems.size) totals.watchlistItems++;
  if (owned.changed) totals.owned++;
  if (owned.membership) totals.ownedMembership++;
}

function note(listId: string, changed: string[]): void {
  const journal = journals.get(listId) ?? [];
  journals.set(listId, journal);
  journal.push({ v: lists.raise(listId), items: changed });
  if (journal.length > JOURNAL_LENGTH) journal.shift();
}
