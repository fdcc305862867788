import type { ItemTable } from '@app/services/userData';

export { EMPTY_SYNC } from '@app/lib/userData/fields';

/** The backend's tables in the order in which a sync reads them. */
export const ITEM_TABLES = [
  'collection_items',
  'watchlist',
  'collection_sales',
] as const satisfies ItemTable[];
