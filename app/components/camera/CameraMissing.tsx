/** Stands in the camera's place when there is no picture: access was refused, or the device has no camera. */
import { camera } from '@platform/camera';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './CameraMissing.module.css';

/**
 * Asks for camera access from the button. The answer isn't read here, so whoever renders this has
 * to notice the new permission and swap it out. A failed request is only recorded, and the page
 * stays with its button.
 */
export function CameraPermissionCheck() {
  const { t } = useTranslation();
  // Takes the last part of the key only: `text('allow')` looks up
  // `components.cameraPermissionCheck.allow`.
  const text = (key: string) => t(`components.cameraPermissionCheck.${key}`);
  return (
    <div className={styles.page}>
      <MaterialDesignIcons name="camera-off" size={48} className={styles.icon} />
      <CustomText as="h1" variant="title">
        {text('permissionRequired')}
      </CustomText>
      <CustomText as="p" variant="bodyMedium" className={styles.hint}>
        {text('permissionHint')}
      </CustomText>
      <Button mode="contained" onPress={() => void camera.requestPermission().catch(recordErrorOnce)}>
        {text('allow')}
      </Button>
    </div>
  );
}

/**
 * Has no button, unlike the permission page, because a device without a camera has nothing to
 * grant.
 */
export function CameraNotFound() {
  const { t } = useTranslation();
  return (
    <div className={styles.page}>
      <div className={styles.late}>
        <MaterialDesignIcons name="camera-off" size={48} className={styles.icon} />
        <CustomText as="h1" variant="title">
          {t('components.cameraNotFound.message')}
        </CustomText>
      </div>
    </div>
  );
}
