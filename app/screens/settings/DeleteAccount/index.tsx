/*
 * Deletes the user's account after two confirmations, a typed word and a dialog. The word opens
 * the dialog, the dialog starts remove, and remove hands the app's own services to
 * runDeleteAccount. An 'error' or 'cancelled' result brings the user back to the form; after any
 * other result the session on the device is ended and the app goes to its tabs. The ref isRunning
 * blocks a second start, while the loading state locks what is on the screen.
 */
import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { useRef, useState } from 'react';
import { logOut } from '@app/actions/loginActions';
import { Button } from '@app/components/ui/Button';
import { Dialog } from '@app/components/ui/Dialog';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { useSupabaseUser } from '@app/lib/auth/useSupabaseUser';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { forgetSession } from '@app/lib/supabase';
import { deleteAccountRemote } from '@app/services/auth/accountFunctions';
import { getAppleAuthorizationCode } from '@app/services/auth/appleSignIn';
import {
  endDeviceSession,
  runDeleteAccount,
  type DeleteAccountResult,
} from '@app/services/auth/deleteAccountFlow';
import { performLogout } from '@app/services/auth/logout';
import { probeSessionState } from '@app/services/auth/session';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './DeleteAccount.module.css';

/** The confirmation is the same word in every language. */
const PASSCODE = 'DELETE';

export default function DeleteAccount() {
  const { t } = useTranslation();
  // Every text gets the passcode as a parameter, so a translation can name the very word that the
  // entry is compared with.
  const text = (name: string) => t(`screens:deleteAccount.${name}`, { passcode: PASSCODE });
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  // False also without a user or a list of identities. The value decides both whether the note
  // about Apple is shown and what the deletion flow is told.
  const hasAppleIdentity =
    useSupabaseUser()?.identities?.some(({ provider }) => provider === 'apple') ?? false;
  const [typed, setTyped] = useState('');
  const [isWrong, setWrong] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const [loading, setLoading] = useState(false);
  /** Prevents a second deletion. Stays set after success, while the screen is closing. */
  const isRunning = useRef(false);

  // The comparison is exact: 'delete' and 'DELETE ' are both refused. The button is disabled until
  // the word fits, so a wrong entry gets here by submitting the field.
  function ask() {
    if (typed === PASSCODE) setAsking(true);
    else setWrong(true);
  }

  async function remove() {
    // A second tap can come before React has rendered the loading state. The ref changes at once,
    // so the second call already sees it.
    if (typed !== PASSCODE || isRunning.current) return;
    isRunning.current = true;
    setLoading(true);
    // A rejection is recorded and turned into an 'error' result, so the code below deals with
    // results alone and the form is unlocked in that case too.
    const result = await runDeleteAccount({
      hasAppleIdentity,
      getAppleCode: getAppleAuthorizationCode,
      invoke: deleteAccountRemote,
      recordError: recordErrorOnce,
      sessionState: probeSessionState,
    }).catch((error): DeleteAccountResult => {
      recordErrorOnce(error);
      return { kind: 'error', messageKey: 'toasts:authErrors.generic' };
    });
    // These two results leave the user signed in to this screen's form, with the typed word kept
    // for another try. A result without a messageKey closes the dialog silently.
    if (result.kind === 'error' || result.kind === 'cancelled') {
      isRunning.current = false;
      setLoading(false);
      setAsking(false);
      const { messageKey } = result;
      if (messageKey) notify({ messageKey }, result.kind === 'error' ? 'error' : 'info', { long: true });
      return;
    }
    // The remaining results differ in their notice alone; both go on to end the session on this
    // device.
    if (result.kind === 'deleted') notify({ messageKey: 'screens:deleteAccount.deleted' }, 'success');
    else notify({ messageKey: 'screens:deleteAccount.sessionEnded' }, 'info', { long: true });
    // Awaited, so the tabs open only after this is over. The flow gets two ways out:
    // performLogout, and a local one that clears the pending identity, dispatches logOut and
    // doesn't wait for forgetSession.
    await endDeviceSession({
      logout: () => performLogout(store.dispatch),
      logOutLocally() {
        clearPendingIdentity();
        store.dispatch(logOut());
        // Otherwise the next start would sign in to an account that is gone.
        void forgetSession().catch(recordErrorOnce);
      },
      recordError: recordErrorOnce,
    });
    // Replaces the whole history with one route, so going back can't lead to this screen again.
    navigation.reset({ index: 0, routes: [{ name: 'Tabs' }] });
  }

  // While the deletion runs, the field is read-only and the dialog gets no onDismiss, so it stays
  // open until there is a result.
  return (
    <HeaderShadowScrollView contentClassName={styles.page}>
      <CustomText as="p">{text('warning')}</CustomText>
      {hasAppleIdentity && <CustomText as="p">{text('appleConfirmNote')}</CustomText>}
      <TextField
        label={text('confirmLabel')}
        value={typed}
        onChangeText={(text) => {
          // Here text is the entry and hides the translating function of the same name. The field
          // takes 6 + 4 = 10 characters, so an entry that is too long can be typed and refused
          // instead of being cut to the right word.
          setTyped(text);
          setWrong(false);
        }}
        maxLength={PASSCODE.length + 4}
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        autoFocus
        readOnly={loading}
        error={isWrong ? text('wrongEntry') : undefined}
        onSubmit={() => !loading && ask()}
      />
      <CustomText as="p" variant="bodySmall" className={styles.help}>
        {text('confirmDescription')}
      </CustomText>
      <Button
        mode="contained"
        className={styles.delete}
        disabled={typed !== PASSCODE}
        loading={loading}
        onPress={ask}
      >
        {text('deleteButton')}
      </Button>
      <Dialog
        visible={isAsking}
        onDismiss={loading ? undefined : () => setAsking(false)}
        titleText={text('confirmTitle')}
        bodyText={text('confirmMessage')}
        confirmText={t('buttons.yes')}
        destructive
        loading={loading}
        confirm={() => void remove()}
      />
    </HeaderShadowScrollView>
  );
}
