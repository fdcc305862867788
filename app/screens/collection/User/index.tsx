/** The tab of the user's own collection. Opened from elsewhere, it leads back there. */
import { useLayoutEffect } from 'react';
import { useNavigation, useRoute, type NavigationProp, type NavigationState } from '@react-navigation/core';
import { AppbarHeader, BackAction, type HeaderOptions } from '@app/components/ui/Header';
import { IconButton } from '@app/components/ui/IconButton';
import { OfflineBanner } from '@app/components/catalog/OfflineBanner';
import { Avatar } from '@app/components/profile';
import { ShareOwnProfileButton } from '@app/components/social/ShareLinkMenu';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import type { RouteParams } from '@app/navigation/routes';
import { useAppState } from '@app/store/useAppState';
import { ModerationNotice, V3ImportBanner } from './Banners';
import { ListsList } from './ListsList';
import { ProfileSocialRow } from './ProfileSocialRow';
import styles from './User.module.css';

/**
 * Puts the user's identity and actions in the header and the social row, the banners and the lists
 * below. The same component serves as the root of the tab and as a screen opened on top of others.
 */
export default function User() {
  // The last type argument makes setOptions accept this app's header options, which the core
  // navigation package can't know by itself.
  const navigation =
    useNavigation<NavigationProp<RouteParams, 'User', undefined, NavigationState, HeaderOptions>>();
  const { key } = useRoute();
  // True if this route is the first in its navigator's state. As the root it shows the settings
  // button, the offline banner and the import banner; further up the stack it shows a back button
  // instead of them.
  const isTabRoot = navigation.getState().routes[0]?.key === key;
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const photoURL = useAppState(({ loginReducer }) => loginReducer.photoURL);
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  // The edit button waits for the social record, while the share button depends on the username
  // alone.
  const isProfileKnown = useOwnSocial() !== null;

  // A layout effect sets the title before the browser paints, so the old one doesn't flash.
  // Without a username the title is left as it was.
  useLayoutEffect(() => {
    if (username) navigation.setOptions({ title: username });
  }, [navigation, username]);

  return (
    <>
      <AppbarHeader
        fill
        start={!isTabRoot && <BackAction />}
        end={
          <>
            {isProfileKnown && <EditProfileButton />}
            {username && <ShareOwnProfileButton />}
            {isTabRoot && <SettingsButton />}
          </>
        }
      >
        <div className={styles.identity}>
          <Avatar user={{ uid, photoURL }} size={40} isCurrentUser />
          <CustomText
            as="h1"
            tabIndex={-1}
            numberOfLines={2}
            minimumFontScale={0.7}
            className={styles.username}
          >
            {username}
          </CustomText>
        </div>
      </AppbarHeader>
      {uid && <ProfileSocialRow />}
      {isTabRoot && <OfflineBanner />}
      {isTabRoot && <V3ImportBanner />}
      <ModerationNotice />
      <ListsList />
    </>
  );
}

/**
 * Holds its own hooks, so they run just while the button is rendered, which User does once the
 * profile is known.
 */
function EditProfileButton() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <IconButton
      icon="pencil-outline"
      accessibilityLabel={t('screens:ownProfile.editProfile')}
      onPress={() => navigation.navigate('EditProfile')}
    />
  );
}

/**
 * Rendered at the root of the tab alone, where the header has no back button.
 */
function SettingsButton() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <IconButton
      icon="cog-outline"
      accessibilityLabel={t('navigation.headers.settings')}
      onPress={() => navigation.navigate('Settings')}
    />
  );
}
