/*
 * Turns options, which are pairs of value and label, into a segmented control, with or without a
 * label beside it. The control works with indexes; these are translated to and from values here,
 * with undefined standing for no choice.
 */
import { memo } from 'react';
import { FilterLabel } from '@app/components/filters';
import { SegmentedControl } from '@app/components/ui/Segments';
import styles from './FilterSheet.module.css';

/** An option without a value removes the choice. */
export type Option<Value extends string = string> = readonly [value: Value | undefined, label: string];

interface SegmentsProps<Value extends string> {
  label: string;
  options: readonly Option<Value>[];
  value: Value | undefined;
  onChange: (value: Value | undefined) => void;
}

/**
 * With options for undefined, card and sealed, the value sealed selects index 2, and pressing
 * index 0 reports undefined. The missing value gets the key 'all', so no real option may use that
 * value. A value found in no option gives index -1.
 */
export const FilterSegments = <Value extends string>({
  label,
  options,
  value,
  onChange,
}: SegmentsProps<Value>) => (
  <SegmentedControl
    segments={options.map(([value = 'all', text]) => ({
      key: value,
      label: text,
      accessibilityLabel: `${label}, ${text}`,
    }))}
    selectedIndex={options.findIndex(([option]) => option === value)}
    onSelect={(index) => onChange(options[index]![0])}
    widths="grow"
    fill="var(--primary-fill)"
    onFill="var(--on-primary)"
    accessibilityLabel={label}
    className={styles.segments}
  />
);

interface RowProps {
  attribute: string;
  label: string;
  options: readonly Option[];
  value: string | undefined;
  choose: (attribute: string, value: string | undefined) => void;
}

/**
 * Passes the attribute to choose itself, so a parent can give the same function to all rows and
 * the memo holds.
 */
export const SegmentRow = memo(function SegmentRow({ attribute, label, options, value, choose }: RowProps) {
  return (
    <div className={styles.segmentRow}>
      <FilterLabel>{label}</FilterLabel>
      <FilterSegments
        label={label}
        options={options}
        value={value}
        onChange={(value) => choose(attribute, value)}
      />
    </div>
  );
});
