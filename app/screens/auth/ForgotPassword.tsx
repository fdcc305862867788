/*
 * Sets a new password by way of a mailed code, in the steps email, code, password and done. The
 * typed code is only stored at first; save() checks it together with the new password, which opens
 * a recovery session on the device. `isVerified` remembers that session across failed attempts, so
 * that a used code isn't sent twice, and tells the leave handler whether there is a session to
 * drop. Sending a new code or an expired session resets it.
 */
import { useNavigation, useRoute } from '@react-navigation/core';
import { useRef, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { OtpCodeInput } from '@app/components/ui/OtpCodeInput';
import { CustomText } from '@app/components/ui/Text';
import { emailCodeRefusalKey, isEmailAddress } from '@app/lib/auth/emailAddress';
import { validateNewPassword } from '@app/lib/auth/passwordRules';
import { errorMessageKey } from '@app/lib/functions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { legacyPasswordReset } from '@app/services/auth/accountFunctions';
import { store } from '@app/store/handle';
import { useWhenLeft } from '@app/utils/hiddenScreens';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './auth.module.css';
import { AuthScreenLayout } from './AuthScreenLayout';
import { EmailField, PasswordField, useField } from '@app/components/profile/fields';
import { announceSignIn, dropRecoverySession, savePassword, verifyRecoveryCode } from './passwordReset';
import { useBusyGuard } from '@app/lib/useGuard';

/**
 * Keyed by the answers of validateNewPassword, so a further kind of refusal there needs an entry
 * here.
 */
const REFUSALS = {
  too_short: 'screens:register.weakPassword',
  too_long: 'screens:forgotPassword.passwordTooLong',
};

const CODE_INVALID = 'screens:forgotPassword.codeInvalid';

/**
 * Reads the store at the moment of the call, so code that continues after an await or on leaving
 * sees the current state, not that of the last render.
 */
const isSignedIn = () => store.getState().loginReducer.isLoggedIn;

/** Signed-in users change their password here too. Their address is then given. */
export default function ForgotPassword() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const route = useRoute();
  const isChange = route.name === 'Change Password';
  const email = useField((route.params as { email?: string } | undefined)?.email);
  const password = useField();
  const [step, setStep] = useState<'email' | 'code' | 'password' | 'done'>('email');
  // Kept here and not only in the input, since the input is gone during the password step. It
  // fills the field again when the user is sent back.
  const [code, setCode] = useState('');
  const [codeErrorKey, setCodeErrorKey] = useState<string>();
  /** Each mailed code is typed into a field of its own. */
  const [mails, setMails] = useState(0);
  /** The code is used up, and the device holds the session that it opened. */
  const isVerified = useRef(false);
  const [loading, run] = useBusyGuard();

  // Someone who leaves between the check of the code and the saved password would otherwise keep a
  // session they never finished opening. A user who was already signed in keeps theirs. The flag
  // is cleared first, so a second leave doesn't drop it again.
  useWhenLeft(() => {
    if (!isVerified.current || isSignedIn()) return;
    isVerified.current = false;
    dropRecoverySession().catch(recordErrorOnce);
  });

  async function sendCode(isAgain: boolean) {
    const address = email.value.trim().toLowerCase();
    const refusal = emailCodeRefusalKey(address);
    if (refusal) return void notify({ messageKey: refusal }, 'info', { long: true });
    if (!isEmailAddress(address)) return email.setErrorKey('screens:login.checkEmailValid');
    const answer = await legacyPasswordReset(address);
    if (!answer.ok) return void notify({ messageKey: errorMessageKey(answer.code)! }, 'error');
    // The new code has not been checked yet, so save() must verify it even if an earlier one had
    // passed.
    isVerified.current = false;
    // Puts the trimmed, lower-case address back into the field, so that save() verifies the code
    // against exactly the address it was mailed to.
    email.onChangeText(address);
    setCode('');
    setCodeErrorKey(undefined);
    // The count is the input's key, so a resend mounts a fresh field. The code and its error are
    // cleared above for the same reason.
    setMails((mails) => mails + 1);
    setStep('code');
    if (isAgain) notify({ messageKey: 'components.otpCode.resent' }, 'success');
  }

  async function save() {
    // Checked before anything is sent, so a password that is too short doesn't use up the code.
    const refusal = validateNewPassword(password.value);
    if (refusal) return password.setErrorKey(REFUSALS[refusal]);
    // Skipped on a retry: after a refused password the code is already spent, and only the
    // password has to be sent again.
    if (!isVerified.current) {
      const answer = await verifyRecoveryCode(email.value, code);
      if (answer === 'refused') {
        setCodeErrorKey(CODE_INVALID);
        setStep('code');
      }
      // Any other answer leaves the user on the password step with the code kept, so saving again
      // repeats the check.
      if (answer !== 'verified') return;
      isVerified.current = true;
    }
    const answer = await savePassword(password.value);
    if (answer.kind === 'saved') return finish();
    if (answer.kind === 'refused') password.setErrorKey(answer.errorKey);
    // The session is gone and its code is used up, so the only way on is a new code from the first
    // step.
    if (answer.kind === 'expired') {
      isVerified.current = false;
      setStep('email');
      notify({ messageKey: CODE_INVALID }, 'error');
    }
  }

  async function finish() {
    // Cleared before the screen can be left, because the leave handler would otherwise drop the
    // session that now belongs to the user.
    isVerified.current = false;
    notify({ messageKey: 'screens:forgotPassword.passwordUpdated' }, 'success');
    setStep('done');
    // Taken before going back and before the sign-in is announced, so it tells how the user
    // arrived. Only someone who came signed out is announced as signed in.
    const wasSignedIn = isSignedIn();
    if (isChange) navigation.goBack();
    if (!wasSignedIn) await announceSignIn();
  }

  return (
    <AuthScreenLayout
      title={t(isChange ? 'screens:forgotPassword.changeTitle' : 'screens:forgotPassword.title')}
    >
      {step === 'email' && (
        <>
          <EmailField
            label={t('screens:forgotPassword.emailLabel')}
            value={email.value}
            errorKey={email.errorKey}
            onChangeText={email.onChangeText}
            autoFocus={!isChange}
            readOnly={isChange || loading}
            enterKeyHint="send"
            onSubmit={() => run(() => sendCode(false))}
          />
          <CustomText as="p" variant="bodySmall" className={styles.help}>
            {t('screens:forgotPassword.codeDescription')}
          </CustomText>
          <Button
            mode="contained"
            disabled={!email.value}
            loading={loading}
            onPress={() => run(() => sendCode(false))}
          >
            {t('screens:forgotPassword.sendCodeButton')}
          </Button>
        </>
      )}
      {step === 'code' && (
        <OtpCodeInput
          key={mails}
          email={email.value}
          initialCode={code}
          errorKey={codeErrorKey}
          loading={loading}
          onSubmit={(code) => {
            // Nothing is sent yet. A wrong code therefore shows up only after the password is
            // entered, when save() returns to this step with the error.
            setCode(code);
            setStep('password');
          }}
          onResend={() => run(() => sendCode(true))}
          onBack={() => setStep('email')}
        />
      )}
      {step === 'password' && (
        <>
          <PasswordField
            isNew
            label={t('screens:forgotPassword.newPasswordLabel')}
            value={password.value}
            errorKey={password.errorKey}
            onChangeText={password.onChangeText}
            autoFocus
            readOnly={loading}
            onSubmit={() => run(save)}
          />
          <Button mode="contained" loading={loading} onPress={() => run(save)}>
            {t('screens:forgotPassword.savePassword')}
          </Button>
        </>
      )}
      {step === 'done' && (
        <div className={styles.done}>
          <MaterialDesignIcons name="check-circle" size={48} />
          <CustomText as="p">{t('screens:forgotPassword.passwordUpdated')}</CustomText>
        </div>
      )}
    </AuthScreenLayout>
  );
}
