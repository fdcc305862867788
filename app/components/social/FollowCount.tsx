import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { FollowListKind } from '@app/services/social';
import styles from './FollowCount.module.css';

/** For placeholders, which take the height of the real text. */
export const followCountStyles = {
  countValue: styles.countValue,
  stackedValue: styles.stackedValue,
  stackedLabel: styles.stackedLabel,
};

/** Never shortened: 12,345. */
export const formatFollowCount = (count: number): string =>
  formatLocaleNumber(count, { maximumFractionDigits: 0 });

interface Props {
  kind: FollowListKind;
  count: number;
  onPress: (kind: FollowListKind) => void;
  /** The number above its label instead of before it. */
  stacked?: boolean;
}

/** How many follow somebody, or whom they follow. A tap is meant to list them. */
export function FollowCount({ kind, count, onPress, stacked = false }: Props) {
  const { t } = useTranslation();
  const value = formatFollowCount(count);
  const label = t(kind === 'followers' ? 'screens:profile.followers' : 'screens:profile.following');
  return (
    <Pressable
      accessibilityLabel={t('screens:profile.countA11y', { count, label })}
      className={styles.count}
      data-stacked={stacked || undefined}
      onPress={() => onPress(kind)}
    >
      <CustomText tabular numberOfLines={1} className={stacked ? styles.stackedValue : styles.countValue}>
        {value}
      </CustomText>
      <CustomText numberOfLines={1} className={stacked ? styles.stackedLabel : styles.label}>
        {label}
      </CustomText>
    </Pressable>
  );
}
