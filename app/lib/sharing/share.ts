import { share as openSheet, type SharedFile, type SharedText } from '@platform/share';
import { i18n } from '@app/lib/i18n';

/** Hands a text or a file to the user's other apps. "shared" once anything was done with it. */
export function share(
  what: SharedText | SharedFile,
  title = i18n.t('buttons.share'),
): Promise<'shared' | 'dismissed'> {
  const word = (name: string) => i18n.t(`components.shareSheet.${name}`);
  return openSheet(what, {
    title,
    copy: word('copy'),
    copied: word('copied'),
    mail: word('mail'),
    save: word('save'),
    saved: word('saved'),
    more: word('more'),
    failed: word('failed'),
    close: i18n.t('buttons.close'),
  });
}
