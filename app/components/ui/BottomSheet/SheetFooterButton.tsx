import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './SheetFooterButton.module.css';

interface Props {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  /** The fill; without it the button is text alone. */
  color?: string;
  labelColor: string;
  accessibilityLabel?: string;
}

/** A button at a sheet's end: a plain one starts over, a filled one goes on. */
export const SheetFooterButton = ({
  label,
  color,
  labelColor,
  accessibilityLabel = label,
  ...rest
}: Props) => (
  <Pressable
    {...rest}
    accessibilityLabel={accessibilityLabel}
    className={styles.button}
    style={{ backgroundColor: color, color: labelColor }}
    data-filled={color ? '' : undefined}
  >
    <CustomText numberOfLines={2} minimumFontScale={0.85} className={styles.label}>
      {label}
    </CustomText>
  </Pressable>
);
