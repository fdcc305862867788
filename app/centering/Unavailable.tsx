/*
 * Renders an icon, a heading and one button from translated texts. It keeps no state and checks
 * nothing itself: the caller decides when it appears, and a press on the button only runs onLeave.
 */
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './CenteringTool.module.css';

/** Stands in the tool's place where the browser lacks what measuring needs. */
export function Unavailable({ onLeave }: { onLeave: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.unavailable}>
      <MaterialDesignIcons name="alert-circle-outline" size={48} />
      <CustomText as="h1" variant="title">
        {t('screens:centering.unavailable')}
      </CustomText>
      <Button mode="contained" icon="line-scan" onPress={onLeave}>
        {t('screens:centering.scannerButton')}
      </Button>
    </div>
  );
}
