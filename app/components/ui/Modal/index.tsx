import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { IconButton } from '@app/components/ui/IconButton';
import { Layer } from '@app/components/ui/layer';
import { classNames } from '@app/utils/classNames';
import { ModalErrorBoundary } from './ModalErrorBoundary';
import styles from './Modal.module.css';

/** Classes for the parts of a dialog: its title, its content, and content that has no title above it. */
export const dialogStyles = {
  title: styles.title,
  content: styles.content,
  contentFirst: styles.contentFirst,
};

interface Props {
  visible: boolean;
  /** Called by a tap outside, the back button and the close button. */
  onDismiss?: () => void;
  /** Whether a tap outside or the back button closes it. */
  dismissable?: boolean;
  /** Said when it opens; a panel with a title names that by `aria-labelledby`. */
  accessibilityLabel?: string;
  'aria-labelledby'?: string;
  showCloseButton?: boolean;
  /** For content that may be higher than the window. */
  scrollable?: boolean;
  /** The class of the panel itself. */
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}

/** A panel in the middle of the window, as wide as every dialog and never under the keyboard. */
export function Modal({
  visible,
  onDismiss,
  dismissable,
  accessibilityLabel,
  'aria-labelledby': labelledBy,
  showCloseButton,
  scrollable,
  className,
  style,
  children,
}: Props) {
  const { t } = useTranslation();
  return (
    <Layer
      visible={visible}
      onDismiss={onDismiss}
      dismissable={dismissable}
      aria-label={accessibilityLabel}
      aria-labelledby={labelledBy}
    >
      <div className={classNames(styles.panel, className)} style={style}>
        <div className={scrollable ? styles.scrolling : styles.still}>
          <ModalErrorBoundary>{children}</ModalErrorBoundary>
        </div>
        {showCloseButton && (
          <IconButton
            icon="window-close"
            accessibilityLabel={t('buttons.close')}
            onPress={onDismiss}
            className={styles.close}
          />
        )}
      </div>
    </Layer>
  );
}
