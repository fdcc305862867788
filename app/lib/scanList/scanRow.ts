/** The cards that were scanned and wait to be put into a list, as they stand in the key-value store. */
import type { CardLanguage } from '@app/lib/catalog/languages';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { Condition, WatchGrade } from '@app/lib/userData/fields';

export interface ScanRow {
  /** The row's id, which is also its key in `ScanRows`. */
  id: number;
  /** The catalogue item. */
  cardId: string;
  /** Missing for an item without printings. */
  variant?: VariantCode;
  /** Missing counts as one copy. */
  qty?: number;
  /** False for what came from a binder page or a photo. */
  rescannable?: boolean;
  /** Missing is near mint. Never beside a grade. */
  condition?: Condition;
  grade?: WatchGrade;
  /** Missing is the category's own language. */
  language?: CardLanguage;
  /** A printing of the app's older generation that still has to be translated. */
  v3Variant?: string;
}

/** By the decimal text of their ids. */
export type ScanRows = Readonly<Record<string, ScanRow>>;

/** A JSON array of row ids, newest first. */
export const SCAN_LIST_IDS_KEY = 'cardScanner.scanListIds';
/** A JSON object of the rows by their ids. */
export const SCAN_LIST_DATA_KEY = 'cardScanner.scanListData';

export const MAX_SCAN_QUANTITY = 99;

export const scanRowQuantity = ({ qty }: ScanRow): number => qty ?? 1;
