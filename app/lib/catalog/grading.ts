/**
 * The grades of copies: the companies, their scales and the grades that the catalogue prices. Companies price their 10s
 * apart; below that, one price a number serves all of them.
 */
import { GRADE_TIERS, type GradeTier } from '@formats/cardData';
import { isPrice, type GradedTiers, type GradeName } from '@formats/copyValue';
import type { Grade } from '@app/lib/userData/fields';
import { conditionApplies } from './regions';

export { GRADE_TIERS, type GradeTier };
export {
  gradedPriceOf,
  gradeShortLabel,
  gradeTierKey,
  isGradeTier,
  type GradedTiers,
} from '@formats/copyValue';
import { fieldsOf, type Fields } from '@app/utils/validation';

/** In the order in which users choose from them. */
export const GRADING_COMPANIES = ['psa', 'bgs', 'cgc', 'sgc', 'tag', 'ace', 'ags'] as const;
export type GradingCompany = (typeof GRADING_COMPANIES)[number];

export interface ScaleStep {
  /** Null for a copy that is only said to be authentic. */
  number: number | null;
  name: string;
}

const steps = (...all: [number: number | null, name: string][]): readonly ScaleStep[] =>
  all.map(([number, name]) => ({ number, name }));

// prettier-ignore
export const GRADING_SCALES: Readonly<Record<GradingCompany, readonly ScaleStep[]>> = {
  psa: steps(
    [10, 'GEM-MT'], [9, 'MINT'], [8.5, 'NM-MT+'], [8, 'NM-MT'], [7.5, 'NM+'], [7, 'NM'], [6.5, 'EX-MT+'],
    [6, 'EX-MT'], [5.5, 'EX+'], [5, 'EX'], [4.5, 'VG-EX+'], [4, 'VG-EX'], [3.5, 'VG+'], [3, 'VG'],
    [2.5, 'GOOD+'], [2, 'GOOD'], [1.5, 'FR'], [1, 'PR'], [null, 'Authentic'],
  ),
  bgs: steps(
    [10, 'Pristine (Black Label)'], [10, 'Pristine'], [9.5, 'Gem Mint'], [9, 'Mint'], [8.5, 'NM-MT+'],
    [8, 'NM-MT'], [7.5, 'NM+'], [7, 'NM'], [6.5, 'EX-MT+'], [6, 'EX-MT'], [5.5, 'EX+'], [5, 'EX'],
    [4.5, 'VG-EX+'], [4, 'VG-EX'], [3.5, 'VG+'], [3, 'VG'], [2.5, 'Good+'], [2, 'Good'], [1.5, 'Fair'],
    [1, 'Poor'],
  ),
  cgc: steps(
    [10, 'Pristine'], [10, 'Gem Mint'], [9.5, 'Mint+'], [9, 'Mint'], [8.5, 'NM/Mint+'], [8, 'NM/Mint'],
    [7.5, 'Near Mint+'], [7, 'Near Mint'], [6.5, 'Ex/NM+'], [6, 'Ex/NM'], [5.5, 'Excellent+'],
    [5, 'Excellent'], [4.5, 'VG/Ex+'], [4, 'VG/Ex'], [3.5, 'Very Good+'], [3, 'Very Good'], [2.5, 'Good+'],
    [2, 'Good'], [1.5, 'Fair'], [1, 'Poor'],
  ),
  sgc: steps(
    [10, 'Pristine (Gold Label)'], [10, 'Gem Mint'], [9.5, 'Mint+'], [9, 'Mint'], [8.5, 'NM-MT+'],
    [8, 'NM-MT'], [7.5, 'NM+'], [7, 'NM'], [6.5, 'EX-NM+'], [6, 'EX-NM'], [5.5, 'EX+'], [5, 'EX'],
    [4.5, 'VG-EX+'], [4, 'VG-EX'], [3.5, 'VG+'], [3, 'VG'], [2.5, 'G-VG+'], [2, 'Good'], [1.5, 'Fair'],
    [1, 'Poor'], [null, 'Authentic'],
  ),
  tag: steps(
    [10, 'Pristine'], [10, 'Gem Mint'], [9, 'Mint'], [8.5, 'NM MT+'], [8, 'NM MT'], [7.5, 'NM+'],
    [7, 'NM'], [6.5, 'EX MT+'], [6, 'EX MT'], [5.5, 'EX+'], [5, 'EX'], [4.5, 'VG-EX+'], [4, 'VG-EX'],
    [3.5, 'VG+'], [3, 'VG'], [2.5, 'Good+'], [2, 'Good'], [1.5, 'Fair'], [1, 'Poor'],
  ),
  ace: steps(
    [10, 'Gem Mint'], [9, 'Mint'], [8, 'NM-MT'], [7, 'Near Mint'], [6, 'EX-MT'], [5, 'Excellent'],
    [4, 'VG'], [3, 'Good'], [2, 'Fair'], [1, 'Poor'],
  ),
  ags: steps(
    [10, 'Legendary'], [10, 'Gem-Mint'], [9.5, 'Mint+'], [9, 'Mint'], [8.5, 'NM-MT+'], [8, 'NM-MT'],
    [7.5, 'NM+'], [7, 'NM'], [6.5, 'EX-MT+'], [6, 'EX-MT'], [5.5, 'EX+'], [5, 'EX'], [4.5, 'VG-EX+'],
    [4, 'VG-EX'], [3.5, 'VG+'], [3, 'VG'], [2.5, 'Good+'], [2, 'Good'], [1.5, 'Fair'], [1, 'Poor'],
  ),
};

type MaybeGrade = GradeName | null | undefined;

/** Reads the graded prices as the catalogue keeps them, in JSON. */
export function parseGradedTiers(text: string | null | undefined): GradedTiers | null {
  const stored = readRecord(text);
  const priced = GRADE_TIERS.filter((tier) => isPrice(stored[tier]));
  if (priced.length === 0) return null;
  // Nearly always it can stay as it is. Making another object takes ten times as long as reading the text.
  if (priced.length === Object.keys(stored).length) return stored;
  return Object.fromEntries(priced.map((tier) => [tier, stored[tier]]));
}

function readRecord(text: string | null | undefined): Fields {
  try {
    return fieldsOf(text ? JSON.parse(text) : null);
  } catch {
    return {};
  }
}

/** Whether a value from outside is a grade that a copy can have. */
export function isScanGrade(value: unknown): value is Grade {
  if (typeof value !== 'object' || value === null) return false;
  const { company, name, number } = value as Partial<Record<keyof Grade, unknown>>;
  return (
    GRADING_COMPANIES.includes(company as GradingCompany) &&
    typeof name === 'string' &&
    name.length >= 1 &&
    name.length <= 40 &&
    (number == null || isGradeNumber(number))
  );
}

const isGradeNumber = (value: unknown): boolean =>
  typeof value === 'number' && value >= 1 && value <= 10 && Number.isInteger(value * 2);

/** Whether both are the same grade, whatever their certificates. */
export function sameGradeKey(a: MaybeGrade, b: MaybeGrade): boolean {
  if (!a || !b) return !a && !b;
  return a.company === b.company && a.name === b.name && a.number === b.number;
}

export const gradeApplies = conditionApplies;
