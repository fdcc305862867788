/*
 * Offers a choice as a row of chips while the row fits, and as one chip with a menu when it
 * doesn't. A copy of the chips, kept from screen readers, stays laid out in both cases, so its
 * width can be compared with the holder's whichever form is shown. Both forms get the same
 * options, value and callback.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { ListImage } from '@app/components/lists/ListImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { ChipRow, type ChipRowProps } from './ChipRow';
import styles from './controls.module.css';
import { FilterMenu } from './FilterMenu';

interface Props<Value extends string> extends ChipRowProps<Value> {
  menuTitle: string;
}

/** Rounding may make a row that just fits this many pixels too wide. */
const TOLERANCE = 0.5;

/** Chips while all of them fit, else a single one that opens a menu. */
export function CollapsingChipRow<Value extends string>(props: Props<Value>) {
  // The title is split off because ChipRow has no use for it; the menu gets the full props.
  const { menuTitle, ...chips } = props;
  const holder = useRef<HTMLDivElement>(null);
  const sample = useRef<HTMLDivElement>(null);
  const [fits, setFits] = useState(true);
  // Runs before the browser paints, so a first guess of true that proves wrong is corrected
  // unseen. The effect needs no dependencies because measure reads the boxes through refs.
  useLayoutEffect(() => {
    const measure = () => {
      const [room, wanted] = [holder.current!, sample.current!].map(
        (box) => box.getBoundingClientRect().width,
      );
      // With 300 pixels of room, chips of 300.4 still count as fitting and chips of 300.6 don't.
      setFits(wanted! <= room! + TOLERANCE);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(holder.current!);
    // New labels can widen the chips while the holder keeps its size, so both are watched.
    observer.observe(sample.current!);
    return () => observer.disconnect();
  }, []);
  return (
    <div ref={holder} className={styles.collapsing}>
      <div className={styles.sampleFrame} aria-hidden>
        <div ref={sample} className={styles.row}>
          {chips.options.map(({ value, label }) => (
            <span key={value} className={styles.chip} data-sample>
              <CustomText numberOfLines={1}>{label}</CustomText>
            </span>
          ))}
        </div>
      </div>
      {fits ? <ChipRow {...chips} /> : <ChipMenu {...props} />}
    </div>
  );
}

/** A chip that names the choice and opens a menu of all options. */
function ChipMenu<Value extends string>({
  options,
  value,
  onChange,
  a11yLabel,
  menuTitle,
  testID,
}: Props<Value>) {
  // A value that isn't among the options shows the first one. Without options this is undefined,
  // which the chip below allows for.
  const shown = options.find((option) => option.value === value) ?? options[0];
  return (
    <FilterMenu
      title={menuTitle}
      options={options}
      value={shown?.value}
      onSelect={onChange}
      testID={testID}
      className={styles.menuHolder}
      anchor={({ expanded, onOpen }) => (
        <Pressable
          aria-haspopup="menu"
          aria-expanded={expanded}
          accessibilityLabel={`${a11yLabel}, ${shown?.label ?? ''}`}
          className={styles.menuChip}
          onPress={onOpen}
        >
          {shown?.image !== undefined && <ListImage imageUrl={shown.image} size={24} spinner={false} />}
          <CustomText numberOfLines={1}>{shown?.label}</CustomText>
          <MaterialDesignIcons name="chevron-down" size={18} />
        </Pressable>
      )}
    />
  );
}
