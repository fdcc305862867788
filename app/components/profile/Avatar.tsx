/*
 * Shows a user's picture, and for the current user turns it into a button that replaces the photo.
 * A tap picks a photo, then saves it under the user's uid, with a spinner over the picture during
 * the save. The new picture appears once the parent passes another photoURL, as nothing is kept
 * here.
 */
import { useRef, useState } from 'react';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { Pressable } from '@app/components/ui/Pressable';
import { Spinner } from '@app/components/ui/Spinner';
import { useTranslation } from '@app/lib/i18n';
import { pickPhoto } from '@app/lib/pickPhoto';
import { currentUser, savePhoto } from './save';
import styles from './profile.module.css';

const PHOTO_SIZE = { width: 600, height: 600 };

interface Props {
  user: { uid: string | null; photoURL?: string | null };
  /** The diameter in CSS pixels. */
  size?: number;
  /** A tap changes the photo. */
  isCurrentUser?: boolean;
}

export function Avatar({ user: { uid, photoURL }, size = 100, isCurrentUser }: Props) {
  const { t } = useTranslation();
  const [uploading, setUploading] = useState(false);
  // Set before the picker opens, whereas uploading turns true only once a photo is chosen. As a
  // ref it changes at once, so a second tap cannot open a second picker before the next render.
  const isChanging = useRef(false);

  async function change() {
    // isCurrentUser only decides what is drawn; the uid is compared with the signed-in user here,
    // at the time of the tap.
    if (!uid || uid !== currentUser() || isChanging.current) return;
    isChanging.current = true;
    const photo = await pickPhoto(PHOTO_SIZE);
    // Without a photo, as when picking is cancelled, nothing is saved and no spinner shows.
    if (photo) {
      setUploading(true);
      await savePhoto(uid, photo);
      setUploading(false);
    }
    isChanging.current = false;
  }

  const picture = <AvatarBasic photoURL={photoURL} size={size} />;
  if (!isCurrentUser)
    return (
      <span role="img" aria-label={t('components.avatar.photoA11y')} className={styles.avatar}>
        {picture}
      </span>
    );
  return (
    <Pressable
      accessibilityLabel={t('components.avatar.changePhotoA11y')}
      aria-busy={uploading || undefined}
      className={styles.avatar}
      onPress={() => void change()}
    >
      {picture}
      {uploading && (
        <span className={styles.uploading}>
          <Spinner size={size >= 90 ? 36 : 20} />
        </span>
      )}
    </Pressable>
  );
}
