import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import styles from './social.module.css';

interface Props {
  icon?: GlyphName;
  title: string;
  body: string;
  /** Buttons for what the user can do next. */
  children?: ReactNode;
}

/** Stands where there is nothing to see yet, and says why. */
export const EmptyState = ({ icon, title, body, children }: Props) => (
  <section className={styles.state}>
    {icon && <MaterialDesignIcons name={icon} size={32} color="var(--primary)" />}
    <CustomText as="h2" className={styles.stateTitle}>
      {title}
    </CustomText>
    <CustomText as="p" className={styles.stateBody}>
      {body}
    </CustomText>
    {children}
  </section>
);
