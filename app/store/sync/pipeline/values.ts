/** The fields of a list or watchlist that a rollback restores. */
import type { ListRecord, WatchlistRecord } from '@app/lib/userData/reads';

export type ListMeta = Omit<ListRecord, 'id'>;

export const listMeta = ({ id: _, ...fields }: ListRecord): ListMeta => fields;

/** Which watchlist is the default is a unit of its own. */
export type WatchlistFields = Omit<WatchlistRecord, 'id' | 'isDefault'>;

export const watchlistFields = ({ id: _, isDefault: __, ...fields }: WatchlistRecord): WatchlistFields =>
  fields;
