import { dismissNotice, notify } from '@app/lib/notices';

export const SLOW_SIGN_IN_NOTICE_MS = 2000;

/** Asks for patience when a sign-in takes long; returns the way to end that. */
export function startSlowSignInNotice(): () => void {
  let notice: number | undefined;
  const timer = setTimeout(() => {
    notice = notify({ messageKey: 'toasts:auth.signingInWait' }, 'info', { long: true });
  }, SLOW_SIGN_IN_NOTICE_MS);
  return () => {
    clearTimeout(timer);
    if (notice !== undefined) dismissNotice(notice);
  };
}
