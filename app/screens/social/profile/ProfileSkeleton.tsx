/*
 * Holds the place of a profile while it loads, with the class names of the real header, so that
 * little moves when the content arrives. The bar of 72 by 72 matches the avatar in ProfileHeader.
 * The parts below come from the modules that draw the real ones, each of which keeps its own
 * placeholder.
 */
import { followCountStyles } from '@app/components/social/FollowCount';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { PublicListRowsSkeleton } from './Lists';
import styles from './Profile.module.css';
import { StatsStripSkeleton } from './StatsStrip';

export const ProfileSkeleton = () => (
  <SkeletonGroup className={styles.body}>
    <div className={styles.header}>
      <div className={styles.top}>
        <SkeletonBar width={72} height={72} radius={SKELETON_RADIUS.pill} />
        <div className={styles.identity}>
          <SkeletonLine className={styles.name} width="70%" />
        </div>
        <SkeletonBar width={104} height={32} radius={SKELETON_RADIUS.pill} />
      </div>
      <div className={styles.counts}>
        <SkeletonLine className={followCountStyles.countValue} width={96} />
        <SkeletonLine className={followCountStyles.countValue} width={96} />
      </div>
    </div>
    <StatsStripSkeleton />
    <PublicListRowsSkeleton />
  </SkeletonGroup>
);
