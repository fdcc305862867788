/*
 * Covers the camera's picture with a message when loading has failed or the battery saver has
 * stopped the camera. Both states come from the camera host, and so do the actions that end them;
 * nothing is stored here. Each cover is one large button that disappears once the host's state
 * changes.
 */
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useCameraHostContext } from './CameraHostContext';
import styles from './CameraStatus.module.css';

/** The battery saver has stopped the camera. */
const ASLEEP = 3;

/** Stands in the picture's place while the camera rests or can't run; a press anywhere wakes it. */
export function CameraStatus() {
  const { t } = useTranslation();
  const { loadError, retryLoad, idleState, resetBatterySaverTimer } = useCameraHostContext();
  // The two conditions are checked separately, so both covers can be present at once. The paused
  // one then comes later in the document. Idle states 1 and 2 bring up no cover.
  return (
    <>
      {loadError && (
        <Cover
          icon="alert-circle-outline"
          title={loadError}
          subtitle={t('components.scanner.tapToRetry')}
          onPress={retryLoad}
        />
      )}
      {idleState === ASLEEP && (
        <Cover
          icon="camera-off"
          title={t('components.scanner.cameraPaused')}
          subtitle={t('components.scanner.tapToResume')}
          onPress={resetBatterySaverTimer}
        />
      )}
    </>
  );
}

interface CoverProps {
  icon: GlyphName;
  title: string;
  subtitle: string;
  onPress: () => void;
}

/**
 * The label joins both texts, so that a screen reader says what has happened and what a press
 * does, such as "Camera paused. Tap to resume".
 */
const Cover = ({ icon, title, subtitle, onPress }: CoverProps) => (
  <Pressable accessibilityLabel={`${title}. ${subtitle}`} className={styles.cover} onPress={onPress}>
    <MaterialDesignIcons name={icon} size={48} className={styles.dim} />
    <CustomText className={styles.title}>{title}</CustomText>
    <CustomText variant="bodyMedium" className={styles.dim}>
      {subtitle}
    </CustomText>
  </Pressable>
);
