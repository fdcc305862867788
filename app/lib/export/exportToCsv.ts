/** Exports the user's cards and sales as files. Each function tells the user what became of it. */
import { keyValueStore } from '@platform/keyValue';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { isScanGrade } from '@app/lib/catalog/grading';
import { isLanguageCode } from '@app/lib/catalog/languages';
import { pendingV3Variant } from '@app/lib/catalog/v3Variants';
import { toUsd, type DisplayCurrency } from '@app/lib/currency';
import { saleRowOf } from '@app/lib/sales/saleRow';
import { pickScanRows } from '@app/lib/scanList/scanListBulkEdits';
import {
  SCAN_LIST_DATA_KEY,
  SCAN_LIST_IDS_KEY,
  type ScanRow,
  type ScanRows,
} from '@app/lib/scanList/scanRow';
import { fetchListedCopies, fetchSaleRows, type ListedCopies } from '@app/lib/userData/joins';
import { getList, getListRecords } from '@app/lib/userData/reads';
import { store } from '@app/store/handle';
import {
  CSV_COLLECTION_COLUMNS,
  CSV_LIST_COLUMNS,
  CSV_SCAN_COLUMNS,
  SALE_COLUMNS,
  withPurchase,
  type CsvColumn,
} from './columns';
import {
  getTimestampedFilename,
  saveCsvToFile,
  shareCsvFile,
  sweepCsvExports,
  type ShareResult,
} from './csvFiles';
import { tellExported, tellExportFailed, tellNothingExported } from './notices';
import { buildExportRows, buildSaleExportRows, type CsvExportRow, type ExportEntry } from './rows';

/**
 * The one answer for an export that had no rows or failed. The notice tells the user which it was.
 */
const NOT_SHARED: ShareResult = { success: false };

/** Exports every list. Rejects when the catalogue can't be read. */
export async function exportCollection(): Promise<ShareResult> {
  // Runs before exportRows and so outside its catch, which is why a failed join reaches the caller
  // as a rejection.
  const rows = await rowsOfCopies(null);
  return exportRows(rows, withPurchase(CSV_COLLECTION_COLUMNS), 'collection');
}

/** Rejects when the catalogue can't be read. */
export async function exportList(listId: string): Promise<ShareResult> {
  // An unknown list has the name '', which sanitizeBaseFilename turns into "list".
  const name = getList(listId)?.name ?? '';
  const rows = await rowsOfCopies(listId);
  return exportRows(rows, withPurchase(CSV_LIST_COLUMNS), name);
}

/**
 * Takes the copies of one list, or of all lists for null. A missing answer throws, since an empty
 * array would be announced as having nothing to export.
 */
async function rowsOfCopies(listId: string | null): Promise<CsvExportRow[]> {
  const copies = await fetchListedCopies(listId);
  if (!copies) throw new Error('The copies can’t be joined with the catalogue');
  return buildExportRows(copies.map(copiesEntry), currentCurrency());
}

/** The scanned cards, or those of the given rows. Whoever changes them must have stored them before. */
export async function exportScanList(keys?: readonly (string | number)[]): Promise<ShareResult> {
  // Only the reading stands in this try: stored text that isn't valid JSON ends as a failed export
  // instead of a rejection.
  let scanned: ScanRow[];
  try {
    scanned = readScanList(keys);
  } catch (error) {
    return failed(error);
  }
  const rows = await buildExportRows(scanned.map(scanEntry), currentCurrency());
  return exportRows(rows, CSV_SCAN_COLUMNS, 'scanlist');
}

