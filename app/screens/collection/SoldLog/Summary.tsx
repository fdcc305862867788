/*
 * Shows the totals of the given sales in two rows of tiles, counts above and money below.
 * `soldSummary` does the adding up; this code decides which tiles appear and when a sum counts as
 * unknown. An unknown sum travels as null to `Tile`, which shows a dash for it. Notes below the
 * tiles say how many sales lack a cost or an exchange rate.
 */
import { InfoContainer } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { signedMoney } from '@app/lib/prices/money';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { soldSummary } from '@app/lib/sales/soldSummary';
import { useAppState } from '@app/store/useAppState';
import styles from './SoldLog.module.css';

/** The totals of all sales. */
export function Summary({ rows }: { rows: readonly SaleRow[] }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const sold = soldSummary(rows);
  const text = (key: string, options?: { count: number }) => t(`components.sale.stats.${key}`, options);
  // With no rated sale, revenue and net would be sums over nothing, so they become null instead of
  // a misleading zero. The profit doesn't pass through here, as `signedMoney` gives null by itself
  // where there is none.
  const total = (usd: number) => (sold.rated > 0 ? formatConvertedPrice(usd, currency) : null);
  // A count of 0 leaves false, which the filter removes; with both at 0 the paragraph isn't
  // rendered.
  const notes = [
    sold.noCost > 0 && text('missingCost', { count: sold.noCost }),
    sold.noRate > 0 && text('missingRate', { count: sold.noRate }),
  ].filter(Boolean);
  // The tile for cards gives way only to sealed sales: 0 cards and 4 sealed products show the
  // sealed tile alone, while an empty log still shows 0 cards.
  return (
    <InfoContainer className={styles.summary}>
      <div className={styles.tiles}>
        <Tile label={text('sales')} value={formatLocaleNumber(sold.sales)} />
        {(sold.cardsSold > 0 || sold.sealedSold === 0) && (
          <Tile label={text('cardsSold')} value={formatLocaleNumber(sold.cardsSold)} />
        )}
        {sold.sealedSold > 0 && (
          <Tile label={text('sealedSold')} value={formatLocaleNumber(sold.sealedSold)} />
        )}
      </div>
      <div className={styles.tiles}>
        <Tile label={text('revenue')} value={total(sold.revenueUsd)} />
        <Tile label={text('net')} value={total(sold.netUsd)} />
        <Tile label={text('profit')} value={signedMoney(sold.profitUsd, currency)} />
      </div>
      {notes.length > 0 && (
        <CustomText as="p" variant="caption" className={styles.subtle}>
          {notes.join(' ')}
        </CustomText>
      )}
    </InfoContainer>
  );
}

/**
 * The role `img` makes a single thing of value and caption, so a screen reader says "label: value"
 * at once instead of reading two loose texts in the wrong order.
 */
function Tile({ label, value }: { label: string; value: string | null }) {
  const { t } = useTranslation();
  return (
    <div
      role="img"
      aria-label={
        value === null ? t('components.analytics.unavailableA11y', { label }) : `${label}: ${value}`
      }
      className={styles.tile}
    >
      <CustomText tabular numberOfLines={1} minimumFontScale={0.7} className={styles.strong}>
        {value ?? '—'}
      </CustomText>
      <CustomText variant="caption" numberOfLines={1} minimumFontScale={0.7} className={styles.subtle}>
        {label}
      </CustomText>
    </div>
  );
}
