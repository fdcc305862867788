/**
 * The parameters of commands that change the collection. Ids are decimal texts; those of lists and watchlists may be
 * temporary ones that the server hasn't replaced yet.
 */
import type { Condition, Grade, WatchVersion } from '@app/lib/userData/fields';

export type { RowWrite } from '@app/lib/userData/records';

/**
 * "Success": applied on the device, or nothing was to be done; the server's answer comes later. "Refused": the
 * collection isn't ready for changes. "Error": it can't be done.
 */
export type BulkAnswer = 'Success' | 'Refused' | 'Error';

/** Called once. The counts of copies come when some scanned cards were left out. */
export type BulkCallback = (answer: BulkAnswer, counts?: { added: number; skipped: number }) => void;

/** The reason for a sync. */
export type SyncReason =
  'session' | 'foreground' | 'online' | 'pull' | 'loading' | 'container' | 'conflict' | 'revert';

type PurchaseDetails = Readonly<{
  purchasePrice?: number | null;
  purchasePriceCurrency?: string | null;
  purchaseDate?: string | null;
  notes?: string | null;
}>;

/** A scanned card on its way into a list. */
export type ScannedCard = Readonly<{
  cardId: string;
  variant?: string;
  /** A printing as the app's older generation named it, still to be translated. */
  v3Variant?: string;
  qty?: number;
  condition?: Condition;
  grade?: Omit<Grade, 'cert'>;
  language?: string;
}>;

export type NewList = Readonly<{
  /** A temporary id to create the list with; without it one is made. */
  id?: string;
  name: string;
  description?: string | null;
  image?: string | null;
  isPrivate?: boolean;
  /** Shows no notice to the user. */
  silent?: boolean;
  /** The list that a new account begins with. */
  isFirst?: boolean;
}>;

export type ListEdit = Omit<NewList, 'id' | 'isFirst'> & Readonly<{ listId: string }>;

export type NewWatchlist = Readonly<{
  tempId?: string;
  name: string;
  makeDefault?: boolean;
  isPrivate?: boolean;
  /** The first item to watch, and whether the user is told of it. */
  addItemId?: string;
  notify?: boolean;
}>;

export type WatchEntry = WatchVersion & Readonly<{ itemId: string }>;

type SaleTerms = Readonly<{
  quantity: number;
  soldPrice: number;
  soldPriceCurrency: string;
  soldDate: string;
  fees?: number | null;
  shipping?: number | null;
  venue?: string | null;
  soldNote?: string | null;
}>;

export type SellData = SaleTerms & Readonly<{ rowClientId: string; saleClientId?: string }>;

export type SellRowCommand = Readonly<{ type: 'SELL_ROW_SAGA'; data: SellData }>;

/** Null clears a stored value; a missing field leaves it. */
export type SaleChanges = Partial<SaleTerms> & PurchaseDetails;

export type EditSaleCommand = Readonly<{
  type: 'EDIT_SALE_SAGA';
  clientId: string;
  changes: SaleChanges;
}>;

export type ReturnSaleCommand = Readonly<{
  type: 'RETURN_SALE_SAGA';
  clientId: string;
  listId: string;
  rowClientId?: string;
}>;

export type DeleteSaleCommand = Readonly<{ type: 'DELETE_SALE_SAGA'; clientId: string }>;
