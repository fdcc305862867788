/** Writes tables as CSV files that spreadsheets open as they are, and hands them on. */
import { CACHE_FOLDER, deleteFile, listFolder, readFile, writeInPieces } from '@platform/files';
import { i18n } from '@app/lib/i18n';
import { share } from '@app/lib/sharing/share';
import { isoOfLocalDate } from '@app/utils/calendarDates';
import { inSteps } from '@app/utils/inSteps';

export type CsvCell = string | number | null | undefined;
export type CsvRow = Readonly<Record<string, CsvCell>>;

export interface ShareResult {
  /** False when the user thought better of it. */
  success: boolean;
}

/** Holds only the file of the latest export, since the app that a file was shared with has its own copy. */
const EXPORT_FOLDER = `${CACHE_FOLDER}csv-exports/`;

/** Without this mark some spreadsheets read UTF-8 as an older encoding. */
const BYTE_ORDER_MARK = '\uFEFF';

/** A spreadsheet runs a cell that begins like this as a formula. */
const FORMULA = /^[=+\-@\t\r]/;
const NUMBER = /^-?\d+(\.\d+)?$/;

function cellText(value: CsvCell): string {
  // Most cells of a large collection are empty, and hardly any has quotes.
  if (value == null || value === '') return '""';
  const text = String(value);
  const harmless = FORMULA.test(text) && !NUMBER.test(text) ? `'${text}` : text;
  return `"${harmless.includes('"') ? harmless.replaceAll('"', '""') : harmless}"`;
}

const lineOf = (row: CsvRow, names: readonly string[]): string =>
  names.map((name) => cellText(row[name])).join(',');

/** The columns are those of the first row unless they are given. */
export function jsonToCsv(rows: readonly CsvRow[], columns: readonly string[] = []): string {
  const [first] = rows;
  if (!first) return '';
  const names = columns.length > 0 ? columns : Object.keys(first);
  return BYTE_ORDER_MARK + [names.join(','), ...rows.map((row) => lineOf(row, names))].join('\n');
}

/** Such as "collection_20250203_090507.csv". */
export function getTimestampedFilename(base = 'export', extension = 'csv'): string {
  const now = new Date();
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()];
  const digits = time.map((part) => String(part).padStart(2, '0')).join('');
  return `${base}_${isoOfLocalDate(now).replaceAll('-', '')}_${digits}.${extension}`;
}

/** Writes any number of rows without holding the page up. Returns the file's path. */
export async function saveCsvToFile(
  fileName: string,
  rows: readonly CsvRow[],
  columns: readonly string[],
): Promise<string> {
  const path = EXPORT_FOLDER + fileName;
  await writeInPieces(path, async (write) => {
    await write(BYTE_ORDER_MARK + columns.join(','));
    for await (const step of inSteps(rows)) {
      let lines = '';
      for (const row of step) lines += `\n${lineOf(row, columns)}`;
      await write(lines);
    }
  });
  return path;
}

export async function shareCsvFile(fileName = 'data.csv'): Promise<ShareResult> {
  const stored = await readFile(EXPORT_FOLDER + fileName);
  const file = new File([stored], fileName, { type: 'text/csv' });
  return { success: (await share({ file }, i18n.t('components.shareSheet.titleCsv'))) === 'shared' };
}

/** Deletes earlier exports. A file that can't be deleted now is deleted with a later export. */
export async function sweepCsvExports(): Promise<void> {
  const names = await listFolder(EXPORT_FOLDER).catch(() => []);
  await Promise.allSettled(names.map((name) => deleteFile(EXPORT_FOLDER + name)));
}
