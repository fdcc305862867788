import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { classNames } from '@app/utils/classNames';
import styles from './KeyButton.module.css';

interface Props extends PressableProps {
  destructive?: boolean;
}

/** Does for keys and screen readers what fingers do in another way. It is seen only while it has the focus. */
export const KeyButton = ({ destructive, className, ...rest }: Props) => (
  <Pressable
    {...rest}
    data-destructive={destructive ? '' : undefined}
    className={classNames(styles.button, className)}
  />
);
