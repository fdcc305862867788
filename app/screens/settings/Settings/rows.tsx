/*
 * Provides the plain building blocks of a settings page: a card with an optional title, and
 * pressable rows to put inside it.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './Settings.module.css';

/** Settings that belong together. */
export const SettingsCard = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className={styles.section}>
    {title && (
      <CustomText as="h2" variant="section" className={styles.sectionTitle}>
        {title}
      </CustomText>
    )}
    <div className={styles.card}>{children}</div>
  </section>
);

interface RowProps {
  /**
   * Without an icon nothing is drawn in its place, so the label moves to the start of the row.
   */
  icon?: GlyphName;
  label: string;
  /**
   * Shown after the label. An empty string is left out just like a missing value.
   */
  value?: string;
  onPress: () => void;
}

export const SettingsRow = ({ icon, label, value, onPress }: RowProps) => (
  <Pressable className={styles.row} onPress={onPress}>
    {icon && <MaterialDesignIcons name={icon} />}
    <CustomText className={styles.label}>{label}</CustomText>
    {value && <CustomText className={styles.value}>{value}</CustomText>}
  </Pressable>
);
