import type { WantedImage } from '@platform/images';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';

/**
 * Lets the user choose a photo and cut it to this size, in pixels. Null when there is none: they changed their mind, or
 * have been told what went wrong. Call it straight from a tap.
 */
export async function pickPhoto(size: Pick<WantedImage, 'width' | 'height'>): Promise<File | null> {
  const text = (name: string) => i18n.t(`components.photoPicker.${name}`);
  try {
    const { pickImage } = await import('@platform/images');
    const photo = await pickImage(
      { ...size, type: 'image/jpeg' },
      {
        title: text('title'),
        picture: text('picture'),
        turn: text('turn'),
        zoom: text('zoom'),
        cancel: i18n.t('buttons.cancel'),
        done: text('done'),
      },
    );
    return photo === 'cancelled' ? null : photo;
  } catch (error) {
    const isPicture = ['UnreadableImageError', 'ImageTooLargeError'].includes((error as Error).name);
    notify({ messageKey: isPicture ? 'toasts:imagePicker.unreadable' : 'errors.generic' }, 'error');
    if (!isPicture) recordErrorOnce(error);
    return null;
  }
}
