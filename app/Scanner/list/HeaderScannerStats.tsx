/*
 * Shows the scan list's totals in one line: the number of copies and, where a price can be
 * formatted, their worth. The amount is animated on its own, so its sentence is fetched as a raw
 * translation and cut into the text on either side of the number. Screen readers get one label for
 * the whole instead of the moving pieces.
 */
import { SheetHeaderSubtext } from '@app/components/scans/SheetHeader';
import { AnimatedNumber } from '@app/components/ui/AnimatedNumber';
import { formatConvertedPrice, formatLocaleNumber, getDecimalSeparator, useTranslation } from '@app/lib/i18n';
import { useScanListData } from '@app/lib/scanList';
import { useAppState } from '@app/store/useAppState';
import styles from './SheetHead.module.css';

/** The text before and after the amount, which is drawn apart. */
function splitAmountTemplate(text: string): [before: string, after: string] {
  const [, before, after] = /^([^]*?)<amount>[^]*?<\/amount>([^]*)$/.exec(text) ?? [];
  // Without the tag pair nothing matches, and the whole text counts as the part before the amount;
  // the number is then drawn at the end.
  return [before ?? text, after ?? ''];
}

/** How many copies the list holds, and what they are worth. */
export function HeaderScannerStats() {
  const { t } = useTranslation();
  const { totalCount, totalValue } = useScanListData(({ scanListStats }) => scanListStats);
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const quantity = t('components.headerScannerStats.totalQuantityCount', {
    qty: formatLocaleNumber(totalCount),
  });
  const value = formatConvertedPrice(totalValue, currency);
  if (value === null) return <SheetHeaderSubtext>{quantity}</SheetHeaderSubtext>;
  const [before, after] = splitAmountTemplate(
    t('components.headerScannerStats.totalValueAmount', { skipInterpolation: true }),
  );
  return (
    <div role="img" aria-label={`${before}${value}${after}  ·  ${quantity}`} className={styles.stats}>
      <span aria-hidden>
        {before}
        <AnimatedNumber
          inline
          value={value}
          decimalSeparator={getDecimalSeparator()}
          resetKey={currency.code}
          className={styles.amount}
        />
        {after}
      </span>
      <span aria-hidden>{quantity}</span>
    </div>
  );
}
