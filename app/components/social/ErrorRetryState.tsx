import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './social.module.css';

/** The one way in which screens about people say that something couldn't be loaded. */
export function ErrorRetryState({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.state} role="alert">
      <CustomText as="p" className={styles.stateTitle}>
        {t('social.errorTitle')}
      </CustomText>
      <CustomText as="p" className={styles.stateBody}>
        {t('social.errorBody')}
      </CustomText>
      <Button mode="outlined" onPress={onRetry}>
        {t('social.retry')}
      </Button>
    </div>
  );
}
