import { useCallback, useRef, useState } from 'react';
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';

/** Runs one async step of a screen at a time, and ignores calls meanwhile, such as those of a double tap. */
export function useGuard(): (step: () => Promise<void>) => Promise<void> {
  const isBusy = useRef(false);
  return useCallback(async (step) => {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      await step();
    } catch (error) {
      recordErrorOnce(error);
      notify({ messageKey: 'toasts:authErrors.generic' }, 'error');
    } finally {
      isBusy.current = false;
    }
  }, []);
}

/** Like `useGuard`, for a screen that shows that a step is under way. */
export function useBusyGuard(): [isBusy: boolean, run: (step: () => Promise<void>) => void] {
  const [isBusy, setBusy] = useState(false);
  const runGuarded = useGuard();
  const run = (step: () => Promise<void>) =>
    void runGuarded(async () => {
      setBusy(true);
      await step().finally(() => setBusy(false));
    });
  return [isBusy, run];
}
