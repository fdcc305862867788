import { memo } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { formatPct } from '@app/lib/market/indexes';
import styles from './ChangePill.module.css';

interface Props {
  /** In percent; null where it isn't known. */
  pct: number | null;
  decimals?: number;
}

export const ChangePill = memo(function ChangePill({ pct, decimals = 1 }: Props) {
  const text = formatPct(pct, decimals);
  // A change too small to be written has no sign, and isn't one.
  const direction = text.startsWith('+') ? 'gain' : text.startsWith('-') ? 'loss' : undefined;
  return (
    <CustomText tabular dir="ltr" className={styles.pill} data-direction={direction}>
      {text}
    </CustomText>
  );
});
