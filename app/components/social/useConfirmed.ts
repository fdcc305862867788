import type { ConfirmOptions } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { socialFailure } from '@app/lib/social/blocking';
import { useGuard } from '@app/lib/useGuard';

interface Step {
  question: Pick<ConfirmOptions, 'title' | 'body' | 'confirmText'>;
  /** The call to the backend. */
  act: () => Promise<void>;
  onDone: () => void;
  /** The key of the notice when the call fails. */
  failure: string;
}

/** Does to another collector what can't simply be undone, once the user has confirmed it in the screen's own dialog. */
export function useConfirmed(confirm: (options: ConfirmOptions) => void): (step: Step) => void {
  const { t } = useTranslation();
  const run = useGuard();

  async function go({ act, onDone, failure }: Step) {
    try {
      await act();
    } catch (error) {
      socialFailure(error, failure);
      return;
    }
    onDone();
  }

  return (step) =>
    confirm({
      ...step.question,
      cancelText: t('buttons.cancel'),
      destructive: true,
      onConfirm: () => void run(() => go(step)),
    });
}
