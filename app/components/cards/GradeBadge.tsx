/*
 * Shows a grade as a small tag with its short label. Screen readers get a translated sentence with
 * a fuller label instead, and memo skips the render while the grade object stays the same.
 */
import { memo } from 'react';
import { Tag } from '@app/components/ui/Tag';
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { useTranslation } from '@app/lib/i18n';
import type { WatchGrade } from '@app/lib/userData/fields';
import { gradeA11yLabel } from './gradeLabels';

/** The grade of a graded copy. */
export const GradeBadge = memo(function GradeBadge({ grade }: { grade: WatchGrade }) {
  const { t } = useTranslation();
  return (
    <Tag
      tone="primary"
      accessibilityLabel={t('components.grading.badgeA11y', { grade: gradeA11yLabel(grade) })}
    >
      {gradeShortLabel(grade)}
    </Tag>
  );
});
