/*
 * Draws a small button with an optional icon before its content.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/Icon';
import { Pressable } from '@app/components/Pressable';
import styles from './Chip.module.css';

interface Props {
  children: ReactNode;
  onPress: () => void;
  /** For chips that stay pressed; the others only do something. */
  selected?: boolean;
  icon?: GlyphName;
  disabled?: boolean;
  accessibilityLabel?: string;
  testID?: string;
}

/**
 * Without `selected`, `aria-pressed` is undefined and React leaves the attribute out, so the chip
 * isn't announced as a toggle.
 */
export const Chip = ({ children, selected, icon, ...rest }: Props) => (
  <Pressable {...rest} aria-pressed={selected} className={styles.chip}>
    {icon && <MaterialDesignIcons name={icon} size={16} />}
    {children}
  </Pressable>
);
