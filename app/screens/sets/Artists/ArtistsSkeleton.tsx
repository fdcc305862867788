/*
 * Stands in for the artist list while it loads, with the same row and name styles and one bar per
 * region, so that the columns are already in place.
 */
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { REGIONS } from '@app/lib/catalog/regions';
import styles from './Artists.module.css';

/** The widths of the placeholders for names. */
const WIDTHS = [150, 110, 170, 130, 95, 160, 120, 180, 105, 140, 125, 165];

/**
 * The widths serve as React keys too, so they have to differ from each other.
 */
export const ArtistsSkeleton = () => (
  <SkeletonGroup className={styles.loading}>
    {WIDTHS.map((width) => (
      <div key={width} className={styles.row}>
        <div className={styles.name}>
          <SkeletonLine variant="bodyLarge" width={width} />
        </div>
        {REGIONS.map((region) => (
          <SkeletonBar key={region} width={44} height={40} radius={8} />
        ))}
      </div>
    ))}
  </SkeletonGroup>
);
