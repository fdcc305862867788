/** Banners about the account, above its lists. Each of them shows only while there is something to say. */
import { useEffect, useRef, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { retryV3Import } from '@app/actions/tempActions';
import { Avatar } from '@app/components/profile';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { setOwnSocialLocal, useOwnSocial } from '@app/lib/social/ownSocial';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './Banners.module.css';

/**
 * The alert role by itself would interrupt a screen reader. The explicit polite setting makes the
 * announcement wait its turn.
 */
const Banner = ({ children }: { children: ReactNode }) => (
  <div role="alert" aria-live="polite" className={styles.banner}>
    {children}
  </div>
);

/** The user has put off the import of an older account's cards. */
export function V3ImportBanner() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // The selector boils the state down to a boolean, so other changes in tempReducer don't render
  // the banner again. While offline the banner is hidden, and with it the retry button.
  const isDeferred = useAppState(
    ({ tempReducer }) => tempReducer.v3Import.phase === 'deferred' && !tempReducer.offline,
  );
  if (!isDeferred) return null;
  return (
    <Banner>
      <MaterialDesignIcons name="cloud-upload-outline" size={16} />
      <CustomText variant="bodySmall" numberOfLines={2} className={styles.text}>
        {t('components.v3Import.banner')}
      </CustomText>
      <Button compact onPress={() => dispatch(retryV3Import())} className={styles.action}>
        {t('components.v3Import.retry')}
      </Button>
    </Banner>
  );
}

/** Others don't see the username or the avatar after reports, until the user changes it. */
export function ModerationNotice() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  // Without a social record both flags fall back to false, and neither notice shows.
  const { modHideUsername = false, modHideAvatar = false } = useOwnSocial() ?? {};
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  const photoURL = useAppState(({ loginReducer }) => loginReducer.photoURL);

  // What the effect saw on its previous run. It is undefined until the first run has ended, and
  // writing to it doesn't cause a render.
  const seen = useRef<{ uid: typeof uid; username: typeof username; photoURL: typeof photoURL }>(undefined);
  // Takes a notice away locally once the user has changed what was hidden. A flag that arrives
  // later runs the effect again with the same name and photo, so it finds no change and the notice
  // stays.
  useEffect(() => {
    const before = seen.current;
    // Stored before the return below, so that each run is compared with the one right before it.
    seen.current = { uid, username, photoURL };
    // There is nothing to compare on the first run, and after a switch of accounts the other
    // user's name would pass for a rename.
    if (!before || before.uid !== uid) return;
    // Case doesn't count: from "Ann" to "ann" the notice stays, from "Ann" to "Anna" it goes. A
    // username that has become empty isn't a rename either.
    const isRenamed = username && username.toLowerCase() !== before.username?.toLowerCase();
    if (modHideUsername && isRenamed) setOwnSocialLocal({ modHideUsername: false });
    // Removing the photo leaves the flag as it is, since a new photo has to be there.
    if (modHideAvatar && photoURL && photoURL !== before.photoURL)
      setOwnSocialLocal({ modHideAvatar: false });
  }, [uid, username, photoURL, modHideUsername, modHideAvatar]);

  return (
    <>
      {modHideUsername && (
        <Banner>
          <MaterialDesignIcons name="eye-off-outline" size={18} />
          <CustomText variant="bodySmall" className={styles.text}>
            {t('screens:ownProfile.modUsername')}
          </CustomText>
          <Button compact onPress={() => navigate('Settings')} className={styles.action}>
            {t('screens:ownProfile.changeUsername')}
          </Button>
        </Banner>
      )}
      {modHideAvatar && uid && (
        <Banner>
          <Avatar user={{ uid, photoURL }} size={40} isCurrentUser />
          <span className={styles.text}>
            <CustomText as="p" variant="bodySmall">
              {t('screens:ownProfile.modAvatar')}
            </CustomText>
            <CustomText as="p" variant="caption">
              {t('screens:ownProfile.modAvatarHint')}
            </CustomText>
          </span>
        </Banner>
      )}
    </>
  );
}
