/*
 * Draws a person with avatar and name, and at the end a follow button, something the caller gives,
 * or nothing. The person part is built once and then put either into a plain box or into a
 * pressable that opens the profile or calls the caller. What stands at the end is a sibling of
 * that pressable, not a child, so pressing it isn't a press on the person.
 */
import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { SkeletonBar, SkeletonGroup, SkeletonLine, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { RowBody } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { UserCard } from '@app/services/social';
import { FollowButton } from './FollowButton';
import { displayName } from './names';
import styles from './social.module.css';

/**
 * Shared with the skeleton, so that both take the same room.
 */
const AVATAR = 44;

interface Props {
  user: UserCard;
  /** Without it the row opens the profile; null: it can't be pressed. */
  onPress?: ((user: UserCard) => void) | null;
  /** For a list of one's own: the row is removed by a long press. */
  onRemove?: (user: UserCard) => void;
  /** At the end of the row: the follow button unless something else is given. */
  trailing?: 'follow' | 'none' | Exclude<ReactNode, string>;
  testID?: string;
}

/** A person in any list of people. */
export function UserRow({ user, onPress, onRemove, trailing = 'follow', testID }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The hook has to run on every render, so a row that can't be removed passes undefined instead
  // of skipping the call.
  const hold = useLongPress(onRemove && (() => onRemove(user)));
  // A card that doesn't tell whether it is private counts as public here, and the follow button
  // then unfollows without asking.
  const { userId, username, usernameHidden, avatar, followsViewer, isPrivate = false } = user;
  const person = (
    <>
      <AvatarBasic photoURL={avatar} size={AVATAR} />
      <CustomText
        dir="auto"
        numberOfLines={1}
        className={styles.name}
        data-hidden={usernameHidden || undefined}
      >
        {displayName(user, t)}
      </CustomText>
    </>
  );
  // The long press is attached only to the pressable form, so onRemove does nothing when onPress
  // is null. A hidden name is passed to the follow button as null, which keeps it out of the
  // question about unfollowing.
  return (
    <RowBody className={styles.row} data-testid={testID}>
      {onPress === null ? (
        <div className={styles.person}>{person}</div>
      ) : (
        <Pressable
          {...hold}
          className={styles.person}
          aria-description={onRemove ? t('components.recentCardsList.removeHint') : undefined}
          onPress={() => (onPress ? onPress(user) : navigation.navigate('Profile', { userId }))}
        >
          {person}
        </Pressable>
      )}
      {trailing === 'follow' ? (
        <FollowButton
          userId={userId}
          followsViewer={followsViewer === true}
          isPrivate={isPrivate}
          username={usernameHidden ? null : username}
          size="small"
        />
      ) : (
        trailing !== 'none' && trailing
      )}
    </RowBody>
  );
}

/**
 * Repeats the row's structure and classes without the trailing part. The index can serve as key
 * because the rows are all alike and never change places.
 */
export const UserRowSkeleton = ({ rows = 7 }: { rows?: number }) => (
  <SkeletonGroup>
    {Array.from({ length: rows }, (_, row) => (
      <div key={row} className={styles.row}>
        <div className={styles.person}>
          <SkeletonBar width={AVATAR} height={AVATAR} radius={SKELETON_RADIUS.pill} />
          <SkeletonLine width={140} className={styles.name} />
        </div>
      </div>
    ))}
  </SkeletonGroup>
);
