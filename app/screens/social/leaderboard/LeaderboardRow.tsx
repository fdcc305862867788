/*
 * Draws one ranked user as a pressable row that opens their profile, and a loading placeholder in
 * the same layout. Both take the avatar's size from one helper and share the row's class and
 * compact flag, so the placeholder keeps the proportions of what replaces it. The ranking figure
 * arrives as finished text; only the rank is formatted here.
 */
import { useNavigation } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { displayName } from '@app/components/social/names';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { UserCard } from '@app/services/social';
import styles from './leaderboard.module.css';

/**
 * The row and its skeleton both ask here, so the round placeholder is as wide as the picture: 28
 * when compact, otherwise 36.
 */
const avatarSize = (compact: boolean) => (compact ? 28 : 36);

interface Props {
  /** Equal figures share one. */
  rank: number;
  user: UserCard;
  /** The formatted figure that the board ranks by. */
  metric: string;
  compact?: boolean;
  /** The user's own row. */
  highlight?: boolean;
  testID?: string;
}

/**
 * A false flag is turned into `undefined`, because React omits a data attribute that is undefined
 * but writes `false` out as text, which a selector for the bare attribute would still match. Ties
 * all count as top places: ranks 1, 2, 3 and 3 mark four rows.
 */
export function LeaderboardRow({ rank, user, metric, compact = false, highlight = false, testID }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const name = displayName(user, t);
  // The visible rank and the spoken label share this localized text, while the test for the top
  // three needs the raw number.
  const place = formatLocaleNumber(rank);
  return (
    <Pressable
      accessibilityLabel={t('screens:leaderboard.rowA11y', { rank: place, name, metric })}
      testID={testID}
      onPress={() => navigate('Profile', { userId: user.userId })}
      className={styles.row}
      data-compact={compact || undefined}
      data-own={highlight || undefined}
    >
      <CustomText tabular className={styles.rank} data-top={rank <= 3 || undefined}>
        {place}
      </CustomText>
      <AvatarBasic photoURL={user.avatar} size={avatarSize(compact)} />
      <RowBody>
        <CustomText
          dir="auto"
          numberOfLines={1}
          className={styles.name}
          data-hidden={user.usernameHidden || undefined}
        >
          {name}
        </CustomText>
        <CustomText tabular className={styles.metric}>
          {metric}
        </CustomText>
      </RowBody>
    </Pressable>
  );
}

/**
 * The index is enough as a key, since placeholders hold no state and never change places.
 */
export const LeaderboardRowSkeleton = ({ rows, compact = false }: { rows: number; compact?: boolean }) =>
  Array.from({ length: rows }, (_, row) => (
    <div key={row} className={styles.row} data-compact={compact || undefined}>
      <span className={styles.rank}>
        <SkeletonLine width={16} />
      </span>
      <SkeletonBar width={avatarSize(compact)} height={avatarSize(compact)} radius={SKELETON_RADIUS.pill} />
      <RowBody>
        <SkeletonLine width={compact ? 80 : 120} />
        <SkeletonLine width={compact ? 40 : 56} />
      </RowBody>
    </div>
  ));
