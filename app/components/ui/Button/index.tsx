import type { CSSProperties, MouseEvent, ReactNode, Ref } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { Spinner } from '@app/components/ui/Spinner';
import { classNames } from '@app/utils/classNames';
import styles from './Button.module.css';

export interface ButtonProps {
  ref?: Ref<HTMLButtonElement>;
  children: ReactNode;
  onPress?: () => void;
  /** One main action a screen is "contained". Without a mode it is a text button. */
  mode?: 'contained' | 'outlined' | 'text';
  icon?: GlyphName;
  disabled?: boolean;
  /** The action is under way: a spinner stands beside the label, and presses do nothing. */
  loading?: boolean;
  /** Lower, with less room beside the label. */
  compact?: boolean;
  /** The fill of a contained button; the scheme's own without it. */
  buttonColor?: string;
  /** The colour of the label; the scheme's own without it. */
  textColor?: string;
  className?: string;
  style?: CSSProperties;
  accessibilityLabel?: string;
  'aria-description'?: string;
  testID?: string;
  type?: 'button' | 'submit';
}

function ignore(press: MouseEvent) {
  press.preventDefault();
  press.stopPropagation();
}

export function Button({
  children,
  mode = 'text',
  icon,
  disabled,
  loading,
  compact,
  buttonColor,
  textColor,
  className,
  style,
  ...rest
}: ButtonProps) {
  return (
    <Pressable
      {...rest}
      disabled={disabled}
      // Not disabled for the browser, which would take the focus from whoever has just pressed it.
      aria-disabled={loading || undefined}
      aria-busy={loading || undefined}
      onClickCapture={loading ? ignore : undefined}
      className={classNames(styles.button, styles[mode], compact && styles.compact, className)}
      style={{ backgroundColor: buttonColor, color: textColor, ...style }}
    >
      {loading ? <Spinner size={18} /> : icon && <MaterialDesignIcons name={icon} size={18} />}
      <span className={styles.label}>{children}</span>
    </Pressable>
  );
}
