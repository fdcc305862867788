import { memo } from 'react';
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { useTranslation } from '@app/lib/i18n';
import type { WatchGrade } from '@app/lib/userData/fields';
import { gradeA11yLabel } from './gradeLabels';
import styles from './badges.module.css';

/** The grade of a graded copy. */
export const GradeBadge = memo(({ grade }: { grade: WatchGrade }) => {
  const { t } = useTranslation();
  return (
    <span
      role="img"
      aria-label={t('common:components.grading.badgeA11y', { grade: gradeA11yLabel(grade) })}
      className={styles.grade}
    >
      {gradeShortLabel(grade)}
    </span>
  );
});
