import { useNavigation } from '@react-navigation/core';
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';

/** The way to an account, from the tab that the app opens on. */
export function LoginButton() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const isLoggedIn = useAppState(({ loginReducer }) => loginReducer.isLoggedIn);
  if (isLoggedIn) return null;
  return (
    <IconButton
      icon="account-arrow-right"
      accessibilityLabel={t('navigation.headers.login')}
      onPress={() => navigation.navigate('AuthStack')}
    />
  );
}
