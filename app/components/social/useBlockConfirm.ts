import type { ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { forgetBlocked } from '@app/lib/social/blocking';
import { blockUser } from '@app/services/social';
import { useConfirmed } from './useConfirmed';

interface Target {
  userId: string;
  /** The collector's name as the screen shows it. */
  name: string;
}

/** Blocks a collector once the user has confirmed it in the screen's own dialog. */
export function useBlockConfirm(confirm: (options: ConfirmOptions) => void) {
  const { t } = useTranslation();
  const whenConfirmed = useConfirmed(confirm);
  return ({ userId, name }: Target, onBlocked: () => void): void =>
    whenConfirmed({
      question: {
        title: t('screens:profile.blockTitle', { name }),
        body: t('screens:profile.blockBody'),
        confirmText: t('screens:profile.block'),
      },
      act: () => blockUser(userId),
      onDone() {
        forgetBlocked(userId);
        notify({ messageKey: 'toasts:social.blocked' });
        onBlocked();
      },
      failure: 'toasts:social.blockFailed',
    });
}
