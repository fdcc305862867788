/*
 * Draws the button for signing in or up with Google or Apple and runs that sign-in when pressed.
 * `LOOKS` supplies the colour and the text keys, and `useSignIn` supplies the disabled and loading
 * states along with `run`, which wraps the attempt.
 */
import { Button } from '@app/components/ui/Button';
import { useSignIn } from '@app/lib/auth/signInLock';
import { useTranslation } from '@app/lib/i18n';
import { signInWithProvider } from '@app/services/auth/socialSignIn';
import { logLogin, logSignUp } from '@app/utils/analytics';
import styles from './auth.module.css';

interface Props {
  provider: 'google' | 'apple';
  /** For a new account. */
  register?: boolean;
}

/**
 * Text keys lack their `components.` prefix, which is added on rendering: Apple with `register`
 * set reads `components.appleSignIn.signUpWithApple`. A new provider needs an entry here as well
 * as in `Props`.
 */
const LOOKS = {
  google: {
    signIn: 'googleSignIn.signInWithGoogle',
    signUp: 'googleSignIn.signUpWithGoogle',
    color: '#c5221f',
  },
  apple: { signIn: 'appleSignIn.signInWithApple', signUp: 'appleSignIn.signUpWithApple', color: '#000' },
} as const;

export function SocialSignIn({ provider, register }: Props) {
  const { t } = useTranslation();
  const { disabled, loading, run } = useSignIn(provider);
  const { signIn, signUp, color } = LOOKS[provider];
  return (
    <Button
      mode="contained"
      icon={provider}
      buttonColor={color}
      textColor="#fff"
      disabled={disabled}
      loading={loading}
      className={styles.submit}
      onPress={() =>
        void run(async () => {
          // Analytics waits for the answer, and a falsy one logs nothing, so an attempt that did
          // not sign in is not counted.
          if (await signInWithProvider(provider)) (register ? logSignUp : logLogin)(provider);
        })
      }
    >
      {t(`components.${register ? signUp : signIn}`)}
    </Button>
  );
}
