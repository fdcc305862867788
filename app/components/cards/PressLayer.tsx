import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { useTranslation } from '@app/lib/i18n';
import styles from './cells.module.css';
import { cellHint } from './spoken';
import type { CellProps } from './types';

interface Props extends Pick<CellProps, 'card' | 'index' | 'pressCard' | 'longPressCard' | 'isSelectMode'> {
  label: string;
  isSelected: boolean;
}

/**
 * Makes the whole cell a button. It lies over what the cell shows and under the cell's own buttons, since a button can't
 * hold others, and it speaks for all that is only seen.
 */
export function PressLayer({
  card,
  index,
  pressCard,
  longPressCard,
  isSelectMode,
  label,
  isSelected,
}: Props) {
  const { t } = useTranslation();
  return (
    <Pressable
      {...useLongPress(longPressCard && (() => longPressCard(card.id)))}
      accessibilityLabel={label}
      aria-description={cellHint(t, isSelectMode, longPressCard !== undefined)}
      aria-pressed={isSelectMode ? isSelected : undefined}
      onPress={() => pressCard(card.id, index)}
      className={styles.press}
    />
  );
}
