/** The building blocks of the menus over the camera and its sheets. */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './menus.module.css';

export const MenuHead = ({ title, children }: { title: string; children?: ReactNode }) => (
  <div className={styles.head}>
    <h3>{title}</h3>
    {children}
  </div>
);

interface OptionProps {
  icon?: GlyphName;
  /** The label's short form, which stands before it. */
  code?: string;
  label: string;
  selected: boolean;
  accessibilityLabel?: string;
  /** Tells screen readers more than the label. */
  hint?: string;
  testID?: string;
  onPress: () => void;
  /** A chevron at the end, for a row that opens further options. */
  children?: ReactNode;
}

export const MenuOption = ({
  icon,
  code,
  label,
  selected,
  accessibilityLabel = label,
  hint,
  testID,
  onPress,
  children,
}: OptionProps) => (
  <Pressable
    role="menuitemradio"
    aria-checked={selected}
    tabIndex={-1}
    accessibilityLabel={accessibilityLabel}
    aria-description={hint}
    testID={testID}
    className={styles.option}
    onPress={onPress}
  >
    {icon && <MaterialDesignIcons name={icon} size={20} className={styles.icon} />}
    {code !== undefined && <span className={styles.code}>{code}</span>}
    <CustomText numberOfLines={1} className={styles.label}>
      {label}
    </CustomText>
    <span className={styles.mark}>{selected && <MaterialDesignIcons name="check" size={20} />}</span>
    {children}
  </Pressable>
);
