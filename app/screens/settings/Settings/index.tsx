import { useNavigation } from '@react-navigation/core';
import { useState } from 'react';
import { Avatar, UsernameChangeModal } from '@app/components/profile';
import { NavRow, SectionCard, SectionHeader, ValueRow } from '@app/components/settings';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { allLanguages } from '@app/lib/i18n/allLanguages';
import { Placeholder } from '@app/components/ui/Placeholder';
import { useAppState } from '@app/store/useAppState';
import { LogOutDialog } from './LogOutDialog';
import styles from './Settings.module.css';

export function Settings() {
  const isLoggedIn = useAppState(({ loginReducer }) => loginReducer.isLoggedIn);
  const hasChoice = allLanguages.length > 1;
  if (!isLoggedIn && !hasChoice) return <Placeholder />;
  return (
    <Scroller contentClassName={styles.page}>
      {isLoggedIn && <Account />}
      {hasChoice && <Preferences />}
      {isLoggedIn && <LogOut />}
    </Scroller>
  );
}

export default Settings;

function Account() {
  const { t } = useTranslation('screens');
  const { username, email, ...user } = useAppState(({ loginReducer }) => loginReducer);
  const [isNaming, setNaming] = useState(false);
  const name = username || email;
  return (
    <>
      <div className={styles.profile}>
        <Avatar user={user} size={72} isCurrentUser />
        {name && (
          <CustomText numberOfLines={1} className={styles.name}>
            {name}
          </CustomText>
        )}
      </div>
      <section>
        <SectionHeader label={t('screens:settings.accountHeader')} />
        <SectionCard>
          <ValueRow
            heading={t(username ? 'screens:settings.username' : 'screens:settings.chooseUsername')}
            value={username}
            onPress={() => setNaming(true)}
          />
        </SectionCard>
      </section>
      <UsernameChangeModal visible={isNaming} dismissable onHide={() => setNaming(false)} />
    </>
  );
}

function Preferences() {
  const { t } = useTranslation('screens');
  const navigation = useNavigation();
  const code = useAppState(({ i18nReducer }) => i18nReducer.language);
  const language = allLanguages.find((language) => language.code === code);
  return (
    <section>
      <SectionHeader label={t('screens:settings.preferencesHeader')} />
      <SectionCard>
        <ValueRow
          heading={t('screens:settings.language')}
          value={language ? `${language.flag}  ${language.nativeName}` : code}
          onPress={() => navigation.navigate('LanguageSelection')}
        />
      </SectionCard>
    </section>
  );
}

function LogOut() {
  const { t } = useTranslation('screens');
  const [showings, setShowings] = useState(0);
  const [isAsking, setAsking] = useState(false);
  const ask = () => {
    setShowings(showings + 1);
    setAsking(true);
  };
  return (
    <SectionCard flush>
      <NavRow icon="logout" label={t('screens:settings.logOut')} chevron={false} onPress={ask} />
      <LogOutDialog key={showings} visible={isAsking} onHide={() => setAsking(false)} />
    </SectionCard>
  );
}
