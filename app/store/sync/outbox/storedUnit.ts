import { getEntry, getList, getRow, getSale, getWatchlist, getWatchlists } from '@app/lib/userData/reads';
import { parseItemKey, WATCHLIST_DEFAULT_KEY, type WriteKey } from '../keys';
import { isTempId } from '../pending';
import { unitOf, type Unit } from './units';

/** The unit as the device has it now. */
export const storedUnit = (key: WriteKey): Unit => unitOf(key, storedValue(key));

function storedValue(key: WriteKey): unknown {
  if (key === WATCHLIST_DEFAULT_KEY) return [...getWatchlists().values()].find((one) => one.isDefault)?.id;
  const item = parseItemKey(key);
  if (!item) return key.startsWith('w:') ? getWatchlist(key.slice(2)) : getList(key.slice(2));
  if (item.kind === 's') return getSale(item.clientId);
  const entry = item.kind === 'w' ? getEntry(item.clientId) : undefined;
  const row = item.kind === 'c' ? getRow(item.clientId) : undefined;
  // What was put into a new list may have arrived with it, and the backend has given that list another id.
  const isThere = isTempId(item.containerId) || item.containerId === (entry?.watchlistId ?? row?.listId);
  return isThere ? (entry ?? row) : undefined;
}