/** The sales from a list, or all of them. */
export async function exportSales(listId: string | null = null): Promise<void> {
  // With the feature off this resolves without any notice.
  if (!COST_BASIS_SOLD_ENABLED) return;
  try {
    const sales = await fetchSaleRows(listId);
    if (!sales) throw new Error('The sales can’t be joined with the catalogue');
    const names = new Map(getListRecords().map(({ id, name }) => [id, name]));
    // Sales without a list, or from one that is gone, get an empty list name.
    const nameOf = (id: string | null) => names.get(id ?? '') ?? '';
    const rows = await buildSaleExportRows(
      sales.map((sale) => saleRowOf(sale, toUsd)),
      nameOf,
      currentCurrency(),
    );
    // A list "My Binder" gives "MyBinder_sales", and all sales or an unknown list give "sales". A
    // name with no usable character gives "list_sales", so the prefix is never a bare underscore.
    const ofList = names.has(listId ?? '') ? `${sanitizeBaseFilename(nameOf(listId))}_` : '';
    // Errors in writing and sharing are caught within exportRows, so the catch below doesn't
    // announce them a second time.
    await exportRows(rows, SALE_COLUMNS, `${ofList}sales`);
  } catch (error) {
    failed(error);
  }
}

const currentCurrency = (): DisplayCurrency => store.getState().loginReducer.currency;

/**
 * The whole record serves as `worth` and as `purchase`, because rowOf picks out by name the fields
 * it needs.
 */
const copiesEntry = (copies: ListedCopies): ExportEntry => ({
  cardId: copies.itemId,
  variant: copies.variant,
  qty: copies.quantity,
  condition: copies.condition,
  language: copies.language,
  grade: copies.grade,
  worth: copies,
  listName: copies.listName,
  purchase: copies,
});

/**
 * The ids set the order and the data gives the rows. An id without a row drops out, because
 * flatMap flattens the empty array: ids 3, 2, 1 with rows for 1 and 3 give the rows 3 and 1.
 */
function readScanList(keys?: readonly (string | number)[]): ScanRow[] {
  const stored = keyValueStore();
  const ids = JSON.parse(stored.getText(SCAN_LIST_IDS_KEY) ?? '[]') as number[];
  const all = JSON.parse(stored.getText(SCAN_LIST_DATA_KEY) ?? '{}') as ScanRows;
  const rows = keys ? pickScanRows(all, keys) : all;
  return ids.flatMap((id) => rows[id] ?? []);
}

/**
 * Stored rows come from JSON, so their fields are checked here before they count. A quantity that
 * is missing or 0 becomes 1, an unknown language becomes null, and a graded card loses its
 * condition. Scanned grades get no certificate number.
 */
function scanEntry(row: ScanRow): ExportEntry {
  const grade = isScanGrade(row.grade) ? { ...row.grade, cert: null } : null;
  const v3Variant = pendingV3Variant(row);
  return {
    cardId: row.cardId,
    variant: row.variant ?? '',
    qty: row.qty || 1,
    condition: !grade && typeof row.condition === 'string' ? row.condition : null,
    language: isLanguageCode(row.language) ? row.language : null,
    grade,
    ...(v3Variant !== null && { v3Variant }),
  };
}

/** Keeps what is harmless in every file system. */
const sanitizeBaseFilename = (name: string): string =>
  name.replace(/[^\w-]/g, '').replace(/_+/g, '_') || 'list';

/**
 * The last steps of every export: name the file, clear the folder, write, share. Failures in these
 * steps become a notice and an unsuccessful result.
 */
async function exportRows(
  rows: readonly CsvExportRow[],
  columns: readonly CsvColumn[],
  baseName: string,
): Promise<ShareResult> {
  // Stands before the sweep, so an export without rows leaves the previous file in place.
  if (rows.length === 0) {
    tellNothingExported();
    return NOT_SHARED;
  }
  try {
    const fileName = getTimestampedFilename(sanitizeBaseFilename(baseName));
    // Must come before the save, since it deletes whatever is in the folder and would take the new
    // file with it.
    await sweepCsvExports();
    await saveCsvToFile(fileName, rows, columns);
    const result = await shareCsvFile(fileName);
    // Closing the share sheet is no error, so it gives no notice.
    if (result.success) tellExported();
    return result;
  } catch (error) {
    return failed(error);
  }
}

/**
 * Returns the result as well, so that a catch block can end with it.
 */
function failed(error: unknown): ShareResult {
  tellExportFailed(error);
  return NOT_SHARED;
}
