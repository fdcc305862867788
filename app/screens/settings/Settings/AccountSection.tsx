/*
 * Shows the account rows of the settings: username, email address, password and biometric lock.
 * The first two open dialogs that are rendered here, and the password row navigates to a screen of
 * its own. Changing the address or password first passes a check that codes can be mailed to the
 * present address, while the lock row looks after itself.
 */
import type { User } from '@supabase/supabase-js';
import { useNavigation } from '@react-navigation/core';
import { useState } from 'react';
import { UsernameChangeModal } from '@app/components/profile';
import { RowDivider, SectionCard, SectionHeader, ValueRow } from '@app/components/settings';
import { displayEmail, emailCodeRefusalKey } from '@app/lib/auth/emailAddress';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useAppState } from '@app/store/useAppState';
import { BiometricLockRow } from './BiometricLockRow';
import { ChangeEmailDialog } from './ChangeEmailDialog';

export function AccountSection({ user }: { user: User | null }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  // One state serves both dialogs, so they can't be open at the same time.
  const [open, setOpen] = useState<'username' | 'email'>();
  // Empty when nobody is signed in or the account has no address, which leaves the password row
  // without an action.
  const email = user?.email ?? '';
  // The address can be changed here only if the account has an identity of the 'email' provider.
  // For an account with other providers alone, the row just shows the address.
  const hasEmailIdentity = user?.identities?.some(({ provider }) => provider === 'email') ?? false;

  /** Runs the action unless codes can't be mailed to the account's address; then a notice tells why. */
  function unlessUnreachable(act: () => void) {
    // The refusal is itself a message key, so a value here means both that the action is blocked
    // and what the notice says.
    const refusal = emailCodeRefusalKey(email);
    if (refusal) notify({ messageKey: refusal }, 'info', { long: true });
    else act();
  }

  return (
    <section>
      <SectionHeader label={t('screens:settings.accountHeader')} />
      <SectionCard>
        <ValueRow
          heading={t(username ? 'screens:settings.username' : 'screens:settings.chooseUsername')}
          value={username}
          onPress={() => setOpen('username')}
        />
        <RowDivider />
        <ValueRow
          heading={t('screens:settings.email')}
          value={displayEmail(email)}
          detail={user?.new_email && t('screens:settings.emailPending', { email: user.new_email })}
          onPress={hasEmailIdentity ? () => unlessUnreachable(() => setOpen('email')) : undefined}
        />
        <RowDivider />
        <ValueRow
          heading={t('screens:settings.changePassword')}
          onPress={
            email
              ? () => unlessUnreachable(() => navigation.navigate('Change Password', { email }))
              : undefined
          }
        />
        <BiometricLockRow />
      </SectionCard>
      <UsernameChangeModal visible={open === 'username'} dismissable onHide={() => setOpen(undefined)} />
      <ChangeEmailDialog
        email={email}
        userId={user?.id}
        visible={open === 'email'}
        onDismiss={() => setOpen(undefined)}
      />
    </section>
  );
}
