/*
 * Draws one button whose label and action follow from whether the follow store says that the user
 * follows this collector. A press passes through checks in a fixed order: signed in, has a
 * username, no request under way. What gets through either changes the follow at once or opens a
 * question first. Both dialogs are drawn outside the condition that hides the button, so they stay
 * mounted when the button goes away.
 */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { useIsLoggedIn } from '@app/components/cards';
import { UsernameChangeModal } from '@app/components/profile/UsernameChangeModal';
import { Button } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { isFollowInFlight, setFollowing, useIsFollowing } from '@app/lib/social/followStore';
import { useAppState } from '@app/store/useAppState';
import styles from './social.module.css';

interface Props {
  userId: string;
  followsViewer: boolean;
  /** Unless it is known to be public, an unfollow is asked about: it may be for good. */
  isPrivate?: boolean | null;
  /** Null for a name that moderators have hidden. */
  username?: string | null;
  size?: 'medium' | 'small';
}

/** Follows or unfollows a collector. It never changes its width, since it stands in rows. */
export function FollowButton({ userId, followsViewer, isPrivate, username, size = 'medium' }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const isLoggedIn = useIsLoggedIn();
  // An empty username counts as none.
  const hasUsername = useAppState(({ loginReducer }) => Boolean(loginReducer.username));
  const isFollowing = useIsFollowing(userId);
  const { confirm, dialog } = useConfirmDialog();
  const [asksForName, setAsksForName] = useState(false);

  function press() {
    if (!isLoggedIn) return navigation.navigate('AuthStack');
    // A name is needed only to follow. Somebody without one can still unfollow.
    if (!isFollowing && !hasUsername) return setAsksForName(true);
    if (isFollowInFlight(userId)) return;
    // Only a definite false skips the question: null and undefined mean that privacy is unknown,
    // and are treated with the same care as true. Past this line the user is following the
    // collector.
    if (!isFollowing || isPrivate === false) return void setFollowing(userId, !isFollowing);
    confirm({
      title: username
        ? t('components.followButton.unfollowPrivateTitle', { name: username })
        : t('components.followButton.unfollowPrivateTitleHidden'),
      body: isPrivate ? t('components.followButton.unfollowPrivateBody') : undefined,
      confirmText: t('components.followButton.unfollow'),
      cancelText: t('buttons.cancel'),
      destructive: true,
      // States the wish outright instead of negating isFollowing, so confirming can't turn into a
      // follow.
      onConfirm: () => void setFollowing(userId, false),
    });
  }

  // Both labels are worked out on every render, because the hidden copies below need them to set
  // the width.
  const labels = {
    following: t('components.followButton.following'),
    other: t(followsViewer ? 'components.followButton.followBack' : 'components.followButton.follow'),
  };
  // A private collector who isn't followed gets no button, while one whose privacy is unknown
  // still does.
  return (
    <>
      {(isFollowing || !isPrivate) && (
        <span className={styles.follow} data-size={size}>
          <Button
            compact
            mode={isFollowing ? 'outlined' : 'contained'}
            onPress={press}
            testID={`follow-button-${userId}`}
          >
            {isFollowing ? labels.following : labels.other}
          </Button>
          {/* The slot is as wide as the wider of the two. */}
          {Object.values(labels).map((label) => (
            <CustomText key={label} aria-hidden className={styles.followSlot}>
              {label}
            </CustomText>
          ))}
        </span>
      )}
      {dialog}
      <UsernameChangeModal visible={asksForName} dismissable onHide={() => setAsksForName(false)} />
    </>
  );
}
