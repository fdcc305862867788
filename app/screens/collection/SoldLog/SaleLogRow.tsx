/*
 * Shows one sale as a row with picture, texts and money, and opens its edit sheet by the client id
 * of the sale. Two lines of text are put together from parts that may be missing, and the same
 * strings go into the label for screen readers, so what is seen and what is spoken agree. The
 * price stays in the currency of the sale, while the profit is shown in the user's. The row is
 * memoised with a shallow comparison, so it is spared a render only if its parent passes the same
 * `row` object again.
 */
import { memo } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { imageUrl } from '@app/lib/catalog/images';
import { isSealed } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { formatAmount, isDisplayedLoss, signedMoney } from '@app/lib/prices/money';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { venueLabel, venueOf } from '@app/lib/sales/saleVenues';
import { openSaleEditSheet } from '@app/lib/sheets/saleSheet';
import { shownCondition } from '@app/lib/userData/fields';
import { formatCalendarDate } from '@app/utils/calendarDates';
import styles from './SoldLog.module.css';

interface Props {
  row: SaleRow;
  /** The list that the copies were sold from. Left out in the sales of a single list. */
  listName: string | undefined;
  /**
   * Applies to the profit alone; the price brings its own currency with the sale.
   */
  currency: DisplayCurrency;
}

/** A row for one sale. A tap opens it for editing. */
export const SaleLogRow = memo(function SaleLogRow({ row, listName, currency }: Props) {
  const { t, currentLanguage } = useTranslation();
  const { sale, name, image, profitUsd } = row;
  const text = (key: string, options?: Record<string, unknown>) => t(`screens:soldLog.${key}`, options);
  // Without an image this stays empty, and the frame is rendered with nothing in it, so the texts
  // keep their place in the row.
  const picture = image && imageUrl(image, 'thumb');
  const venue = venueOf(sale.venue);

  // A sale whose item has no name gets a general text instead, which the row also shows in the
  // subtle style.
  const shownName = name ?? text('unknownItem');
  const isCard = !isSealed(row);
  // A grade takes the place of the condition, so a graded copy shows only its grade. A sealed
  // product has neither variant nor condition here: both parts are false and filtered out, which
  // leaves the quantity alone.
  const details = [
    isCard && sale.variant && getVariantLabel(sale.variant),
    isCard && (sale.grade ? gradeShortLabel(sale.grade) : shownCondition(sale.condition)),
    text('qty', { qty: formatLocaleNumber(sale.quantity) }),
  ]
    .filter(Boolean)
    .join(' · ');
  // Parts that are missing go before the join, so a sale without venue and list name shows just
  // its date, with no stray dot.
  const circumstances = [
    formatCalendarDate(sale.soldDate, currentLanguage),
    venue && venueLabel(venue, t),
    listName,
  ]
    .filter(Boolean)
    .join(' · ');
  const price = formatAmount(sale.soldPrice, sale.soldPriceCurrency);
  // Null if there is no profit to show. The row then has a dash, and the label says that the
  // figure is unavailable, since a dash tells a listener nothing.
  const profit = signedMoney(profitUsd, currency);

  return (
    <Pressable
      accessibilityLabel={[
        shownName,
        details,
        circumstances,
        t('components.sale.stats.soldFor', { amount: price }),
        profit
          ? text('profitA11y', { profit })
          : t('components.analytics.unavailableA11y', { label: t('components.sale.stats.profit') }),
      ].join(', ')}
      aria-description={text('rowHint')}
      className={styles.sale}
      onPress={() => openSaleEditSheet(sale.clientId)}
    >
      <span className={styles.picture}>{picture && <CachedImage uri={picture} />}</span>
      <span className={styles.saleText}>
        <CustomText numberOfLines={1} className={name === null ? styles.subtle : styles.strong}>
          {shownName}
        </CustomText>
        <CustomText variant="bodySmall" numberOfLines={1}>
          {details}
        </CustomText>
        <CustomText variant="caption" numberOfLines={1} className={styles.subtle}>
          {circumstances}
        </CustomText>
      </span>
      <span className={styles.money}>
        <CustomText tabular className={styles.strong}>
          {price}
        </CustomText>
        <CustomText
          tabular
          variant="bodySmall"
          className={isDisplayedLoss(profitUsd, currency) ? styles.loss : styles.subtle}
        >
          {profit ?? '—'}
        </CustomText>
      </span>
    </Pressable>
  );
});
