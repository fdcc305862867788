import { useRef, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { isEmailAddress } from '@app/lib/auth/emailAddress';
import { useSignIn } from '@app/lib/auth/signInLock';
import { useUserDataFetchRetry } from '@app/lib/auth/useUserDataFetchRetry';
import { showsSignInBadge, type SignInMethod } from '@app/lib/functions';
import { useTranslation } from '@app/lib/i18n';
import { store } from '@app/store/handle';
import { ConfirmEmail } from './ConfirmEmail';
import type { SignInAnswer } from './emailSignIn';
import { EmailField, PasswordField, useField } from '@app/components/profile/fields';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { LastLoginBadge } from './LastLoginBadge';
import { SocialSignIn } from './SocialSignIn';
import styles from './auth.module.css';
import { useGuard } from '@app/lib/useGuard';

interface Props {
  /** The address, which the screen takes along to the other ones. */
  email: ReturnType<typeof useField>;
  labels: { email: string; password: string; submit: string };
  /** The account is still to be made. */
  isNew?: boolean;
  /** Stands below the fields. */
  help?: string;
  /** The key of what is wrong with a password before anybody is asked. */
  refusePassword: (password: string) => string | undefined;
  authenticate: (email: string, password: string) => Promise<SignInAnswer>;
  /** `byCode`: with the code that was mailed to a new account. */
  onSignedIn: (byCode: boolean) => void;
  onNeedsReset: (email: string) => void;
  /** The password is about to be typed; what follows it should be in sight. */
  onPasswordFocus: () => void;
}

/** The ways into an account. By e-mail it is first a button alone, then the fields, and for a new account the mailed code. */
export function EmailAccess({
  email,
  labels,
  isNew,
  help,
  refusePassword,
  authenticate,
  onSignedIn,
  onNeedsReset,
  onPasswordFocus,
}: Props) {
  const { t } = useTranslation();
  const password = useField();
  const passwordInput = useRef<HTMLInputElement>(null);
  /** Where typing begins, once the fields show. */
  const [firstField, setFirstField] = useState<'email' | 'password'>();
  const [awaitedEmail, setAwaitedEmail] = useState<string>();
  /** How the account of this address is signed in to, where the backend has told. */
  const [methods, setMethods] = useState<SignInMethod[]>();
  useWhenChanged(email.value, () => setMethods(undefined));
  const [lastMethod] = useState(() => store.getState().loginReducer.lastLoginMethod);
  const { disabled, loading, run } = useSignIn('email');
  const runGuarded = useGuard();
  const retryUserData = useUserDataFetchRetry();

  function take(answer: SignInAnswer, address: string) {
    switch (answer.kind) {
      case 'signedIn':
        onSignedIn(false);
        retryUserData();
        break;
      case 'codeSent':
        setAwaitedEmail(address);
        break;
      case 'needsReset':
        onNeedsReset(address);
        break;
      case 'refused':
        setMethods(answer.methods);
        (answer.field === 'email' ? email : password).setErrorKey(answer.errorKey);
    }
  }

  function submit() {
    if (!firstField) return setFirstField(email.value ? 'password' : 'email');
    if (disabled) return;
    const address = email.value.trim().toLowerCase();
    if (!isEmailAddress(address)) return email.setErrorKey('screens:login.checkEmailValid');
    const refusal = refusePassword(password.value);
    if (refusal) return password.setErrorKey(refusal);
    void run(() => runGuarded(async () => take(await authenticate(address, password.value), address)));
  }

  if (awaitedEmail !== undefined)
    return (
      <ConfirmEmail
        email={awaitedEmail}
        password={password.value}
        retryUserData={retryUserData}
        onConfirmed={() => onSignedIn(true)}
        onBack={() => setAwaitedEmail(undefined)}
      />
    );
  return (
    <>
      {(['google', 'apple'] as const).map((provider) => (
        <LastLoginBadge key={provider} visible={showsSignInBadge(provider, lastMethod, methods)}>
          <SocialSignIn provider={provider} register={isNew} />
        </LastLoginBadge>
      ))}
      {firstField && (
        <>
          <CustomText as="p" className={styles.orUse}>
            {t(isNew ? 'screens:register.orUseEmail' : 'screens:login.orUseEmail')}
          </CustomText>
          <EmailField
            label={labels.email}
            value={email.value}
            errorKey={email.errorKey}
            onChangeText={email.onChangeText}
            enterKeyHint="next"
            autoFocus={firstField === 'email'}
            readOnly={disabled}
            onSubmit={() => passwordInput.current?.focus()}
          />
          <PasswordField
            ref={passwordInput}
            isNew={isNew}
            label={labels.password}
            value={password.value}
            errorKey={password.errorKey}
            onChangeText={password.onChangeText}
            readOnly={disabled}
            autoFocus={firstField === 'password'}
            onFocus={onPasswordFocus}
            onSubmit={submit}
          />
          {help && (
            <CustomText as="p" variant="bodySmall" className={styles.help}>
              {help}
            </CustomText>
          )}
        </>
      )}
      <LastLoginBadge visible={showsSignInBadge('email', lastMethod, methods)}>
        <Button
          mode="contained"
          icon="email-edit-outline"
          disabled={disabled}
          loading={loading}
          className={styles.submit}
          onPress={submit}
        >
          {labels.submit}
        </Button>
      </LastLoginBadge>
    </>
  );
}
