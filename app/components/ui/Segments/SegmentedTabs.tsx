/*
 * Maps options to the segments of a `SegmentedControl` and turns the pressed index back into that
 * option's value.
 */
import { SegmentedControl } from './SegmentedControl';
import type { ToggleOption, ToggleValue } from './ToggleButtonGroup';

interface Props<Value extends ToggleValue> {
  options: readonly Pick<ToggleOption<Value>, 'value' | 'label' | 'icon'>[];
  /**
   * A value that no option has gives index -1, raised to 0, so the first tab looks chosen;
   * pressing it then doesn't call `onChange`.
   */
  value: Value;
  onChange: (value: Value) => void;
}

/** Tabs over the full width that switch what a screen shows. */
export const SegmentedTabs = <Value extends ToggleValue>({ options, value, onChange }: Props<Value>) => (
  <SegmentedControl
    segments={options.map(({ value, label, icon }) => ({
      key: value,
      label,
      icon,
      accessibilityLabel: label,
    }))}
    selectedIndex={Math.max(
      0,
      options.findIndex((option) => option.value === value),
    )}
    onSelect={(index) => onChange(options[index]!.value)}
    size="large"
    widths="fill"
    fill="var(--primary-fill)"
    onFill="var(--on-primary)"
    role="tab"
  />
);
