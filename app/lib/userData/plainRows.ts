/**
 * Plain rows have no price, note or other detail of their own, so that more copies of the same version are added to
 * them.
 */
import { sameGradeKey } from '@app/lib/catalog/grading';
import { sameLanguage } from '@app/lib/catalog/languages';
import { COPY } from './details';
import type { Condition, Grade } from './fields';
import type { CollectionRow } from './records';

/** Printing → the first row that takes more copies of it. */
export const plainRowsOf = (
  rows: readonly CollectionRow[],
  condition: Condition | null | undefined,
  language: string | null | undefined,
): ReadonlyMap<string, CollectionRow> =>
  firstByVariant(
    rows,
    (row) => isPlain(row) && sameCondition(row.condition, condition) && sameLanguage(row.language, language),
  );

export const gradedPlainRowsOf = (
  rows: readonly CollectionRow[],
  grade: Omit<Grade, 'cert'>,
  language: string | null | undefined,
): ReadonlyMap<string, CollectionRow> =>
  firstByVariant(
    rows,
    (row) =>
      row.grade !== null &&
      row.grade.cert === null &&
      isUnvalued(row) &&
      sameGradeKey(row.grade, grade) &&
      sameLanguage(row.language, language),
  );

function firstByVariant(
  rows: readonly CollectionRow[],
  takes: (row: CollectionRow) => boolean,
): ReadonlyMap<string, CollectionRow> {
  // The last entry of a key wins.
  return new Map(
    rows
      .filter(takes)
      .toReversed()
      .map((row) => [row.variant, row]),
  );
}

/** Fields that tell versions apart, or say nothing by themselves. Any other makes the copies special. */
const ORDINARY = ['variant', 'condition', 'language', 'grade', 'quantity', 'customValueCurrency'];
const OWN_DETAILS = COPY.fields.filter((field) => !ORDINARY.includes(field));

const isUnvalued = (row: CollectionRow): boolean => OWN_DETAILS.every((field) => row[field] === null);

export const isPlain = (row: CollectionRow): boolean => row.grade === null && isUnvalued(row);

export const sameCondition = (a: Condition | null | undefined, b: Condition | null | undefined): boolean =>
  (a ?? 'NM') === (b ?? 'NM');
