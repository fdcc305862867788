import type { ButtonHTMLAttributes, Ref } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './Pressable.module.css';

export interface PressableProps extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> {
  ref?: Ref<HTMLButtonElement>;
  onPress?: () => void;
  accessibilityLabel?: string;
  testID?: string;
}

/**
 * Whatever answers a tap and is no `Button`: rows, tiles, pills. It has no look of its own but shows focus and
 * presses, and takes touches within 44 pixels however small it is drawn (`--touch-size` changes that).
 */
export function Pressable({ onPress, accessibilityLabel, testID, className, ...rest }: PressableProps) {
  return (
    <button
      type="button"
      aria-label={accessibilityLabel}
      data-testid={testID}
      {...rest}
      onClick={onPress && (() => onPress())}
      className={classNames(styles.pressable, className)}
    />
  );
}
