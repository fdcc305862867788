import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { askServerSoon } from './watchServer';

/**
 * Asked before a change of the collection is dispatched, and before any sheet closes on it. When it returns false, the
 * user has been told that nothing was saved, and everything has to stay as it is.
 */
export function onlineOrRefuse(): boolean {
  if (!store.getState().tempReducer.offline) return true;
  notify({ messageKey: 'toasts:general.offlineNotSaved' }, 'error');
  askServerSoon();
  return false;
}
