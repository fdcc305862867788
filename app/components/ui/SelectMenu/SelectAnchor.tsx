import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './SelectMenu.module.css';

interface Props {
  label: string;
  onOpen: () => void;
  expanded: boolean;
  accessibilityLabel: string;
  compact?: boolean;
  /** The button fills its container, like a text field. */
  wide?: boolean;
  disabled?: boolean;
  testID?: string;
}

/** The usual anchor of a menu: a pill that shows what is chosen. */
export const SelectAnchor = ({ label, onOpen, expanded, compact, wide, ...rest }: Props) => (
  <Pressable
    {...rest}
    onPress={onOpen}
    aria-haspopup="menu"
    aria-expanded={expanded}
    className={styles.anchor}
    data-compact={compact ? '' : undefined}
    data-wide={wide ? '' : undefined}
  >
    <CustomText className={styles.anchorLabel}>{label}</CustomText>
    <MaterialDesignIcons name="chevron-down" size={18} />
  </Pressable>
);
