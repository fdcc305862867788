/**
 * An LRU cache of item records, one object per item for the whole app. It keeps the records used last and those that
 * open screens have pinned, remembers which ids don't exist, and lets concurrent requests for an id share one query.
 */
import { recordErrorOnce } from '@app/utils/logs';
import { whenIdle } from '@platform/idle';
import { createSignal } from '@platform/signal';
import { fetchItemRows, type CatalogItem } from './queries';
import { toItemId, type ItemId, type CategoryId } from './regions';

export const ITEM_CACHE_CAPACITY = 10_000;
const PIN_HEADROOM = 1000;
const RELOAD_BATCH = 500;
const RELOAD_WITHIN_MS = 500;

/** In the order of their last use, the least recent first. */
const entries = new Map<ItemId, CatalogItem>();
const missing = new Set<ItemId>();
const pinsOfOwner = new Map<string, ReadonlySet<ItemId>>();
const pinCounts = new Map<ItemId, number>();

interface Load {
  done: Promise<void>;
  /** Ids that changed in the database during a read, whose result is then stale. */
  outdated: Set<ItemId>;
  /** A whole category was replaced meanwhile. */
  allOutdated: boolean;
}
const loads = new Map<ItemId, Load>();

let version = 0;
const changed = createSignal();

export const subscribeItemCache = changed.subscribe;

/** Rises whenever records came, changed or went. */
export const getItemCacheVersion = (): number => version;

/** The cached item. Neither loads it nor counts as a use of it. */
export function peekItem(id: unknown): CatalogItem | undefined {
  const itemId = toItemId(id);
  return itemId === null ? undefined : entries.get(itemId);
}

/** Done when every id is here or known not to exist; fails when one can't be read. */
export async function ensureItems(ids: readonly unknown[]): Promise<void> {
  const wanted = new Set<ItemId>();
  const waiting = new Set<Promise<void>>();
  for (const id of itemIds(ids)) {
    const entry = entries.get(id);
    const load = loads.get(id);
    if (entry) putNewest(entry);
    else if (missing.has(id)) continue;
    else if (load) waiting.add(load.done);
    else wanted.add(id);
  }
  if (wanted.size) waiting.add(startLoad([...wanted]));
  await Promise.all(waiting);
}

/** Keeps these items for the owner, in place of those it had pinned before. */
export function pin(owner: string, ids: readonly unknown[]): void {
  release(owner);
  const pinned = new Set(itemIds(ids));
  pinsOfOwner.set(owner, pinned);
  for (const id of pinned) pinCounts.set(id, (pinCounts.get(id) ?? 0) + 1);
  if (evict()) notify();
}

export function unpin(owner: string): void {
  release(owner);
  if (evict()) notify();
}

/** To be called when these items have changed in the database. */
export function invalidateItems(ids: Iterable<ItemId>): void {
  const stale: ItemId[] = [];
  for (const id of ids) {
    missing.delete(id);
    if (entries.has(id)) stale.push(id);
    else loads.get(id)?.outdated.add(id);
  }
  reloadWhenIdle(stale);
}

/** A category's whole content was replaced. What open screens show stays until its new record has come. */
export function clearCategory(category: CategoryId): void {
  for (const load of loads.values()) load.allOutdated = true;
  const stale: ItemId[] = [];
  for (const [id, { categoryId }] of entries) {
    if (categoryId !== category) continue;
    if (pinCounts.has(id)) stale.push(id);
    else entries.delete(id);
  }
  missing.clear();
  notify();
  reloadWhenIdle(stale);
}

function notify(): void {
  version++;
  changed.emit();
}

const itemIds = (ids: readonly unknown[]): ItemId[] => ids.map(toItemId).filter((id) => id !== null);

function putNewest(item: CatalogItem): void {
  entries.delete(item.id);
  entries.set(item.id, item);
}

function release(owner: string): void {
  for (const id of pinsOfOwner.get(owner) ?? []) {
    const others = pinCounts.get(id)! - 1;
    if (others) pinCounts.set(id, others);
    else pinCounts.delete(id);
  }
  pinsOfOwner.delete(owner);
}

/** Evicts what exceeds the limit; returns whether anything did. */
function evict(): boolean {
  let surplus = entries.size - Math.max(ITEM_CACHE_CAPACITY, pinCounts.size + PIN_HEADROOM);
  const before = entries.size;
  for (const id of entries.keys()) {
    if (surplus <= 0) break;
    if (pinCounts.has(id)) continue;
    entries.delete(id);
    surplus--;
  }
  return entries.size < before;
}

function startLoad(ids: readonly ItemId[]): Promise<void> {
  const load: Load = { done: read(), outdated: new Set(), allOutdated: false };
  for (const id of ids) loads.set(id, load);
  return load.done;

  async function read(): Promise<void> {
    let items: CatalogItem[];
    try {
      items = await fetchItemRows(ids);
    } finally {
      for (const id of ids) loads.delete(id);
    }
    store(items, ids, load);
  }
}

function store(items: readonly CatalogItem[], asked: readonly ItemId[], load: Load): void {
  for (const item of items) {
    putNewest(item);
    missing.delete(item.id);
  }
  evict();
  const found = new Set(items.map(({ id }) => id));
  const isOutdated = (id: ItemId) => load.allOutdated || load.outdated.has(id);
  for (const id of asked) if (!found.has(id) && !isOutdated(id)) missing.add(id);
  notify();
  reloadWhenIdle([...found].filter((id) => isOutdated(id) && entries.has(id)));
}

function reloadWhenIdle(ids: readonly ItemId[]): void {
  for (let start = 0; start < ids.length; start += RELOAD_BATCH) {
    const batch = ids.slice(start, start + RELOAD_BATCH);
    whenIdle(() => void reload(batch).catch(recordErrorOnce), RELOAD_WITHIN_MS);
  }
}

async function reload(ids: readonly ItemId[]): Promise<void> {
  const items = new Map((await fetchItemRows(ids)).map((item) => [item.id, item]));
  for (const id of ids) {
    if (!entries.has(id)) continue;
    const item = items.get(id);
    // Setting an entry that is there keeps its place among the others.
    if (item) entries.set(id, item);
    else entries.delete(id);
  }
  notify();
}
