import type { GradeTier } from '@app/lib/catalog/grading';
import type { AnalyticsRow } from '@app/lib/userData/joins';

/** The grades that a raw card may be sent in for, in the order in which users choose from them. */
export const GRADE_TARGETS = ['psa10', 'bgs10', 'cgc10', '9.5', '9'] as const satisfies readonly GradeTier[];
export type GradeTarget = (typeof GRADE_TARGETS)[number];

export const isGradeTarget = (value: unknown): value is GradeTarget =>
  GRADE_TARGETS.includes(value as GradeTarget);

type Gradable = Pick<AnalyticsRow, 'productType' | 'inCatalog' | 'hasPrintings' | 'grader'>;

/** An ungraded card that the catalogue knows by its printings, whatever its condition and price. */
export const isGradable = ({ productType, inCatalog, hasPrintings, grader }: Gradable): boolean =>
  productType === 1 && inCatalog && hasPrintings && grader === null;

export const gradingOffered = (rows: readonly Gradable[]): boolean => rows.some(isGradable);
