import { memo } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Spinner } from '@app/components/ui/Spinner';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import styles from './ListImage.module.css';

interface Props {
  /** The image as stored with the list: a path in the storage or an address. */
  imageUrl?: string | null;
  /** The width in CSS pixels; two thirds of it are the height. */
  size?: number;
  /** Turns over the picture until it is there. */
  spinner?: boolean;
}

/** The cover of a list. Whoever shows it names the list. */
export const ListImage = memo(function ListImage({ imageUrl, size = 90, spinner = true }: Props) {
  const address = resolveStoredImageUrl(imageUrl);
  return (
    <span
      aria-hidden
      className={styles.frame}
      data-empty={address ? undefined : ''}
      style={{ inlineSize: size, blockSize: (size * 2) / 3 }}
    >
      {address ? (
        <CachedImage uri={address} fit="cover" />
      ) : (
        <MaterialDesignIcons name="image-outline" size={size / 2} />
      )}
      {address && spinner && <Spinner size={Math.min(20, size / 3)} color="var(--primary)" />}
    </span>
  );
});
