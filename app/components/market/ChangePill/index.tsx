import { memo, type HTMLAttributes } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { formatPct, shownSign } from '@app/lib/market/indexes';
import styles from './ChangePill.module.css';

const DIRECTIONS = { '-1': 'loss', '0': undefined, '1': 'gain' };

/** A change on the colour of its sign. */
export const SignedPill = ({ sign, ...rest }: HTMLAttributes<HTMLElement> & { sign: -1 | 0 | 1 }) => (
  <CustomText {...rest} tabular dir="ltr" className={styles.pill} data-direction={DIRECTIONS[sign]} />
);

interface Props {
  /** In percent; null where it isn't known. */
  pct: number | null;
  decimals?: number;
}

// A change too small to be written has no sign, and isn't one.
export const ChangePill = memo(function ChangePill({ pct, decimals = 1 }: Props) {
  return <SignedPill sign={shownSign(pct, decimals)}>{formatPct(pct, decimals)}</SignedPill>;
});
