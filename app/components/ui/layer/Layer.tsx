import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './Layer.module.css';
import { Still } from './Still';
import { useKeyboardHeight } from './useKeyboardHeight';
import { usePresence } from './usePresence';
import { useTopLayer } from './useTopLayer';

/** The duration of the fade in the styles. */
const LEAVING = 180;

interface Props {
  visible: boolean;
  /** The user wants it closed: by a tap beside it or by going back. */
  onDismiss?: () => void;
  /** Without it neither a tap beside it nor going back closes the layer. */
  dismissable?: boolean;
  /** Identifies the question that the layer asks. When it changes, screen readers read the new one out. */
  question?: unknown;
  role?: 'dialog' | 'alertdialog';
  'aria-label'?: string;
  'aria-labelledby'?: string;
  'aria-describedby'?: string;
  className?: string;
  children: ReactNode;
}

/** Everything that stands before the page and keeps it from answering: dialogs, panels, menus. */
export function Layer({
  visible,
  onDismiss,
  dismissable = true,
  question,
  className,
  children,
  ...rest
}: Props) {
  const dismiss = () => {
    if (dismissable) onDismiss?.();
  };
  const top = useTopLayer({ open: visible, onBack: dismiss, onTapBeside: dismiss, question });
  const keyboardHeight = useKeyboardHeight(top.ref);
  if (!usePresence(visible, LEAVING)) return null;
  return (
    <dialog
      {...rest}
      {...top}
      inert={!visible}
      className={classNames(styles.layer, className)}
      style={{ '--keyboard': `${keyboardHeight}px` } as CSSProperties}
    >
      <Still live={visible}>{children}</Still>
    </dialog>
  );
}
