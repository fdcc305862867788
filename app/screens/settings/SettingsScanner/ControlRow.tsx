import type { ReactNode } from 'react';
import { CustomText } from '@app/components/ui/Text';
import styles from './SettingsScanner.module.css';

interface Props {
  heading: string;
  description?: string;
  /** The control at the end of the row. It wraps below the heading when there is no room beside it. */
  control: ReactNode;
  indent?: number;
  children?: ReactNode;
}

export const ControlRow = ({ heading, description, control, indent, children }: Props) => (
  <div className={styles.row} style={{ paddingInlineStart: indent }}>
    <CustomText className={styles.heading}>{heading}</CustomText>
    <div className={styles.control}>{control}</div>
    {description && <CustomText className={styles.description}>{description}</CustomText>}
    {children}
  </div>
);
