import { useEffect, useState } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import styles from './CenteringTool.module.css';
import { lendAddress } from './lendAddress';
import type { ReviewedFace } from './review';

/** The face that waits for the other one. */
export function CapturedFaceTile({ face, onPress }: { face: ReviewedFace; onPress: () => void }) {
  const { t } = useTranslation('screens');
  const { picture, meta } = face;
  const [address, setAddress] = useState<string>();
  useEffect(() => lendAddress(picture, setAddress), [picture]);
  const name = t(`centering.${meta.face}`);
  return (
    <Pressable
      accessibilityLabel={name}
      aria-description={t('centering.openPhotoHint')}
      className={styles.tile}
      style={{ aspectRatio: meta.imageW / meta.imageH }}
      onPress={onPress}
    >
      {address && <img src={address} alt="" />}
      <span>{name}</span>
    </Pressable>
  );
}
