import { useEffect, useState, useSyncExternalStore } from 'react';
import { subscribeItemCache } from '../itemCache';
import { fetchListKeys, type CatalogItem, type CatalogListKey } from '../queries';
import { idsParam } from '../queries/columns';
import { usePatientAnswer } from '@app/lib/query/answer';
import { RowWindow, type RowId } from './rowWindow';
import { useAnyValuesVersion } from './status';

const NO_KEYS: ReadonlyMap<string, CatalogListKey> = new Map();

export interface ListRows {
  /** By the ids' texts: light rows of the whole list, for sorting and filtering. */
  keys: ReadonlyMap<string, CatalogListKey>;
  /** False while the keys are still those of the list before. */
  keysReady: boolean;
  /** By the ids as given: full records of what was requested, and of what is near it. */
  rows: ReadonlyMap<RowId, CatalogItem>;
  requestRows: (ids: readonly RowId[]) => void;
}

/** Lists of any length. Another list of ids loads anew, so keep the list while it lasts. */
export function useListRows(ids: readonly RowId[], { withKeys = true } = {}): ListRows {
  const version = useAnyValuesVersion();
  const { answer, isCurrent } = usePatientAnswer(
    async () => (withKeys ? keysOf(ids) : NO_KEYS),
    NO_KEYS,
    [ids, withKeys],
    [ids, withKeys, withKeys && version],
  );

  const [visible] = useState(() => new RowWindow());
  const rows = useSyncExternalStore(visible.subscribe, visible.rows);
  useEffect(() => visible.show(ids), [visible, ids]);
  useEffect(() => subscribeItemCache(visible.refresh), [visible]);
  useEffect(() => visible.refresh(), [visible, version]);

  return {
    keys: withKeys && answer ? answer.data : NO_KEYS,
    keysReady: !withKeys || isCurrent,
    rows,
    requestRows: visible.request,
  };
}

async function keysOf(ids: readonly RowId[]): Promise<ReadonlyMap<string, CatalogListKey>> {
  const keys = await fetchListKeys(idsParam(ids).ids);
  return new Map(keys.map((key) => [String(key.id), key]));
}
