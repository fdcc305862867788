import { useState } from 'react';
import { recordLastLoginMethod } from '@app/actions/loginActions';
import { OtpCodeInput } from '@app/components/ui/OtpCodeInput';
import { interactiveAuth } from '@app/lib/auth/interactiveSignIn';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { useSignIn } from '@app/lib/auth/signInLock';
import { notify } from '@app/lib/notices';
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import { store } from '@app/store/handle';
import { useGuard } from '@app/lib/useGuard';
import { keepPassword } from './emailSignIn';

interface Props {
  email: string;
  /** The password as typed for the sign-up. */
  password: string;
  /** Asks for the user alone when the code was good and only loading the user has failed. */
  retryUserData: () => boolean;
  onConfirmed: () => void;
  onBack: () => void;
}

/** A new account's address is proved by the code that was mailed there, which also signs in. */
export function ConfirmEmail({ email, password, retryUserData, onConfirmed, onBack }: Props) {
  const { disabled, run } = useSignIn('email');
  const runGuarded = useGuard();
  const [errorKey, setErrorKey] = useState<string>();
  /** Each mailed code is typed into a field of its own. */
  const [mails, setMails] = useState(1);

  async function verify(code: string) {
    clearPendingIdentity();
    setErrorKey(undefined);
    const { auth } = await supabase();
    const { error } = await interactiveAuth(() => auth.verifyOtp({ email, token: code, type: 'signup' }));
    if (error && !isRetryableAuthError(error)) return setErrorKey('screens:register.codeInvalid');
    if (error) return void notify({ messageKey: 'toasts:general.connectionError' }, 'error');
    store.dispatch(recordLastLoginMethod('email'));
    onConfirmed();
    // After several sign-ups with one address the backend can't tell whose password is the right one, and keeps none.
    await keepPassword(password);
  }

  async function resend() {
    const { auth } = await supabase();
    const { error } = await auth.resend({ email, type: 'signup' });
    if (!error) {
      setErrorKey(undefined);
      setMails((mails) => mails + 1);
      return void notify({ messageKey: 'components.otpCode.resent' }, 'success');
    }
    const isUnanswered = isRetryableAuthError(error);
    notify(
      { messageKey: isUnanswered ? 'toasts:general.connectionError' : 'toasts:authErrors.rateLimited' },
      'error',
    );
  }

  return (
    <OtpCodeInput
      key={mails}
      email={email}
      errorKey={errorKey}
      loading={disabled}
      onSubmit={(code) =>
        void run(async () => {
          if (!retryUserData()) await runGuarded(() => verify(code));
        })
      }
      onResend={() => void runGuarded(resend)}
      onBack={onBack}
    />
  );
}
