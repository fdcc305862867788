import { useSyncExternalStore, type CSSProperties } from 'react';
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { centeringViewfinderRect } from '@app/components/camera/Viewfinder';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import styles from './CenteringTool.module.css';
import { Photo } from './Photo';
import type { ReviewedFace } from './review/face';

/** The face that was measured first, shown small while the camera looks for the card's other side. */
export function CapturedFaceTile({ face, onPress }: { face: ReviewedFace; onPress: () => void }) {
  const { t } = useTranslation();
  const { picture, meta } = face;
  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const insets = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  const frame = centeringViewfinderRect(width, height, insets);
  const name = t(`screens:centering.${meta.face}`);
  return (
    <Pressable
      accessibilityLabel={name}
      aria-description={t('screens:centering.openPhotoHint')}
      className={styles.tile}
      style={
        {
          aspectRatio: meta.imageW / meta.imageH,
          // Where there is room beside the viewfinder, the tile needn't end above it.
          '--end': frame.x < 80 ? `${frame.y - 8}px` : undefined,
        } as CSSProperties
      }
      onPress={onPress}
    >
      <Photo picture={picture} />
      <span>{name}</span>
    </Pressable>
  );
}
