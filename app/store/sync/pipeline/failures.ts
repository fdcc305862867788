import { setOffline } from '@app/actions/tempActions';
import { i18n } from '@app/lib/i18n';
import { notify, withdrawSuccesses, type NoticeKind } from '@app/lib/notices';
import type { UserDataError } from '@app/services/userData';
import { store } from '../../handle';
import { toastAndRecord } from '../../safeWorker';

const OFFLINE_NOTICE_INTERVAL_MS = 3000;

export interface FailureTexts {
  /** The key of the text for any other failure of the command. */
  errorMessage: string;
  /** The key of the text for data that another device has removed. */
  goneMessage?: string;
  /** The key of the text for something that the backend has already. */
  conflictMessage?: string;
}

let lastOfflineNotice = -Infinity;

const tell = (messageKey: string, kind?: NoticeKind) => notify({ messageKey }, kind);

/** Tells the user why their change was rolled back, and takes away notices that said it had succeeded. */
export function reportWriteFailure(
  { kind, code }: UserDataError,
  thrown: unknown,
  { errorMessage, goneMessage = 'toasts:collection.rowGone', conflictMessage }: FailureTexts,
): void {
  const wasClaimed = withdrawSuccesses();
  if (kind === 'conflict' && conflictMessage) tell(conflictMessage, 'error');
  else if (kind === 'not_found' && code === 'ROW_GONE') tell(goneMessage);
  else if (kind === 'not_allowed') tell('toasts:collection.textNotAllowed', 'error');
  else if (kind === 'network') tellOffline(wasClaimed);
  else if (kind === 'not_found') tell(errorMessage, 'error');
  else toastAndRecord(thrown, i18n.t(errorMessage));
}

/**
 * Throttles the notice, since without a network all pending changes fail together. It comes in any case when a notice
 * of success was taken away.
 */
function tellOffline(wasClaimed: boolean): void {
  store.dispatch(setOffline(true));
  const now = Date.now();
  if (!wasClaimed && now - lastOfflineNotice < OFFLINE_NOTICE_INTERVAL_MS) return;
  lastOfflineNotice = now;
  tell('toasts:general.offlineNotSaved', 'error');
}
