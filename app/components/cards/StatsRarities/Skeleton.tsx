import { windowSize } from '@platform/windowSize';
import {
  Divider,
  InfoContainer,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
} from '@app/components/ui/placeholders';
import { regionCategory } from '@app/lib/catalog/regions';
import { useAppState } from '@app/store/useAppState';
import { heightOf } from './heights';
import { CELL_MIN } from './rows';
import styles from './StatsRarities.module.css';
import type { StatsRaritiesSkeletonProps } from './types';

const MOST_CELLS = 6;
const CELL_PITCH = 53;
/** Japanese sets come in two printings for the most part; others in so many that they hide behind the button. */
const SHOWN_AT_ONCE: Readonly<Partial<Record<number, number>>> = { 85: 2 };

/** A placeholder with the header's last known height, so that the list doesn't jump. It is empty where the header was. */
export function StatsRaritiesSkeleton({
  layoutKey,
  withToggle = false,
  autoExpandVariants = false,
  grouped = true,
  leading = false,
}: StatsRaritiesSkeletonProps) {
  const category = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  const height = heightOf(layoutKey);
  if (height === 0) return null;

  const cells = Math.floor((windowSize.current.width - 36) / 2 / CELL_PITCH);
  const printings = (autoExpandVariants && SHOWN_AT_ONCE[category]) || 0;
  const content = (
    <>
      <div className={styles.row}>
        {Array.from({ length: Math.max(1, Math.min(MOST_CELLS, cells)) }, (_, cell) => (
          <SkeletonBar key={cell} width={CELL_MIN} height={56} radius={8} />
        ))}
      </div>
      {(printings > 0 || autoExpandVariants || withToggle) && <Divider />}
      {Array.from({ length: printings }, (_, row) => (
        <SkeletonLine key={row} />
      ))}
      {printings === 0 && (autoExpandVariants || withToggle) && (
        <div className={styles.toggle}>
          <SkeletonLine width={128} />
        </div>
      )}
    </>
  );
  const style = { blockSize: height };
  return (
    <div style={style} className={styles.measured}>
      <InfoContainer className={styles.header} data-leading={leading || undefined}>
        {grouped ? <SkeletonGroup>{content}</SkeletonGroup> : content}
      </InfoContainer>
    </div>
  );
}
