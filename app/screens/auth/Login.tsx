/*
 * Shows the sign-in screen by filling the shared EmailAccess form with the texts, password check
 * and sign-in call for an existing account. The address field is held here and not in the form,
 * because a route parameter can fill or replace it. From here the user can go on to registration
 * or to the password reset.
 */
import { useNavigation, useRoute } from '@react-navigation/core';
import { useRef } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { logLogin } from '@app/utils/analytics';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import styles from './auth.module.css';
import { AuthScreenLayout, AuthSwitchLink, type AuthLayout } from './AuthScreenLayout';
import { EmailAccess } from './EmailAccess';
import { signInByEmail } from './emailSignIn';
import { useField } from '@app/components/profile/fields';

export default function Login() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The parameters are undefined when the screen is opened without any, so the address falls back
  // to an empty string.
  const { emailRouted = '' } = (useRoute().params ?? {}) as { emailRouted?: string };
  const layout = useRef<AuthLayout>(null);
  const email = useField(emailRouted);

  // The sign-up screen may come back here with another address.
  useWhenChanged(emailRouted, () => emailRouted && email.onChangeText(emailRouted));

  // The password is only checked for being present; whether it is right is for signInByEmail to
  // tell. The header opens the reset without an address, while an account that needs a reset takes
  // its address along.
  return (
    <AuthScreenLayout
      ref={layout}
      title={t('screens:login.title')}
      headerRight={
        <Pressable className={styles.forgot} onPress={() => navigation.navigate('Forgot Password')}>
          <CustomText numberOfLines={1}>{t('navigation.headers.forgotPassword')}</CustomText>
        </Pressable>
      }
      footer={
        <AuthSwitchLink
          label={t('screens:login.noAccount')}
          onPress={() => navigation.navigate('Register', undefined, { pop: true })}
        />
      }
    >
      <EmailAccess
        email={email}
        labels={{
          email: t('screens:login.emailLabel'),
          password: t('screens:login.passwordLabel'),
          submit: t('screens:login.signIn'),
        }}
        help={t('screens:login.facebookHelp')}
        refusePassword={(password) => (password ? undefined : 'screens:login.enterPassword')}
        authenticate={signInByEmail}
        onSignedIn={() => logLogin('email')}
        onNeedsReset={(email) => navigation.navigate('Forgot Password', { email })}
        onPasswordFocus={() => layout.current?.scrollToEnd()}
      />
    </AuthScreenLayout>
  );
}
