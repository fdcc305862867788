import { useRef } from 'react';
import { motion } from '@platform/motion';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import styles from './controls.module.css';

export interface ChipOption<Value extends string = string> {
  value: Value;
  label: string;
  /** A list's cover, which the menu shows; empty for a list without one. */
  image?: string;
}

export interface ChipRowProps<Value extends string> {
  options: readonly ChipOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** Tells screen readers what is chosen here. */
  a11yLabel: string;
  testID?: string;
}

/** A choice of one among several chips, in a row that scrolls and begins at the chosen one. */
export function ChipRow<Value extends string>({
  options,
  value,
  onChange,
  a11yLabel,
  testID,
}: ChipRowProps<Value>) {
  const row = useRef<HTMLDivElement>(null);
  const isSettled = useRef(false);
  const shown = options.some((option) => option.value === value) ? value : null;
  useWhenChanged(
    shown,
    () => {
      const chosen = row.current!.querySelector('[aria-pressed=true]');
      if (chosen) scrollToStart(row.current!, chosen, isSettled.current && !motion.reduced);
      isSettled.current = true;
    },
    null,
  );
  return (
    <div ref={row} className={styles.scroller} data-testid={testID}>
      <div className={styles.row}>
        {options.map((option) => (
          <Pressable
            key={option.value}
            aria-pressed={option.value === value}
            accessibilityLabel={`${a11yLabel}, ${option.label}`}
            className={styles.chip}
            onPress={() => onChange(option.value)}
          >
            <CustomText numberOfLines={1}>{option.label}</CustomText>
          </Pressable>
        ))}
      </div>
    </div>
  );
}

/** Brings the chip to where the first one stands, in either direction of reading. */
function scrollToStart(row: HTMLElement, chip: Element, isSmooth: boolean) {
  const [outer, inner] = [row.getBoundingClientRect(), chip.getBoundingClientRect()];
  const { direction, scrollPaddingInlineStart } = getComputedStyle(row);
  const inset = parseFloat(scrollPaddingInlineStart);
  const left = direction === 'rtl' ? inner.right - outer.right + inset : inner.left - outer.left - inset;
  row.scrollBy({ left, behavior: isSmooth ? 'smooth' : 'instant' });
}
