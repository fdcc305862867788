import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './badges.module.css';

/** Marks somebody whose profile only their followers see. */
export function PrivatePill() {
  const { t } = useTranslation();
  return (
    <span className={`${styles.badge} ${styles.private}`}>
      <CustomText numberOfLines={1}>{t('social.private')}</CustomText>
    </span>
  );
}
