/*
 * Shows the signed-in user's own card at the top of the discover pane. Name and picture come from
 * the login state: without a username the card offers to choose one, and with one it shows the
 * follower count, a link to the settings for a private profile, and a share button. The count is
 * an extra that is read separately, so the name doesn't wait for it.
 */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { UsernameChangeModal } from '@app/components/profile/UsernameChangeModal';
import { PrivatePill } from '@app/components/social/PrivatePill';
import { ShareOwnProfileButton } from '@app/components/social/ShareLinkMenu';
import { Button } from '@app/components/ui/Button';
import { SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useReloadableQuery } from '@app/lib/query';
import { readFollowCounts } from '@app/lib/social/followCounts';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import { useSyncedUserId } from '@app/lib/userData/joinHooks';
import { useAppState } from '@app/store/useAppState';
import styles from './home.module.css';

const AVATAR = 48;

/** How others find the user: by name, once there is one. */
export function YourProfileCard() {
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  const photoURL = useAppState(({ loginReducer }) => loginReducer.photoURL);
  return (
    <section className={styles.card}>
      <AvatarBasic photoURL={photoURL} size={AVATAR} />
      {username ? <NamedProfile username={username} /> : <ChooseUsername />}
    </section>
  );
}

/**
 * Nothing here handles the new name. Once the login state holds a username, the parent draws
 * NamedProfile in place of this, and the dialog goes away with it.
 */
function ChooseUsername() {
  const { t } = useTranslation();
  const [isAsking, setIsAsking] = useState(false);
  return (
    <div className={styles.cardBody}>
      <CustomText as="h2" className={styles.cardTitle}>
        {t('screens:social.chooseUsernameTitle')}
      </CustomText>
      <CustomText as="p" className={styles.cardSub}>
        {t('screens:social.chooseUsernameBody')}
      </CustomText>
      <Button
        compact
        mode="contained"
        className={styles.cardAction}
        testID="your-profile-choose-username"
        onPress={() => setIsAsking(true)}
      >
        {t('screens:social.chooseUsername')}
      </Button>
      <UsernameChangeModal visible={isAsking} dismissable onHide={() => setIsAsking(false)} />
    </div>
  );
}

/** Undefined until it is known, and null where it can't be read. */
function useFollowerCount(): number | null | undefined {
  // Null as long as there is no synced user; the query then answers null without reading, and runs
  // again when the id changes.
  const userId = useSyncedUserId();
  const { data, error } = useReloadableQuery(
    async () => (userId === null ? null : readFollowCounts(userId)),
    null,
    [userId],
    // A failure is ignored, since the number of followers is only an extra here.
    { maxAge: 0, onError: () => {} },
  );
  // A missing user or an error comes first and gives null, even if older data is present.
  // Otherwise undefined means still loading, and a number, 0 included, is a real count.
  return userId === null || error ? null : data?.followers;
}

/**
 * The count has three cases: undefined draws a placeholder line, null draws nothing, and a number
 * draws the text. The checks compare with undefined and null instead of testing for truth, so that
 * 0 followers is still shown.
 */
function NamedProfile({ username }: { username: string }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const count = useFollowerCount();
  // While the user's own settings are unknown this is false, so the private link appears only once
  // privacy is confirmed.
  const isPrivate = useOwnSocial()?.isPrivate === true;
  return (
    <>
      <div className={styles.cardBody}>
        <CustomText as="h2" dir="auto" numberOfLines={1} className={styles.cardTitle}>
          {username}
        </CustomText>
        {count === undefined ? (
          <SkeletonLine className={styles.cardSub} width={120} />
        ) : (
          count !== null && (
            <CustomText numberOfLines={1} className={styles.cardSub}>
              {t('screens:social.followersCount', { count })}
            </CustomText>
          )
        )}
        {isPrivate && (
          <Pressable
            accessibilityLabel={t('screens:social.profilePrivate')}
            aria-description={t('screens:social.profilePrivateHint')}
            onPress={() => navigate('Settings')}
            className={styles.privateLink}
          >
            <PrivatePill />
            <CustomText>{t('screens:social.profilePrivate')}</CustomText>
          </Pressable>
        )}
      </div>
      <ShareOwnProfileButton />
    </>
  );
}
