import type { ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { socialFailure } from '@app/lib/social/blocking';
import { useGuard } from '@app/lib/useGuard';
import { removeFollower } from '@app/services/social';

interface Follower {
  userId: string;
  /** The follower's name as the screen shows it. */
  name: string;
}

/** Ends somebody's follow of the user once they have confirmed it in the screen's own dialog. */
export function useRemoveFollower(confirm: (options: ConfirmOptions) => void) {
  const { t } = useTranslation();
  const run = useGuard();

  async function remove(userId: string, onRemoved: () => void) {
    try {
      await removeFollower(userId);
    } catch (error) {
      socialFailure(error, 'toasts:social.removeFollowerFailed');
      return;
    }
    onRemoved();
    notify({ messageKey: 'toasts:social.followerRemoved' });
  }

  return ({ userId, name }: Follower, onRemoved: () => void): void =>
    confirm({
      title: t('screens:profile.removeFollowerTitle'),
      body: t('screens:profile.removeFollowerBody', { name }),
      confirmText: t('screens:profile.remove'),
      cancelText: t('buttons.cancel'),
      destructive: true,
      onConfirm: () => void run(() => remove(userId, onRemoved)),
    });
}
