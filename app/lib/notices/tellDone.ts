import { announce } from '@platform/announce';
import { i18n } from '@app/lib/i18n';

/** Tells screen readers that a change has been made which others see happen. */
export const tellDone = (): void => announce(i18n.t('toasts:collection.done'));
