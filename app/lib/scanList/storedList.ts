/** The scan list on the device. */
import { appState } from '@platform/appState';
import { keyValueStore } from '@platform/keyValue';
import { isScanGrade } from '@app/lib/catalog/grading';
import { isLanguageCode } from '@app/lib/catalog/languages';
import { recordErrorOnce } from '@app/utils/logs';
import { isObject } from '@app/utils/validation';
import { whenIdleOnce } from '@app/utils/whenIdleOnce';
import { SCAN_LIST_DATA_KEY, SCAN_LIST_IDS_KEY, type ScanRow, type ScanRows } from './scanRow';

/** How many rows there ever were, which is also the last row's id. */
const SCANNED_COUNT_KEY = 'cardScanner.scannedCount';
const SAVE_WITHIN_MS = 2000;

const stored = keyValueStore();

function read<Value>(key: string, isValue: (value: unknown) => value is Value): Value | undefined {
  const text = stored.getText(key);
  if (!text) return undefined;
  try {
    const value: unknown = JSON.parse(text);
    if (isValue(value)) return value;
    throw new TypeError(`${key} holds something else`);
  } catch (error) {
    recordErrorOnce(error);
    return undefined;
  }
}

const isIds = (value: unknown): value is number[] => Array.isArray(value);
const isRows = (value: unknown): value is ScanRows => isObject(value);

/** Drops fields that don't go together: a graded copy has no condition. */
function cleaned(row: ScanRow): ScanRow {
  const { language, grade, condition, v3Variant, ...rest } = row;
  const isGraded = isScanGrade(grade);
  return {
    ...rest,
    ...(isLanguageCode(language) && { language }),
    ...(isGraded ? { grade } : condition && { condition }),
    ...(typeof v3Variant === 'string' && v3Variant !== '' && { v3Variant }),
  };
}

export interface StoredRows {
  readonly ids: readonly number[];
  readonly rows: ScanRows;
}

/** Only rows that the list names. Others may be left from a list that couldn't be read, and nobody sees them. */
export function readStoredScanRows(): StoredRows {
  const data = read(SCAN_LIST_DATA_KEY, isRows) ?? {};
  const ids = [...new Set(read(SCAN_LIST_IDS_KEY, isIds) ?? [])].filter(
    (id) => Number.isInteger(id) && data[id] instanceof Object,
  );
  return { ids, rows: Object.fromEntries(ids.map((id) => [id, cleaned(data[id]!)])) };
}

/** Stores the list as it is by then: soon, so that many changes cost one writing, or when the app is left. */
export function createScanRowsWriter(latest: () => StoredRows) {
  const idleSave = whenIdleOnce(flush, SAVE_WITHIN_MS);
  let isSaved = true;

  function flush() {
    idleSave.cancel();
    if (isSaved) return;
    try {
      const { ids, rows } = latest();
      stored.set(SCAN_LIST_DATA_KEY, JSON.stringify(rows));
      stored.set(SCAN_LIST_IDS_KEY, JSON.stringify(ids));
      isSaved = true;
    } catch (error) {
      recordErrorOnce(error);
    }
  }

  appState.watch(() => {
    if (appState.current !== 'active') flush();
  });

  return {
    /** Stores what still waits. */
    flush,
    saveSoon() {
      isSaved = false;
      idleSave.ask();
    },
    saveNow() {
      isSaved = false;
      flush();
    },
  };
}

export const readScannedCount = (): number => stored.getNumber(SCANNED_COUNT_KEY) ?? 0;
/** Returns an unsubscribe function. */
export const watchScannedCount = (watcher: () => void): (() => void) =>
  stored.watch(SCANNED_COUNT_KEY, watcher);
export const writeScannedCount = (count: number): void => stored.set(SCANNED_COUNT_KEY, count);
