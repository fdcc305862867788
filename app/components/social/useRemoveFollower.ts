import type { ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { removeFollower } from '@app/services/social';
import { useConfirmed } from './useConfirmed';

interface Follower {
  userId: string;
  /** The follower's name as the screen shows it. */
  name: string;
}

/** Ends somebody's follow of the user once they have confirmed it in the screen's own dialog. */
export function useRemoveFollower(confirm: (options: ConfirmOptions) => void) {
  const { t } = useTranslation();
  const whenConfirmed = useConfirmed(confirm);
  return ({ userId, name }: Follower, onRemoved: () => void): void =>
    whenConfirmed({
      question: {
        title: t('screens:profile.removeFollowerTitle'),
        body: t('screens:profile.removeFollowerBody', { name }),
        confirmText: t('screens:profile.remove'),
      },
      act: () => removeFollower(userId),
      onDone() {
        onRemoved();
        notify({ messageKey: 'toasts:social.followerRemoved' });
      },
      failure: 'toasts:social.removeFollowerFailed',
    });
}
