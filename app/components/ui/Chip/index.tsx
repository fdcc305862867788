/*
 * Draws a pressable label with an optional icon in front of it. What isn't taken out here, such as
 * `onPress` and `disabled`, goes on to `Pressable` unchanged.
 */
import type { CSSProperties, ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { classNames } from '@app/utils/classNames';
import styles from './Chip.module.css';

interface Props {
  children: ReactNode;
  onPress: () => void;
  /** Whether the chip is selected. Left out for a chip that is a plain button. */
  selected?: boolean;
  icon?: GlyphName;
  disabled?: boolean;
  accessibilityLabel?: string;
  testID?: string;
  className?: string;
  style?: CSSProperties;
}

/**
 * Without `selected`, `aria-pressed` stays undefined rather than false, since false would announce
 * a toggle that is off.
 */
export const Chip = ({ children, selected, icon, className, ...rest }: Props) => (
  <Pressable {...rest} aria-pressed={selected} className={classNames(styles.chip, className)}>
    {icon && <MaterialDesignIcons name={icon} size={16} />}
    {children}
  </Pressable>
);
