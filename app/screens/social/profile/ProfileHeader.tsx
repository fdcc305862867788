/*
 * Draws the top of a collector's profile: picture, name, badges, follow button and the two follow
 * counts. Everything comes from the loaded profile except whether the viewer follows this person
 * now, which is read live from the follow store. The follower count combines the two, so it moves
 * with the follow button without loading the profile again. A press on a count is handed to the
 * parent with its kind.
 */
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { FavoriteChip } from '@app/components/social/FavoriteChip';
import { FollowButton } from '@app/components/social/FollowButton';
import { FollowCount } from '@app/components/social/FollowCount';
import { displayName } from '@app/components/social/names';
import { PrivatePill } from '@app/components/social/PrivatePill';
import { RowBody } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useIsFollowing } from '@app/lib/social/followStore';
import type { FollowListKind, SocialProfile } from '@app/services/social';
import styles from './Profile.module.css';

interface Props {
  profile: SocialProfile;
  onPressCount: (kind: FollowListKind) => void;
}

export function ProfileHeader({ profile, onPressCount }: Props) {
  const { t } = useTranslation();
  const { userId, username, usernameHidden, avatar, favoritePokemon, isPrivate, isSelf } = profile;
  const { viewerFollows, followsViewer, followerCount, followingCount } = profile;
  // A hidden and a missing name are treated alike: the name is marked for the styles, and
  // FollowButton gets null instead of the name.
  const isHidden = usernameHidden || !username;
  // The answer counted the viewer as it knew them; what they do since then shows at once.
  const others = (followerCount ?? 0) - (viewerFollows ? 1 : 0);
  // With 10 followers and viewerFollows true, others is 9: the viewer sees 10 while following and
  // 9 after unfollowing. The floor matters when the count is 0 although viewerFollows is true,
  // which would otherwise give -1.
  const followers = Math.max(0, others + (useIsFollowing(userId) ? 1 : 0));
  // The counts appear just when both are known. The tests are against null, so a count of 0 is
  // still shown, and so is a favorite with the id 0.
  return (
    <div className={styles.header}>
      <div className={styles.top}>
        <AvatarBasic photoURL={avatar} size={72} />
        <RowBody>
          <div className={styles.identity}>
            <CustomText
              as="h2"
              dir="auto"
              numberOfLines={1}
              className={styles.name}
              data-hidden={isHidden || undefined}
            >
              {displayName(profile, t)}
            </CustomText>
            {(favoritePokemon != null || isPrivate) && (
              <div className={styles.badges}>
                {favoritePokemon != null && <FavoriteChip pokemonId={favoritePokemon} pressable />}
                {isPrivate && <PrivatePill />}
              </div>
            )}
          </div>
          {!isSelf && (
            <FollowButton
              userId={userId}
              followsViewer={followsViewer === true}
              isPrivate={isPrivate}
              username={isHidden ? null : username}
            />
          )}
        </RowBody>
      </div>
      {followerCount != null && followingCount != null && (
        <div className={styles.counts}>
          <FollowCount kind="followers" count={followers} onPress={onPressCount} />
          <FollowCount kind="following" count={followingCount} onPress={onPressCount} />
        </div>
      )}
    </div>
  );
}
