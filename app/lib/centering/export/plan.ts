/** Saved results as rows of a table, and what the files of their pictures are called. */
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { languageEnglishName, shownLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { jsonToCsv, type CsvRow } from '@app/lib/export/csvFiles';
import { convertUsd } from '@app/lib/i18n';
import type { AppState } from '@app/store/handle';
import { defaultSettings } from '@app/config/scannerSettings';
import { isoOfLocalDate } from '@app/utils/calendarDates';
import {
  axisSides,
  faceLayout,
  largerShare,
  layoutAxes,
  midWidth,
  missingMap,
  SIDES,
  type Axis,
  type Side,
} from '../geometry';
import { shownVariantId, variantFullLabel } from '../match';
import { sanitizeEntry, type CenteringEntry, type CenteringFace, type CenteringMatch } from '../storage';
import { FACES } from '../slotRule';

/**
 * The names of a face's files in the archive: the photo, and the photo with its lines. Empty where there is no such
 * file.
 */
export interface ExportNames {
  readonly clean: string;
  readonly lines: string;
}

/**
 * A face is null where the entry has none. Names that are there may still be empty strings, which
 * is how withNames in run.ts marks a file that won't exist.
 */
export interface ExportPlanRow {
  /** Counted through all results, the oldest being 1. */
  readonly row: number;
  readonly entry: CenteringEntry;
  readonly front: ExportNames | null;
  readonly back: ExportNames | null;
}
export type ExportPlan = readonly ExportPlanRow[];

/** What the cards are worth, and in which money. */
export interface ExportPricing {
  readonly currency: Pick<AppState['loginReducer']['currency'], 'code' | 'rate'>;
  readonly items: ReadonlyMap<string, CatalogItem>;
  readonly defaultVariant: string;
}

/** Takes the list as stored, newest first. A part of it keeps the numbers of the whole. */
export function buildExportPlan(
  stored: readonly unknown[],
  exportId: string,
  onlyIds?: ReadonlySet<string> | null,
): ExportPlan {
  // Entries that sanitizeEntry turns into null drop out before anything is counted, so they take
  // up no row number. The reversal works on the new array from map and filter, so the caller's
  // list keeps its order.
  const entries = stored
    .map(sanitizeEntry)
    .filter((entry) => entry !== null)
    .reverse();
  // With 12 entries the width is 2, so row 3 gives "_03" and the file names sort in the order of
  // the rows.
  const digits = String(entries.length).length;
  return entries.flatMap((entry, at) => {
    // The choice is applied after numbering: the second of 12 results, exported alone, is still
    // row 2 and "_02". An empty set leaves no rows, while null or undefined takes them all.
    if (onlyIds && !onlyIds.has(entry.id)) return [];
    const start = `${exportId}_${String(at + 1).padStart(digits, '0')}`;
    // Passes on the null of a face that the entry lacks.
    const names = (face: 'front' | 'back') =>
      entry[face] && { clean: `${start}_${face}.jpg`, lines: `${start}_${face}_lines.jpg` };
    return [{ row: at + 1, entry, front: names('front'), back: names('back') }];
  });
}

export const facesOf = (plan: ExportPlan): CenteringFace[] =>
  plan.flatMap(({ entry }) => [entry.front, entry.back]).filter((face) => face !== null);

/** Each face gives two pictures. Without knowing which files are there, all count. */
export function exportImageCounts(plan: ExportPlan, present: ReadonlySet<string> | null) {
  const faces = facesOf(plan);
  const there = faces.filter(
    ({ imagePath }) => !present || (imagePath !== '' && present.has(imagePath)),
  ).length;
  // Three faces of which two have their photo give 4 images and 2 missing.
  return { images: 2 * there, missing: 2 * (faces.length - there) };
}

export const matchIdsOf = (plan: ExportPlan): string[] => [
  ...new Set(plan.flatMap(({ entry }) => (entry.match ? [entry.match.id] : []))),
];

export const pricingSnapshot = (
  { loginReducer, cardScannerReducer }: AppState,
  items: ReadonlyMap<string, CatalogItem>,
): ExportPricing => ({
  currency: loginReducer.currency,
  items,
  defaultVariant: cardScannerReducer.settings.defaultVariant ?? defaultSettings.defaultVariant,
});

/** In the user's currency, with two decimals; empty where it isn't known. */
export function matchValue(match: CenteringMatch | undefined, pricing?: ExportPricing): string {
  // Without a match, pricing or a catalog item the value ends here as an empty string. Past this
  // check pricing must exist, which the assertions below rely on.
  const item = match && pricing?.items.get(match.id);
  if (!item) return '';
  const price = item.prices[shownVariantId(match, item, pricing!.defaultVariant)];
  const value = convertUsd(price, pricing!.currency as AppState['loginReducer']['currency']);
  // Zero counts as a value and becomes "0.00"; null, a negative number and NaN fail the test and
  // leave the cell empty.
  return value !== null && value >= 0 ? value.toFixed(2) : '';
}

const AXES: readonly Axis[] = ['lr', 'tb', 'lb', 'tr'];
const WIDTHS: readonly Side[] = ['left', 'right', 'top', 'bottom'];

/**
 * These names have to match the keys that faceCells builds after the face's prefix, or a
 * measurement would have no column. Four axes are listed because the two layouts use different
 * pairs; a face fills at most two of them.
 */
const MEASUREMENTS = ['layout', ...AXES, ...WIDTHS.map((side) => `${side}_mm`)];

export const EXPORT_CSV_COLUMNS: readonly string[] = [
  ...['row', 'exportId', 'savedAt', 'cardId', 'cardName', 'cardNumber', 'setName', 'rarity'],
  ...['variant', 'language', 'currency', 'value'],
  ...FACES.flatMap((face) => MEASUREMENTS.map((name) => `${face}_${name}`)),
  ...['front_image', 'front_image_lines', 'back_image', 'back_image_lines'],
];

export const buildExportCsv = (plan: ExportPlan, exportId: string, pricing?: ExportPricing): string =>
  jsonToCsv(
    plan.map((row) => csvRow(row, exportId, pricing)),
    EXPORT_CSV_COLUMNS,
  );

function csvRow(
  { row, entry, front, back }: ExportPlanRow,
  exportId: string,
  pricing?: ExportPricing,
): CsvRow {
  const { match } = entry;
  const value = matchValue(match, pricing);
  // Without a match the card's cells are undefined, and the row still carries its date and
  // measurements. The currency depends on the value, so no code stands beside an empty amount.
  return {
    row,
    exportId,
    savedAt: localTime(entry.createdAt),
    cardId: match?.id,
    cardName: match?.name,
    cardNumber: match?.number,
    setName: match?.setName,
    rarity: match?.rarity,
    ...(match && printedAs(match, pricing)),
    currency: value && pricing?.currency.code,
    value,
    ...faceCells('front', entry.front),
    ...faceCells('back', entry.back),
    front_image: front?.clean,
    front_image_lines: front?.lines,
    back_image: back?.clean,
    back_image_lines: back?.lines,
  };
}

/**
 * The variant goes through shownVariantId with the same default as in matchValue, so that the
 * label and the price speak of the same one.
 */
function printedAs(match: CenteringMatch, pricing?: ExportPricing): CsvRow {
  const item = pricing?.items.get(match.id);
  const language = shownLanguage(item ? categoryLanguages(item.categoryId) : null, match.language);
  return {
    variant: variantFullLabel(shownVariantId(match, item, pricing?.defaultVariant ?? '')),
    language: language && languageEnglishName(language),
  };
}

/** Such as "2026-12-24 18:05:00". */
function localTime(milliseconds: number): string {
  // Written as a negation so that NaN is caught along with zero and negative numbers.
  if (!(milliseconds > 0)) return '';
  const time = new Date(milliseconds);
  const two = (part: number) => String(part).padStart(2, '0');
  return `${isoOfLocalDate(time)} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':')}`;
}

/**
 * The ratios follow the face's layout, while the widths of the sides are written for either
 * layout.
 */
function faceCells(name: string, face: CenteringFace | null): CsvRow {
  if (!face) return {};
  const layout = faceLayout(face);
  const missing = missingMap(face.flags);
  // Null stands for a width that can't be used: a missing side that the user hasn't placed, lines
  // that touch or cross, or a number that isn't finite. A missing side is forced to 0 because its
  // line may stand at an assumed width, which would otherwise be exported as a measured one.
  const widthOf = (side: Side) => {
    const width = missing[side] ? 0 : midWidth(face.lines, side);
    return Number.isFinite(width) && width > 0 ? width : null;
  };
  const cells: Record<string, string> = { [`${name}_layout`]: layout };
  for (const axis of layoutAxes(layout)) {
    const [first, second] = axisSides(axis).map(widthOf);
    // Left 2 and right 3 give "40/60" here, whereas axisRatio in geometry.ts puts the larger share
    // first and so loses which side it belongs to.
    if (first && second) cells[`${name}_${axis}`] = sharesInOrder(first, second);
  }
  for (const side of SIDES) cells[`${name}_${side}_mm`] = widthOf(side)?.toFixed(2) ?? '';
  return cells;
}

/** The first side's share comes first, whichever is larger. */
function sharesInOrder(first: number, second: number): string {
  const larger = largerShare(first, second);
  // The second share is the rest to 100 and isn't rounded by itself. For 5.05 and 4.95 the larger
  // share is 50.5, which becomes 51 and leaves 49; rounding 49.5 as well would give 51 and 50.
  return (first >= second ? [larger, 100 - larger] : [100 - larger, larger]).join('/');
}

/** Up to six lower-case letters and digits. */
export const newExportId = (): string => Math.random().toString(36).slice(2, 8) || '0';

/** The photo and its copy with lines, for each byte of the stored one; then what an archive adds. */
const ESTIMATE = { perByte: 2.2, perFile: 150, once: 22 };

/**
 * One stored photo of 1,000,000 bytes with a table of 2,000 makes three files: 2,200,000 + 2,000 +
 * 450 + 22 = 2,202,472. A null csvBytes means that no table is wanted, while 0 still counts as a
 * file.
 */
export function estimateExportBytes(
  plan: ExportPlan,
  sizes: ReadonlyMap<string, number>,
  hasImages: boolean,
  csvBytes: number | null,
): number {
  const known = hasImages
    ? facesOf(plan)
        .map(({ imagePath }) => sizes.get(imagePath))
        .filter((size) => size !== undefined)
    : [];
  const files = 2 * known.length + Number(csvBytes !== null);
  if (files === 0) return 0;
  const pictures = known.reduce((sum, size) => sum + size * ESTIMATE.perByte, 0);
  return Math.round(pictures + (csvBytes ?? 0) + ESTIMATE.perFile * files + ESTIMATE.once);
}

export function formatByteSize(bytes: number, language?: string): string {
  // Units are decimal, and anything below half a kilobyte, zero included, still reads "1 KB".
  if (bytes < 1_000_000) return `${Math.max(1, Math.round(bytes / 1000))} KB`;
  const megabytes = bytes / 1_000_000;
  if (megabytes >= 100) return `${Math.round(megabytes)} MB`;
  const digits = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
  return `${megabytes.toLocaleString(language, digits)} MB`;
}
