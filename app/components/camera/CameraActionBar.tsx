import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import styles from './CameraActionBar.module.css';

/** The column of round buttons at the end of the camera's picture. */
export const CameraActionBar = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames(styles.bar, className)}>{children}</div>
);

interface ActionProps extends Omit<PressableProps, 'children'> {
  icon: GlyphName;
  accessibilityLabel: string;
  /** The number on the button, such as how many cards are in the list that it opens. */
  count?: number;
  /** Marks the button that starts the paused camera again. */
  isStopped?: boolean;
}

export const CameraActionButton = ({ icon, count, isStopped, ...rest }: ActionProps) => (
  <Pressable {...rest} className={styles.action} data-stopped={isStopped ? '' : undefined}>
    <MaterialDesignIcons name={icon} />
    {count !== undefined && (
      <CustomText aria-hidden tabular className={styles.badge} data-empty={count === 0 ? '' : undefined}>
        {formatLocaleNumber(count)}
      </CustomText>
    )}
  </Pressable>
);
