/*
 * Shows the sign-up screen: a list of benefits, the e-mail form and links to the login and legal
 * screens. The typed address is held here in a `useField`, shared by `EmailAccess`, which edits
 * it, and the footer link, which hands it on to `Login`. On submit, `EmailAccess` is given
 * `signUpByEmail` to do the work, and reports back through callbacks that log, notify or navigate.
 * A password below the minimum length is refused by a check made here; one that is too long is
 * refused inside `signUpByEmail`.
 */
import { useNavigation } from '@react-navigation/core';
import { useRef } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { MIN_PASSWORD_LENGTH } from '@app/lib/auth/passwordRules';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { logSignUp } from '@app/utils/analytics';
import styles from './auth.module.css';
import { AuthScreenLayout, AuthSwitchLink, type AuthLayout } from './AuthScreenLayout';
import { EmailAccess } from './EmailAccess';
import { signUpByEmail } from './emailSignIn';
import { useField } from '@app/components/profile/fields';

/**
 * The name is both the React key and the end of a translation key, so it must be unique and have a
 * text: 'sealed' is shown as `screens:register.benefits.sealed`. The list appears in this order.
 */
const BENEFITS: readonly [name: string, icon: GlyphName][] = [
  ['backupSync', 'cloud-check-outline'],
  ['valueHistory', 'chart-line'],
  ['scanToCollection', 'line-scan'],
  ['listsWatchlists', 'format-list-bulleted'],
  ['sealed', 'cube-outline'],
  ['conditionGraded', 'clipboard-check-outline'],
  ['currency', 'cash-multiple'],
];

export default function Register() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Lets the password field's focus handler scroll the layout to its end. It is null until the
  // layout has mounted, hence the optional call there.
  const layout = useRef<AuthLayout>(null);
  // Kept above `EmailAccess` because the footer needs the address too; held inside the form, it
  // could not be passed to `Login`.
  const email = useField();
  return (
    <AuthScreenLayout
      ref={layout}
      title={t('screens:register.title')}
      headerRight={
        <IconButton
          icon="cog-outline"
          accessibilityLabel={t('navigation.headers.settings')}
          onPress={() => navigation.navigate('Settings')}
        />
      }
      footer={
        <>
          <AuthSwitchLink
            label={t('screens:register.haveAccount')}
            onPress={() => navigation.navigate('Login', { emailRouted: email.value }, { pop: true })}
          />
          <div className={styles.legal}>
            <Pressable onPress={() => navigation.navigate('Terms of Service')}>
              {t('navigation.headers.termsOfService')}
            </Pressable>
            <Pressable onPress={() => navigation.navigate('Privacy Policy')}>
              {t('navigation.headers.privacyPolicy')}
            </Pressable>
          </div>
        </>
      }
    >
      <ul className={styles.benefits}>
        {BENEFITS.map(([name, icon]) => (
          <li key={name} className={styles.benefit}>
            <span className={styles.benefitIcon}>
              <MaterialDesignIcons name={icon} size={20} />
            </span>
            <CustomText>{t(`screens:register.benefits.${name}`)}</CustomText>
          </li>
        ))}
      </ul>
      <EmailAccess
        isNew
        email={email}
        labels={{
          email: t('screens:register.enterEmail'),
          password: t('screens:register.createPassword'),
          submit: t('screens:register.signUpEmail'),
        }}
        refusePassword={({ length }) =>
          length < MIN_PASSWORD_LENGTH ? 'screens:register.weakPassword' : undefined
        }
        authenticate={signUpByEmail}
        onSignedIn={(byCode) => {
          // Logged whether or not a code was used, while the welcome notice is for sign-ins by
          // code.
          logSignUp('email');
          if (byCode) notify({ messageKey: 'toasts:auth.welcome' }, 'success');
        }}
        onNeedsReset={(email) => navigation.navigate('Forgot Password', { email })}
        onPasswordFocus={() => layout.current?.scrollToEnd()}
      />
    </AuthScreenLayout>
  );
}
