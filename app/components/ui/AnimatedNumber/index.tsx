import { useLayoutEffect, useRef } from 'react';
import { motion } from '@platform/motion';
import { CustomText, type TextVariant } from '@app/components/ui/Text';
import { changedDigits } from './changedDigits';
import styles from './AnimatedNumber.module.css';

const ROLL: KeyframeAnimationOptions = { duration: 350, easing: 'cubic-bezier(0.2, 0.9, 0.3, 1)' };

interface Props {
  /** The formatted number, with its currency and separators. */
  value: string;
  decimalSeparator?: string;
  /** Identifies the thing that the number is of. When that changes, the new number shows without rolling. */
  resetKey?: string;
  /** Shrinks the number until it fits on one line. */
  shrinkToFit?: boolean;
  /** The number is part of a longer text, which takes care of line breaks. */
  inline?: boolean;
  variant?: TextVariant;
  className?: string;
}

/** A number whose digits roll to their new values. Only for the eye: whoever shows it says it in words. */
export function AnimatedNumber({
  value,
  decimalSeparator = '.',
  resetKey,
  shrinkToFit = false,
  inline = false,
  ...look
}: Props) {
  const digits = useRef<HTMLSpanElement>(null);
  const shown = useRef({ value, resetKey });
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { value, resetKey };
    if (before.resetKey !== resetKey || motion.reduced) return;
    const { places, rises } = changedDigits(before.value, value, decimalSeparator);
    const start = { transform: `translateY(${rises ? 70 : -70}%)`, opacity: 0 };
    for (const place of places) digits.current!.children[place]!.animate([start, {}], ROLL);
  }, [value, decimalSeparator, resetKey]);

  return (
    <CustomText
      aria-hidden
      tabular
      numberOfLines={inline ? 0 : 1}
      minimumFontScale={shrinkToFit ? 0.5 : undefined}
      {...look}
    >
      <span ref={digits} dir="ltr">
        {[...value].map((character, place) => (
          <span key={place} className={styles.character}>
            {character}
          </span>
        ))}
      </span>
    </CustomText>
  );
}
