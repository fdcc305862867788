/*
 * Draws one pill button from an optional icon and label; with a menu it also reports whether that
 * is open and opens it on press. The caller's props are spread after the menu's, so an onPress
 * given directly replaces it, while class and fill mark can't be replaced.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './ScanControlsRow.module.css';

interface Props extends Omit<PressableProps, 'children'> {
  label?: ReactNode;
  icon?: GlyphName;
  /** The setting differs from its default. */
  filled?: boolean;
  /** Opens a menu. */
  menu?: { expanded: boolean; onOpen: () => void };
}

export const ControlPill = ({ label, icon, filled, menu, ...rest }: Props) => (
  <Pressable
    aria-haspopup={menu && 'menu'}
    aria-expanded={menu?.expanded}
    onPress={menu?.onOpen}
    {...rest}
    className={styles.pill}
    data-filled={filled ? '' : undefined}
  >
    {icon && <MaterialDesignIcons name={icon} size={16} />}
    {label !== undefined && <CustomText numberOfLines={1}>{label}</CustomText>}
    {menu && <MaterialDesignIcons name="chevron-up" size={16} />}
  </Pressable>
);
