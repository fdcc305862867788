/*
 * Turns one confirmation dialog into yes-or-no promises, so that sharing code can await the user's
 * answer. The mode changes only the words on the confirming button, and nothing is asked until one
 * of the functions from `asksFor` is called. The owner has to draw `dialog`, since the answers
 * come through its callbacks.
 */
import type { ReactNode } from 'react';
import { useConfirmDialog, type ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import type { ShareAsks, ShareMode } from '@app/lib/sharing/shareLinks';

interface ShareDialogs {
  /** The questions, whose buttons name what comes next. */
  asksFor: (mode: ShareMode) => ShareAsks;
  /** To be drawn by the owner, anywhere. */
  dialog: ReactNode;
}

/** Asks before something private can be seen by others. */
export function useShareDialogs(): ShareDialogs {
  const { t } = useTranslation();
  const { confirm, dialog } = useConfirmDialog();
  const text = (key: string) => t(`social.share.${key}`);
  // Only keeps the question; each call of the function it returns opens the dialog with a new
  // promise. Cancelling resolves to false instead of rejecting, so a caller must check the value.
  const ask = (question: Omit<ConfirmOptions, 'onConfirm' | 'onCancel'>) => () =>
    new Promise<boolean>((resolve) =>
      confirm({ ...question, onConfirm: () => resolve(true), onCancel: () => resolve(false) }),
    );
  return {
    dialog,
    asksFor: (mode) => ({
      askMakePublic: ask({
        icon: 'earth',
        title: text('makePublicTitle'),
        confirmText: text(mode === 'copy' ? 'makePublicCopy' : 'makePublicConfirm'),
      }),
      confirmKeyed: ask({
        icon: 'link-variant',
        title: text('privateTitle'),
        body: text('privateNote'),
        confirmText: mode === 'copy' ? text('copyLink') : t('buttons.share'),
      }),
      askMakeWatchlistVisible: ask({
        icon: 'eye-outline',
        title: text('makeVisibleTitle'),
        body: text('makeVisibleBody'),
        confirmText: text(mode === 'copy' ? 'makeVisibleCopy' : 'makeVisibleConfirm'),
      }),
    }),
  };
}
