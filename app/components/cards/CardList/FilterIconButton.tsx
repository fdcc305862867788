/*
 * Shows the filter button with its state and count. A press opens the filter, while a long press
 * clears it, and that second gesture exists only while something is filtered.
 */
import { IconButton } from '@app/components/ui/IconButton';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { useTranslation } from '@app/lib/i18n';
import styles from './controls.module.css';

interface Props {
  /** Something is filtered. */
  active: boolean;
  /** How many values are chosen. */
  count: number;
  title: string;
  onPress: () => void;
  onClear: () => void;
  disabled?: boolean;
  size?: number;
}

/** Held for a moment, or by the menu key, it clears the filter. */
export function FilterIconButton({ active, count, title, onPress, onClear, disabled, size = 24 }: Props) {
  // A count of zero is turned into undefined below, so that the data attribute is left out. React
  // would otherwise write it as "0", and a style that tests for its presence would match.
  const { t } = useTranslation();
  return (
    <IconButton
      {...useLongPress(active ? onClear : undefined)}
      icon={active ? 'filter' : 'filter-outline'}
      size={size}
      accessibilityLabel={count > 0 ? t('components.filterButton.a11y', { title, count }) : title}
      aria-description={active ? t('components.filterButton.clearHint') : undefined}
      aria-haspopup="dialog"
      disabled={disabled}
      className={styles.filter}
      data-active={active || undefined}
      data-count={count || undefined}
      onPress={onPress}
    />
  );
}
