/** The user's collection as the app works with it. Ids are the decimal texts of their integers in the database. */
import type { Copies } from './details';
import type { WatchVersion } from './fields';

export type { SyncState } from './fields';

/** Owned copies of one version of a card in one list. */
export interface CollectionRow extends Copies {
  clientId: string;
  listId: string;
  itemId: string;
  /** The backend's id; null until it has confirmed the row. */
  id: number | null;
  /** The backend's times, as it sent them. They travel with the row, so that a copy that is put back keeps its date. */
  createdAt: string | null;
  updatedAt: string | null;
}

type AlwaysWritten = Pick<Copies, 'variant' | 'condition' | 'quantity'>;

/**
 * What a row of a list is to become. A field that is left out keeps what is stored, and null clears it; a price and its
 * currency count as one field. The quantity is the new number of copies, not a difference; the row goes at 0.
 */
export interface RowWrite extends AlwaysWritten, Partial<Omit<Copies, keyof AlwaysWritten>> {
  clientId: string;
  itemId: string;
  id?: number | null;
  /**
   * The quantity was counted on from the stored one, by "+", "−" or added copies, and not typed: where another device has
   * changed that meanwhile, the difference counts.
   */
  isCountedOn?: boolean;
}

/** A change of a row that is there may also leave out what the others always name. */
export type RowPatch = Omit<RowWrite, keyof AlwaysWritten> & Partial<AlwaysWritten>;

export interface ListRecord {
  /** Below zero until the backend has given the list its own. */
  id: string;
  name: string;
  description: string;
  image: string;
  isPrivate: boolean;
  /** Milliseconds since the epoch, as all times that aren't the backend's texts. */
  createdAt: number;
  updatedAt: number;
}

export interface ListCounts {
  totalCount: number;
  uniques: number;
  variantCounts: VariantCounts;
}

/** Printing code → number of copies. */
export type VariantCounts = Record<string, number>;

/** Item id → number of copies of each printing. */
export type CardCounts = ReadonlyMap<string, VariantCounts>;

export interface WatchlistRecord {
  id: string;
  name: string;
  isDefault: boolean;
  /** Null until the backend has told. */
  isPrivate: boolean | null;
  linkKey: string | null;
  createdAt: number;
  updatedAt: number;
}

/** One watched version of an item. */
export interface WatchlistEntry extends WatchVersion {
  clientId: string;
  itemId: string;
  /** The backend's id; empty until it has confirmed the entry. */
  rowId: string;
  addedAt: number;
}

/** Entry client id → entry. */
export type EntriesById = Record<string, WatchlistEntry>;

/** Item id → its watched versions. */
export type EntriesByItem = ReadonlyMap<string, EntriesById>;
