/*
 * Draws placeholders for rows of sets: a single row of three stacked bars, and a group that
 * repeats it `count` times.
 */
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import styles from './sections.module.css';

/** A placeholder as high as a set's row. */
export const SetBarRowSkeleton = () => (
  <div className={styles.setBar}>
    <SkeletonBar width="60%" height={14} />
    <SkeletonBar width="40%" height={10} />
    <SkeletonBar width="100%" height={8} radius={SKELETON_RADIUS.pill} />
  </div>
);

/**
 * The place serves as the key, which is enough for rows without content or state of their own.
 */
export const SetBarRowsSkeleton = ({ count, testID }: { count: number; testID?: string }) => (
  <SkeletonGroup testID={testID}>
    {Array.from({ length: count }, (_, place) => (
      <SetBarRowSkeleton key={place} />
    ))}
  </SkeletonGroup>
);
