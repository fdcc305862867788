/*
 * Joins a chip to a drop-down menu: the chip shows the current label and opens the menu, and
 * picking an option calls `onChange`. The open state belongs to SelectMenu, which hands it to the
 * anchor for the chip's aria attributes.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import styles from './MarketMovers.module.css';

/**
 * The type parameter ties the options, the current value and the callback together, so a caller
 * gets its own union back instead of a plain string.
 */
interface Props<Value extends string> {
  label: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  accessibilityLabel: string;
  /**
   * Goes to both the menu and the chip that opens it.
   */
  testID: string;
  /** Another option than the default is chosen. */
  active?: boolean;
}

export const RefineMenuChip = <Value extends string>({
  label,
  options,
  value,
  onChange,
  accessibilityLabel,
  testID,
  active,
}: Props<Value>) => (
  <SelectMenu
    options={options}
    value={value}
    onSelect={onChange}
    testID={testID}
    className={styles.refinement}
    anchor={({ expanded, onOpen }) => (
      <Pressable
        testID={testID}
        accessibilityLabel={accessibilityLabel}
        aria-haspopup="menu"
        aria-expanded={expanded}
        onPress={onOpen}
        className={styles.chip}
        data-active={active || undefined}
      >
        <CustomText numberOfLines={1}>{label}</CustomText>
        <MaterialDesignIcons name="chevron-down" size={16} />
      </Pressable>
    )}
  />
);
