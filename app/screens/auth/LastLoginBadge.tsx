import type { ReactNode } from 'react';
import { useTranslation } from '@app/lib/i18n';
import styles from './auth.module.css';

/** Marks the button that the user signed in with the last time. */
export function LastLoginBadge({ visible, children }: { visible: boolean; children: ReactNode }) {
  const { t } = useTranslation();
  return (
    <div className={styles.marked}>
      {children}
      {visible && (
        <span aria-hidden className={styles.badge}>
          {t('components.lastLoginBadge.lastLogin')}
        </span>
      )}
    </div>
  );
}
