/*
 * Puts the settings page together from its sections. The login state decides which are there:
 * preferences, the further links and the version are for everybody, while profile, account,
 * privacy, social notifications and the way out need a login. The sections fetch their own data;
 * only the account user is read here and handed down.
 */
import { useNavigation } from '@react-navigation/core';
import { useState } from 'react';
import { Avatar } from '@app/components/profile';
import { NavDivider, NavRow, SectionCard } from '@app/components/settings';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { CustomText } from '@app/components/ui/Text';
import { displayEmail } from '@app/lib/auth/emailAddress';
import { useSupabaseUser } from '@app/lib/auth/useSupabaseUser';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import { AccountSection } from './AccountSection';
import { LogOutDialog } from './LogOutDialog';
import { MoreSection } from './MoreSection';
import { PreferencesSection } from './PreferencesSection';
import { PrivacySection } from './PrivacySection';
import { SocialNotificationsSection } from './SocialNotificationsSection';
import { VersionFooter } from './VersionFooter';
import styles from './Settings.module.css';

export default function Settings() {
  const isLoggedIn = useAppState(({ loginReducer }) => loginReducer.isLoggedIn);
  const user = useSupabaseUser();
  return (
    <HeaderShadowScrollView contentClassName={styles.page}>
      {isLoggedIn && <Profile email={displayEmail(user?.email)} />}
      {isLoggedIn && <AccountSection user={user} />}
      <PreferencesSection />
      {isLoggedIn && <PrivacySection />}
      {isLoggedIn && <SocialNotificationsSection />}
      <MoreSection />
      {isLoggedIn && <WayOut />}
      <VersionFooter />
    </HeaderShadowScrollView>
  );
}

function Profile({ email }: { email: string }) {
  const { uid, photoURL, username } = useAppState(({ loginReducer }) => loginReducer);
  // An empty username falls through to the email as well. If both are empty, the avatar stands
  // alone.
  const name = username || email;
  return (
    <div className={styles.profile}>
      <Avatar user={{ uid, photoURL }} size={72} isCurrentUser />
      {name && (
        <CustomText numberOfLines={1} className={styles.name}>
          {name}
        </CustomText>
      )}
    </div>
  );
}

function WayOut() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Counts the presses and serves as the dialog's key. The dialog keeps its progress and a
  // cancelled mark that is never cleared, so each showing needs a new instance: the first press
  // turns 0 into 1 and mounts a fresh one.
  const [showings, setShowings] = useState(0);
  const [isAsking, setAsking] = useState(false);
  // React applies both updates in one render, so the new instance is visible from its start.
  // Hiding leaves the key alone, and the old instance stays mounted until the next press.
  const ask = () => {
    setShowings(showings + 1);
    setAsking(true);
  };
  return (
    <SectionCard flush>
      <NavRow icon="logout" label={t('screens:settings.logOut')} chevron={false} onPress={ask} />
      <NavDivider />
      <NavRow
        icon="account-remove-outline"
        label={t('screens:deleteAccount.title')}
        color="var(--destructive-text)"
        onPress={() => navigation.navigate('Delete Account')}
      />
      <LogOutDialog key={showings} visible={isAsking} onHide={() => setAsking(false)} />
    </SectionCard>
  );
}
