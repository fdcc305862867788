/** How something that is worth a look has moved: its figure, its line and its change, in one row that leads further. */
import type { ReactNode } from 'react';
import { ChangePill } from '@app/components/market/ChangePill';
import { IndexSparkline, SPARK_HEIGHT, SPARK_WIDTH } from '@app/components/market/Chart';
import {
  SKELETON_RADIUS,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
  SkeletonPill,
} from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import styles from './TrendCard.module.css';

interface Props {
  label: string;
  figure: string;
  /** Shows the figure less prominently, for one that is a sentence instead of a number. */
  isQuiet?: boolean;
  /** In percent; null where it isn't known. */
  pct: number | null;
  decimals?: number;
  /** The line's points. */
  values: readonly number[];
  /** The chip that chooses the window. */
  menu?: ReactNode;
  /** Says everything that is only seen. */
  accessibilityLabel: string;
  onPress?: () => void;
  className?: string;
}

const lineColor = (pct: number | null) =>
  pct === null ? 'var(--subtle-text)' : pct < 0 ? 'var(--on-loss-surface)' : 'var(--on-gain-surface)';

export const TrendCard = ({
  label,
  figure,
  isQuiet,
  pct,
  decimals,
  values,
  menu,
  accessibilityLabel,
  onPress,
  className,
}: Props) => (
  <div className={classNames(styles.card, className)}>
    <Pressable accessibilityLabel={accessibilityLabel} onPress={onPress} className={styles.press} />
    <div aria-hidden className={styles.texts}>
      <CustomText numberOfLines={3} className={styles.label}>
        {label}
      </CustomText>
      <CustomText tabular numberOfLines={1} className={isQuiet ? styles.label : styles.figure}>
        {figure}
      </CustomText>
    </div>
    <IndexSparkline values={values} color={lineColor(pct)} />
    <div className={styles.end}>
      {menu}
      <div aria-hidden>
        <ChangePill pct={pct} decimals={decimals} />
      </div>
    </div>
  </div>
);

interface SkeletonProps {
  hasMenu?: boolean;
  className?: string;
}

export const TrendCardSkeleton = ({ hasMenu = false, className }: SkeletonProps) => (
  <SkeletonGroup className={classNames(styles.card, className)}>
    <div className={styles.texts}>
      <SkeletonLine className={styles.label} width="55%" />
      <SkeletonLine className={styles.figure} width="30%" />
    </div>
    <SkeletonBar width={SPARK_WIDTH} height={SPARK_HEIGHT} radius={SKELETON_RADIUS.block} />
    <div className={styles.end}>
      {hasMenu && <SkeletonBar width={52} height={32} radius={SKELETON_RADIUS.pill} />}
      <SkeletonPill sample="+0.00%" />
    </div>
  </SkeletonGroup>
);
