import type { CSSProperties } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './RollingNumber.module.css';

interface Props {
  /** As it is shown, with all its signs. */
  value: string;
  /** The digits on either side of it keep their columns when the number gets longer. */
  decimalSeparator: string;
  /** The digits roll from number to number as long as this stays. */
  resetKey: string;
  className?: string;
}

/** A number whose digits roll to their new places when it changes. Whoever shows it says it to screen readers. */
export function RollingNumber({ value, decimalSeparator, resetKey, className }: Props) {
  const signs = [...value];
  const separator = signs.lastIndexOf(decimalSeparator);
  const units = separator < 0 ? signs.length : separator;
  return (
    <span key={resetKey} aria-hidden className={classNames(styles.number, className)}>
      {signs.map((sign, place) =>
        /\d/.test(sign) ? (
          <span
            key={place - units}
            className={styles.digit}
            style={{ '--digit': Number(sign) } as CSSProperties}
          >
            <span className={styles.column}>0123456789</span>
          </span>
        ) : (
          <span key={place - units}>{sign}</span>
        ),
      )}
    </span>
  );
}
