import type { ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { forgetBlocked, socialFailure } from '@app/lib/social/blocking';
import { useGuard } from '@app/lib/useGuard';
import { blockUser } from '@app/services/social';

interface Target {
  userId: string;
  /** The collector's name as the screen shows it. */
  name: string;
}

/** Blocks a collector once the user has confirmed it in the screen's own dialog. */
export function useBlockConfirm(confirm: (options: ConfirmOptions) => void) {
  const { t } = useTranslation();
  const run = useGuard();

  async function block(userId: string, onBlocked: () => void) {
    try {
      await blockUser(userId);
    } catch (error) {
      socialFailure(error, 'toasts:social.blockFailed');
      return;
    }
    forgetBlocked(userId);
    notify({ messageKey: 'toasts:social.blocked' });
    onBlocked();
  }

  return ({ userId, name }: Target, onBlocked: () => void): void =>
    confirm({
      title: t('screens:profile.blockTitle', { name }),
      body: t('screens:profile.blockBody'),
      confirmText: t('screens:profile.block'),
      cancelText: t('buttons.cancel'),
      destructive: true,
      onConfirm: () => void run(() => block(userId, onBlocked)),
    });
}
