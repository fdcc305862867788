import { recordLastLoginMethod } from '@app/actions/loginActions';
import { OtpCodeInput } from '@app/components/OtpCodeInput';
import { interactiveAuth } from '@app/lib/auth/interactiveSignIn';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { useSignIn } from '@app/lib/auth/signInLock';
import { notify } from '@app/lib/notices';
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import { store } from '@app/store/handle';
import { useGuard } from './useGuard';

interface Props {
  email: string;
  /** Asks for the user alone when the code was good and only loading the user has failed. */
  retryUserData: () => boolean;
  onConfirmed: () => void;
  onBack: () => void;
}

/** A new account's address is proved by the code that was mailed there, which also signs in. */
export function ConfirmEmail({ email, retryUserData, onConfirmed, onBack }: Props) {
  const { disabled, run } = useSignIn('email');
  const runGuarded = useGuard();

  async function verify(code: string) {
    clearPendingIdentity();
    const { auth } = await supabase();
    const { error } = await interactiveAuth(() => auth.verifyOtp({ email, token: code, type: 'signup' }));
    if (error) return tellFailure(error, 'screens:register.codeInvalid');
    store.dispatch(recordLastLoginMethod('email'));
    onConfirmed();
  }

  async function resend() {
    const { auth } = await supabase();
    const { error } = await auth.resend({ email, type: 'signup' });
    if (error) tellFailure(error, 'toasts:authErrors.rateLimited');
    else notify({ messageKey: 'common:components.otpCode.resent' }, 'success');
  }

  return (
    <OtpCodeInput
      email={email}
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

function tellFailure(error: unknown, refusalKey: string): void {
  const messageKey = isRetryableAuthError(error) ? 'toasts:general.connectionError' : refusalKey;
  notify({ messageKey }, 'error');
}
