/*
 * Draws the card screen's top bar: a back action at the start, a login button at the end for users
 * who aren't logged in, and a title block between them. Without a title the block is left out,
 * subtitle included, and an empty subtitle is passed on as null.
 */
import { useNavigation } from '@react-navigation/core';
import { useIsLoggedIn } from '@app/components/cards';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';

interface Props {
  title?: string;
  subtitle?: string;
}

export function HeaderCard({ title, subtitle }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const isLoggedIn = useIsLoggedIn();
  return (
    <AppbarHeader
      flat
      start={<BackAction />}
      end={
        !isLoggedIn && (
          <IconButton
            icon="account-arrow-right"
            accessibilityLabel={t('components.headerCard.login')}
            onPress={() => navigation.navigate('AuthStack')}
          />
        )
      }
    >
      {title && <HeaderTitleBlock title={title} subtitle={subtitle || null} />}
    </AppbarHeader>
  );
}
