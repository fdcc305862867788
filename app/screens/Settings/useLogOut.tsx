/*
 * Logs the user out after a confirmation, in a fixed order: changes are sent, the session ends,
 * the navigation is reset and a notice appears. A step that answers false ends the run before the
 * next one. Both questions use the one `dialog` that is returned, so the caller has to render it.
 */
import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { useRef } from 'react';
import { useConfirmDialog } from '@app/components/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { dismissNotice, notify } from '@app/lib/notices';
import { changesSent, performLogout } from '@app/services/auth/logout';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

/** Asks, signs out and leads back to the tabs. */
export function useLogOut() {
  const { t } = useTranslation('screens');
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { confirm, dialog } = useConfirmDialog();
  // A ref, not state: a second call has to see it at once, before any render.
  const isRunning = useRef(false);

  async function logOut() {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      if (!(await sendChanges()) && !(await mayLoseChanges())) return;
      if (!(await performLogout(store.dispatch))) return;
      navigation.reset({ index: 0, routes: [{ name: 'Tabs' }] });
      notify({ messageKey: 'screens:settings.loggedOut' }, 'success');
    } catch (error) {
      recordErrorOnce(error);
      notify({ messageKey: 'toasts:authErrors.generic' }, 'error');
    } finally {
      isRunning.current = false;
    }
  }

  // Both answers have to resolve the promise, or `logOut` would wait for good and `isRunning`
  // would stay true.
  const mayLoseChanges = () =>
    new Promise<boolean>((resolve) =>
      confirm({
        title: t('screens:settings.unsentTitle'),
        body: t('screens:settings.unsentBody'),
        confirmText: t('screens:settings.unsentLogOut'),
        cancelText: t('screens:settings.unsentStay'),
        destructive: true,
        onConfirm: () => resolve(true),
        onCancel: () => resolve(false),
      }),
    );

  const ask = () =>
    confirm({
      title: t('screens:settings.logOutConfirm'),
      confirmText: t('common:buttons.ok'),
      onConfirm: () => void logOut(),
    });
  return { ask, dialog };
}

async function sendChanges(): Promise<boolean> {
  // Stays -1 when the changes are sent within 500 ms, as the timer is then cleared before it shows
  // a notice.
  let notice = -1;
  const slow = setTimeout(() => {
    notice = notify({ messageKey: 'screens:settings.sendingChanges' }, 'info', { long: true });
  }, 500);
  const sent = await changesSent();
  clearTimeout(slow);
  dismissNotice(notice);
  return sent;
}
