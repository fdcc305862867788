/** Item records from the shared cache. What a screen shows stays there for as long as the screen does. */
import { useEffect, useId, useMemo, useState, useSyncExternalStore } from 'react';
import { recordErrorOnce } from '@app/utils/logs';
import { ensureItems, getItemCacheVersion, peekItem, pin, subscribeItemCache, unpin } from '../itemCache';
import type { CatalogItem } from '../queries';
import { toItemId } from '../regions';
import { useAnyCatalogVersion } from './status';

/** The record if it is here; never loads it. */
export const usePeekItem = (id: unknown): CatalogItem | undefined =>
  useSyncExternalStore(subscribeItemCache, () => peekItem(id));

export function useItem(id: unknown): { item: CatalogItem | undefined; loading: boolean } {
  const itemId = toItemId(id);
  const item = usePeekItem(itemId);
  const ids = useMemo(() => (itemId === null ? [] : [itemId]), [itemId]);
  const settled = usePinned('useItem', ids);
  return { item, loading: itemId !== null && !item && !settled };
}

/** The records that are here, by their ids' texts. Another list of ids loads anew, so keep the list while it lasts. */
export function useItems(ids: readonly unknown[]): {
  rows: ReadonlyMap<string, CatalogItem>;
  loading: boolean;
} {
  const read = useMemo(() => cachedRows(ids), [ids]);
  const rows = useSyncExternalStore(subscribeItemCache, read);
  return { rows, loading: !usePinned('useItems', ids) };
}

const RETRY_MS = 3000;

/**
 * Loads the items and pins them in the cache; returns whether that is done. Items that couldn't be read don't count as
 * missing.
 */
function usePinned(hook: string, ids: readonly unknown[]): boolean {
  const owner = `${hook}:${useId()}`;
  const catalog = useAnyCatalogVersion();
  const request = useMemo(() => ({ ids, catalog }), [ids, catalog]);
  const [settled, setSettled] = useState<typeof request>();
  useEffect(() => {
    if (!request.ids.length) return;
    let current = true;
    let timer: ReturnType<typeof setTimeout>;
    const load = () =>
      void ensureItems(request.ids).then(
        () => current && setSettled(request),
        (error) => {
          recordErrorOnce(error);
          if (current) timer = setTimeout(load, RETRY_MS);
        },
      );
    pin(owner, request.ids);
    load();
    return () => {
      current = false;
      clearTimeout(timer);
      unpin(owner);
    };
  }, [owner, request]);
  return settled === request || !ids.length;
}

/** Reads the same map until one of its records has changed. */
function cachedRows(ids: readonly unknown[]): () => ReadonlyMap<string, CatalogItem> {
  let rows = new Map<string, CatalogItem>();
  let version: number | undefined;
  return () => {
    if (version === getItemCacheVersion()) return rows;
    version = getItemCacheVersion();
    const found = ids.flatMap((id): [string, CatalogItem][] => {
      const item = peekItem(id);
      return item ? [[String(id), item]] : [];
    });
    const isSame = found.length === rows.size && found.every(([id, item]) => rows.get(id) === item);
    if (!isSame) rows = new Map(found);
    return rows;
  };
}
