/*
 * Shows what a sale cost, what it brings and what is gained, computed from the form on each render
 * so that the figures follow the typing. The sums are made in US dollars and turned into the
 * user's currency only when they are formatted.
 */
import { CustomText } from '@app/components/ui/Text';
import { useToUsd } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { isDisplayedLoss, signedMoney, signedUsdText } from '@app/lib/prices/money';
import type { PurchaseFields } from '@app/lib/userData/fields';
import { useAppState } from '@app/store/useAppState';
import { saleSummary, type SaleForm } from './saleForm';
import styles from './sales.module.css';

/**
 * Also the mark by which a line is recognised as having no amount, which then gets a spoken label
 * saying so.
 */
const MISSING = '—';

interface Props {
  form: SaleForm;
  /**
   * Given apart from the form, because a locked sale counts as one copy whatever form.quantity
   * says.
   */
  quantity: number;
  /** The purchase price of one copy. */
  paid: Pick<PurchaseFields, 'purchasePrice' | 'purchasePriceCurrency'>;
}

/** The proceeds, cost and profit of the sale, in the user's currency. */
export function SaleSummaryLines({ form, quantity, paid }: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Only the purchase price is multiplied by the quantity; the sale price and the shipping are for
  // the whole sale. Two copies bought at 4 USD each and sold together for 20 USD with 3 USD
  // shipping give a cost of 8, a net of 17 and a profit of 9.
  const { costUsd, netUsd, profitUsd } = saleSummary(form, quantity, paid, useToUsd());
  const lines = [
    ['cost', signedUsdText(costUsd, currency)],
    ['net', signedUsdText(netUsd, currency)],
    ['profit', signedMoney(profitUsd, currency) ?? MISSING],
  ] as const;
  return (
    <div className={styles.summary}>
      {lines.map(([key, value]) => {
        const label = t(`components.sale.summary.${key}`);
        return (
          <div
            key={key}
            role="img"
            aria-label={
              value === MISSING ? t('components.analytics.unavailableA11y', { label }) : `${label}: ${value}`
            }
            className={styles.sum}
            data-loss={key === 'profit' && isDisplayedLoss(profitUsd, currency) ? '' : undefined}
          >
            <CustomText numberOfLines={2}>{label}</CustomText>
            <CustomText tabular className={styles.amount}>
              {value}
            </CustomText>
          </div>
        );
      })}
    </div>
  );
}
