import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './social.module.css';

/** In place of what is gone or hidden from the viewer. Nobody learns which of the two it is. */
export function UnavailableState({ variant = 'profile' }: { variant?: 'profile' | 'list' | 'watchlist' }) {
  const { t } = useTranslation();
  return (
    <CustomText as="p" role="status" className={styles.unavailable}>
      {t(`social.${variant}Unavailable`)}
    </CustomText>
  );
}
