/** How every screen names a grade and the price that belongs to it. */
import { gradeShortLabel, gradeTierKey, isGradeTier, type GradeTier } from '@app/lib/catalog/grading';
import type { WatchGrade } from '@app/lib/userData/fields';
import type { Translate } from '@app/lib/i18n';

/** Where graded prices come from. */
export const GRADED_SOURCE_NAME = 'PriceCharting';

/** Companies price their own 10s; below that one price serves them all. */
const TENS: Readonly<Partial<Record<GradeTier, string>>> = {
  psa10: 'PSA 10',
  bgs10: 'BGS 10',
  bgs10b: 'BGS 10 Black Label',
  cgc10: 'CGC 10',
  cgc10p: 'CGC 10 Pristine',
  sgc10: 'SGC 10',
  tag10: 'TAG 10',
  ace10: 'ACE 10',
};

export const tierLabel = (t: Translate, tier: GradeTier): string =>
  TENS[tier] ?? t('components.grading.tiers.shared', { grade: tier });

/** Names the price that a copy of this grade is valued at. */
export function gradedPriceLabel(t: Translate, grade: WatchGrade): string {
  const tier = gradeTierKey(grade);
  return isGradeTier(tier) && !TENS[tier]
    ? t('components.grading.tiers.allGraders', { grade: tier })
    : gradeShortLabel(grade);
}

type GradeOption = Pick<WatchGrade, 'name' | 'number'>;

export const gradeOptionLabel = ({ number, name }: GradeOption): string =>
  number === null ? name : `${number} · ${name}`;

export const gradeOptionA11yLabel = ({ number, name }: GradeOption): string =>
  number === null ? name : `${number} ${name}`;

export const gradeA11yLabel = (grade: WatchGrade): string =>
  `${grade.company.toUpperCase()} ${gradeOptionA11yLabel(grade)}`;
