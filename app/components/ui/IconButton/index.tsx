import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { classNames } from '@app/utils/classNames';
import styles from './IconButton.module.css';

interface Props extends Omit<PressableProps, 'children'> {
  icon: GlyphName;
  /** The button's name for screen readers. */
  accessibilityLabel: string;
  size?: number;
  color?: string;
}

/** A round button of 44 pixels that shows an icon alone. */
export const IconButton = ({ icon, size, color, className, ...rest }: Props) => (
  <Pressable {...rest} className={classNames(styles.button, className)}>
    <MaterialDesignIcons name={icon} size={size} color={color} />
  </Pressable>
);
