/*
 * Leads a log-out from the question to the reset navigation. Confirming first waits for unsettled
 * writes to be sent; if they can't be, a second question asks whether to leave without them. Both
 * answers end in the same sign-out step, which hides the dialog whatever its result.
 */
import { useNavigation } from '@react-navigation/core';
import { useRef, useState } from 'react';
import { Dialog } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { changesSent, performLogout } from '@app/services/auth/logout';
import { store } from '@app/store/handle';
import { hasUnsettledWrites } from '@app/store/sync/pending';
import { recordErrorOnce } from '@app/utils/logs';

/**
 * Asks, signs out and leads back to the tabs. It stays in front all the while: what was entered behind it would be lost
 * with the session. Good for one showing.
 */
export function LogOutDialog({ visible, onHide }: { visible: boolean; onHide: () => void }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const [changes, setChanges] = useState<'sending' | 'unsent'>();
  const [isLeaving, setLeaving] = useState(false);
  // A ref, because the async function started by a press would go on seeing the state of its own
  // render. It is never set back, so a cancelled instance can't be used again.
  const isCancelled = useRef(false);

  async function sendAndLeave() {
    if (hasUnsettledWrites()) {
      setChanges('sending');
      // The dialog can still be dismissed during this wait, hence the check right after it: a late
      // answer must not sign out somebody who chose to stay.
      const isSent = await changesSent();
      if (isCancelled.current) return;
      if (!isSent) return setChanges('unsent');
    }
    await leave();
  }

  async function leave() {
    setLeaving(true);
    try {
      // A falsy answer skips both the reset and the notice, but the finally block still hides the
      // dialog.
      if (!(await performLogout(store.dispatch))) return;
      navigation.reset({ index: 0, routes: [{ name: 'Tabs' }] });
      notify({ messageKey: 'screens:settings.loggedOut' }, 'success');
    } catch (error) {
      recordErrorOnce(error);
      notify({ messageKey: 'toasts:authErrors.generic' }, 'error');
    } finally {
      onHide();
    }
  }

  function stay() {
    isCancelled.current = true;
    onHide();
  }

  // Once signing out has begun there is no dismissing it. While changes are being sent there still
  // is.
  const shared = {
    visible,
    onDismiss: isLeaving ? undefined : stay,
    loading: isLeaving || changes === 'sending',
  };
  return changes === 'unsent' ? (
    <Dialog
      // Another question, which a screen reader has to hear.
      key="unsent"
      {...shared}
      titleText={t('screens:settings.unsentTitle')}
      bodyText={t('screens:settings.unsentBody')}
      confirmText={t('screens:settings.unsentLogOut')}
      cancelText={t('screens:settings.unsentStay')}
      destructive
      confirm={() => void leave()}
    />
  ) : (
    <Dialog
      {...shared}
      titleText={t('screens:settings.logOutConfirm')}
      bodyText={changes && t('screens:settings.sendingChanges')}
      confirmText={t('buttons.ok')}
      confirm={() => void sendAndLeave()}
    />
  );
}
