import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { useState } from 'react';
import { Avatar, UsernameChangeModal } from '@app/components/profile';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { allLanguages } from '@app/lib/i18n/allLanguages';
import { Placeholder } from '@app/components/ui/Placeholder';
import { useAppState } from '@app/store/useAppState';
import { LogOutDialog } from './LogOutDialog';
import { SettingsCard, SettingsRow } from './rows';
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
      <SettingsCard title={t('screens:settings.accountHeader')}>
        <SettingsRow
          label={t(username ? 'screens:settings.username' : 'screens:settings.chooseUsername')}
          value={username}
          onPress={() => setNaming(true)}
        />
      </SettingsCard>
      <UsernameChangeModal visible={isNaming} dismissable onHide={() => setNaming(false)} />
    </>
  );
}

function Preferences() {
  const { t } = useTranslation('screens');
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const code = useAppState(({ i18nReducer }) => i18nReducer.language);
  const language = allLanguages.find((language) => language.code === code);
  return (
    <SettingsCard title={t('screens:settings.preferencesHeader')}>
      <SettingsRow
        label={t('screens:settings.language')}
        value={language ? `${language.flag}  ${language.nativeName}` : code}
        onPress={() => navigation.navigate('LanguageSelection')}
      />
    </SettingsCard>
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
    <SettingsCard>
      <SettingsRow icon="logout" label={t('screens:settings.logOut')} onPress={ask} />
      <LogOutDialog key={showings} visible={isAsking} onHide={() => setAsking(false)} />
    </SettingsCard>
  );
}
