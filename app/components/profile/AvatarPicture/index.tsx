import { resolveStoredImageUrl } from '@app/lib/storedImage';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import styles from './Avatar.module.css';

interface Props {
  /** The picture as stored in the profile: a path in the storage or an address. */
  photoURL?: string | null;
  /** The diameter in CSS pixels. */
  size?: number;
}

/** A user's photo, or a person where there is none that may be shown. Whoever shows it names the user. */
export function AvatarBasic({ photoURL, size }: Props) {
  const address = resolveStoredImageUrl(photoURL);
  const diameter = size || 24;
  return (
    <span className={styles.avatar} style={{ inlineSize: diameter, blockSize: diameter }} aria-hidden>
      <MaterialDesignIcons name="account" size={diameter * 0.6} />
      {address && <CachedImage uri={address} fit="cover" className={styles.photo} />}
    </span>
  );
}
