/** The units of the user's data as plain columns, without ids and times, so that two states of one can be compared. */
import { COPY, SALE_TERMS, WATCHED_VERSION, type Copies, type SaleTerms } from '@app/lib/userData/details';
import type { WatchVersion } from '@app/lib/userData/fields';
import { parseItemKey, WATCHLIST_DEFAULT_KEY, type WriteKey } from '../keys';
import { aliasOf } from '../pending';
import type { ListMeta, WatchlistFields } from '../pipeline/values';

/** Null for a unit that isn't there. */
export type Unit = Readonly<Record<string, unknown>> | null;

export function unitOf(key: WriteKey, value: unknown): Unit {
  if (key === WATCHLIST_DEFAULT_KEY) return { id: typeof value === 'string' ? aliasOf(value) : null };
  if (!value) return null;
  const item = parseItemKey(key);
  if (item) return itemUnit(item.kind, value as { itemId: string });
  if (key.startsWith('w:')) {
    const { name, isPrivate } = value as WatchlistFields;
    return { name, isPrivate };
  }
  const { name, description, image, isPrivate } = value as ListMeta;
  return { name, description, image, isPrivate };
}

function itemUnit(kind: 'c' | 'w' | 's', item: { itemId: string }): Unit {
  const { itemId } = item;
  if (kind === 'w') return { itemId, ...WATCHED_VERSION.toColumns(item as typeof item & WatchVersion) };
  const copies = { itemId, ...COPY.toColumns(item as typeof item & Copies) };
  if (kind === 'c') return copies;
  // The backend works out itself when sold copies were acquired, so that column isn't compared.
  return { ...copies, ...SALE_TERMS.toColumns(item as typeof item & SaleTerms), acquired_at: null };
}
