/*
 * Shows a message for as long as the store's offline flag is set, and nothing otherwise.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import styles from './OfflineBanner.module.css';

export function OfflineBanner() {
  const { t } = useTranslation();
  const offline = useAppState((state) => state.tempReducer.offline);
  // The alert role alone would interrupt a screen reader; the explicit polite setting below lets
  // it finish speaking first.
  if (!offline) return null;
  return (
    <div role="alert" aria-live="polite" className={styles.offline}>
      <MaterialDesignIcons name="wifi-off" size={16} />
      <CustomText variant="bodySmall" numberOfLines={2}>
        {t('components.offlineBanner.message')}
      </CustomText>
    </div>
  );
}
