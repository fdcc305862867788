/*
 * Turns a list of options into the segments of a `SegmentedControl`, which is told of the choice
 * by position. Hidden options are dropped first, and both directions go through that shortened
 * list: the value becomes an index for the control, and a pressed index becomes a value for
 * `onChange`. The choice itself is held by the caller.
 */
import type { ReactNode } from 'react';
import type { GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useAppTokens } from '@app/theme';
import { SegmentedControl } from './SegmentedControl';
import styles from './Segments.module.css';

export type ToggleValue = string | number;

export interface ToggleOption<Value extends ToggleValue = ToggleValue> {
  /**
   * Compared with `===`, so 1 doesn't match '1', and of two equal values the first is marked.
   */
  value: Value;
  label?: string;
  icon?: GlyphName;
  badge?: ReactNode;
  hidden?: boolean;
  accessibilityLabel?: string;
}

interface Props<Value extends ToggleValue> {
  /** Tells screen readers what is chosen here. */
  accessibilityLabel: string;
  options: readonly ToggleOption<Value>[];
  /** Null, or what no shown option has: nothing is chosen. */
  value?: Value | null;
  /** Gets null when the chosen option is pressed again under `nullable`. */
  onChange: (value: Value | null) => void;
  /** The colour of the chosen option, if it isn't the theme's. */
  selectedColor?: string;
  selectedTextColor?: string;
  /**
   * Where several widths are set, `fullWidth` goes before `grow`, and `grow` before this one.
   */
  equalWidth?: boolean;
  fullWidth?: boolean;
  grow?: boolean;
  small?: boolean;
  disabled?: boolean;
  nullable?: boolean;
  /** A single option is no choice: its label stands there as a title. */
  titleStyleWhenSingle?: boolean;
}

const PRIMARY = 'var(--primary)';
const PRIMARY_FILL = 'var(--primary-fill)';

export function ToggleButtonGroup<Value extends ToggleValue>({
  accessibilityLabel,
  options,
  value,
  onChange,
  selectedColor = PRIMARY,
  selectedTextColor,
  equalWidth,
  fullWidth,
  grow,
  small,
  disabled,
  nullable,
  titleStyleWhenSingle,
}: Props<Value>) {
  const { primary } = useAppTokens();
  const shown = options.filter(({ hidden }) => !hidden);
  const [only] = shown;
  // The title leaves `value` and `onChange` unused. An empty list passes by and gives a control
  // without segments.
  if (titleStyleWhenSingle && only && shown.length === 1)
    return (
      <CustomText
        as="h3"
        numberOfLines={1}
        aria-label={only.accessibilityLabel}
        className={styles.title}
        data-size={small ? 'small' : undefined}
      >
        {only.label}
      </CustomText>
    );

  // The theme's colour may come as the CSS variable or as the token's value; both lead to the fill
  // variable and its text colour. Another colour stays as given, with white text unless
  // `selectedTextColor` is set.
  const fill = selectedColor === PRIMARY || selectedColor === primary ? PRIMARY_FILL : selectedColor;
  return (
    <SegmentedControl
      accessibilityLabel={accessibilityLabel}
      segments={shown.map(({ value, label, icon, badge, accessibilityLabel = label }) => ({
        ...{ key: value, label, icon, badge, accessibilityLabel },
      }))}
      selectedIndex={shown.findIndex((option) => option.value === value)}
      onSelect={(index) => {
        // Counted among the shown options: with the second of three hidden, index 1 is the third.
        const chosen = shown[index]!.value;
        onChange(chosen === value ? null : chosen);
      }}
      pressSelected={nullable}
      size={small ? 'small' : 'medium'}
      widths={fullWidth ? 'fill' : grow ? 'grow' : equalWidth ? 'equal' : 'hug'}
      fill={fill}
      onFill={selectedTextColor ?? (fill === PRIMARY_FILL ? 'var(--on-primary)' : '#fff')}
      disabled={disabled}
    />
  );
}
