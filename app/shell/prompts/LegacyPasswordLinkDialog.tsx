/*
 * Shows a password form to the user to whom the link of an older account has been offered, and
 * sends what is typed to the server. The outer component decides whether the offer concerns the
 * current user; the inner one holds the password, the error and the busy state. Success or a final
 * error withdraws the offer, which also closes the dialog, while a wrong password or a passing
 * error leaves it open for another try.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { PasswordField } from '@app/components/profile/fields';
import { Dialog } from '@app/components/ui/Dialog';
import { emitAuthEvent, USER_DATA_RETRY_EVENT } from '@app/lib/auth/events';
import { onFirebaseSessionLinked } from '@app/lib/auth/linkLegacy';
import { dismissPasswordLinkOffer, passwordLinkOffer } from '@app/lib/auth/passwordLinkOffer';
import { errorMessageKey, type FunctionErrorCode } from '@app/lib/functions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { afterOnboarding, useOnboardingDone } from '@app/lib/onboarding/state';
import { useBusyGuard } from '@app/lib/useGuard';
import { linkLegacyWithProof } from '@app/services/auth/accountFunctions';
import { useAppState } from '@app/store/useAppState';

/** Errors after which a retry with the same account would fail again. */
const FINAL: readonly FunctionErrorCode[] = [
  'already_linked_elsewhere',
  'legacy_account_disabled',
  'bad_request',
  'invalid_token',
];

/** The older generation allowed longer passwords than the app does now. */
const PASSWORD_MAX = 4096;

/**
 * Shared by the form and by the listener for linked sessions, so both report a link with the same
 * notice.
 */
const tellLinked = () =>
  notify({ messageKey: 'components.legacyPasswordLink.linked' }, 'success', { long: true });

/** Offers to bring an older account back by its password. */
export function LegacyPasswordLinkDialog() {
  const isOnboardingDone = useOnboardingDone();
  const offeredTo = useSyncExternalStore(passwordLinkOffer.subscribe, passwordLinkOffer.get);
  const { uid, isLoggedIn } = useAppState(({ loginReducer }) => loginReducer);
  // Registered in the outer component, which has no key, so it outlives a change of form. The
  // notice waits for the end of the onboarding.
  useEffect(() => onFirebaseSessionLinked(() => afterOnboarding(tellLinked)), []);
  // The check for null matters: without an offer and without a uid, both sides would be null and
  // count as equal.
  const visible = isOnboardingDone && Boolean(isLoggedIn) && offeredTo !== null && offeredTo === uid;
  // The key gives each user a new form, so that nobody finds what another has typed.
  return <PasswordLink key={offeredTo} visible={visible} />;
}

function PasswordLink({ visible }: { visible: boolean }) {
  const { t } = useTranslation();
  const email = useAppState(({ loginReducer }) => loginReducer.email);
  const [password, setPassword] = useState('');
  const [isWrong, setWrong] = useState(false);
  const [isBusy, run] = useBusyGuard();
  const text = (name: string) => t(`components.legacyPasswordLink.${name}`, { email });

  // Sorts the answer into three cases: linked, wrong password, and everything else, which gets an
  // error notice.
  async function link() {
    const answer = await linkLegacyWithProof({ legacyPassword: password });
    if (answer.ok && answer.data.status === 'linked') {
      tellLinked();
      dismissPasswordLinkOffer();
      // Reloads the account, whose profile now contains the link.
      emitAuthEvent(USER_DATA_RETRY_EVENT);
      return;
    }
    // A successful call with a status other than "linked" is reported as an internal error, and
    // the offer ends below because the call itself went through.
    const code = answer.ok ? 'internal' : answer.code;
    // Shown at the field instead of in a notice, and the offer stays.
    if (code === 'invalid_credentials') return setWrong(true);
    notify({ messageKey: errorMessageKey(code)! }, 'error');
    // Codes outside the final ones keep the dialog open with the typed password, so the user can
    // simply press again.
    if (answer.ok || FINAL.includes(code)) dismissPasswordLinkOffer();
  }

  // The field's own submit comes here without passing the disabled button, so an empty password
  // has to be stopped here too.
  const submit = () => {
    if (password) run(link);
  };

  return (
    <Dialog
      visible={visible}
      onDismiss={isBusy ? undefined : dismissPasswordLinkOffer}
      titleText={text('title')}
      bodyText={text('body')}
      cancelText={text('notNow')}
      confirmText={text('link')}
      confirm={submit}
      confirmDisabled={!password}
      loading={isBusy}
    >
      <PasswordField
        label={text('passwordLabel')}
        value={password}
        maxLength={PASSWORD_MAX}
        errorKey={isWrong ? 'components.legacyPasswordLink.wrongPassword' : undefined}
        onChangeText={(typed) => {
          // The error belongs to the password that was sent, so it goes with the first change.
          setPassword(typed);
          setWrong(false);
        }}
        readOnly={isBusy}
        onSubmit={submit}
      />
    </Dialog>
  );
}
