/**
 * Names for the units of the user's data that a change can touch. A key without a bar names a list or a watchlist, one
 * with a bar something in it.
 */
import type { ItemTable, ItemTableRows } from '@app/services/userData';

export type WriteKey = string;

/** A list or a watchlist. */
export type ContainerKind = 'c' | 'w';

export const containerKey = (kind: ContainerKind, id: string): WriteKey => `${kind}:${id}`;

/** Which watchlist is the default. */
export const WATCHLIST_DEFAULT_KEY: WriteKey = 'w:default';

export const rowKey = (listId: string, clientId: string): WriteKey => `c:${listId}|${clientId}`;
export const watchlistEntryKey = (watchlistId: string, clientId: string): WriteKey =>
  `w:${watchlistId}|${clientId}`;
export const saleKey = (clientId: string): WriteKey => `s:${clientId}|`;

/** When the list was last changed. */
export const listTimeKey = (listId: string): WriteKey => `c:${listId}|updatedAt`;

export const parseListTimeKey = (key: WriteKey): string | null =>
  /^c:([^|]+)\|updatedAt$/.exec(key)?.[1] ?? null;

type ServerRow = ItemTableRows[ItemTable];

/** The list or watchlist that the backend has the row in; empty for none. */
export function rowContainerId(row: ServerRow): string {
  const id = 'watchlist_id' in row ? row.watchlist_id : row.collection_id;
  return id === null ? '' : String(id);
}

export function rowItemKey(table: ItemTable, row: ServerRow): WriteKey {
  if (table === 'collection_sales') return saleKey(row.client_id);
  const keyOf = table === 'collection_items' ? rowKey : watchlistEntryKey;
  return keyOf(rowContainerId(row), row.client_id);
}

export type ParsedItemKey =
  { kind: ContainerKind; containerId: string; clientId: string } | { kind: 's'; clientId: string };

const UUID = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}';
const IN_CONTAINER = new RegExp(`^([cw]):([^|]+)\\|(${UUID})$`);
const SALE = new RegExp(`^s:(${UUID})\\|$`);

/** Null for keys that name no copies, watched version or sale. */
export function parseItemKey(key: WriteKey): ParsedItemKey | null {
  const [, sale] = SALE.exec(key) ?? [];
  if (sale) return { kind: 's', clientId: sale };
  const [, kind, containerId, clientId] = IN_CONTAINER.exec(key) ?? [];
  return clientId ? { kind: kind as ContainerKind, containerId: containerId!, clientId } : null;
}

/** Aliases map the temporary id of a list or watchlist to the id that the backend has given it since. */
export const NO_ALIASES: Readonly<Record<string, string>> = Object.freeze({});

export const resolveAlias = (aliases: Readonly<Record<string, string>>, id: string): string =>
  aliases[id] ?? id;
