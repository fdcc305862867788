/*
 * Shows the sales tab of the analytics screen. SoldTab loads the sale rows of one list, narrows
 * them to the chosen region and product, and passes that one array down to four parts: totals,
 * bars by month, ranking by venue, and the best and worst sales. Each part derives its own figures
 * from the array in a memo and formats the amounts for the chosen currency. The parts render only
 * once there is at least one sale in scope, and they rely on that.
 */
import { useMemo } from 'react';
import { StatTile } from '@app/components/analytics/controls';
import {
  AnalyticsItemRow,
  analyticsStyles,
  RankedBars,
  SectionCard,
} from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SkeletonBar, SkeletonGroup, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { longMonthName, monthDigits } from '@app/lib/analytics/months';
import { bestAndWorstSales, salesByMonth, salesByVenue, scopeSales } from '@app/lib/analytics/soldSales';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useItems } from '@app/lib/catalog/hooks';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useNow } from '@app/lib/market/hooks';
import { categoryOfRegion } from '@app/lib/portfolioHistory/series';
import { formatAmount, signedMoney } from '@app/lib/prices/money';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { venueLabel } from '@app/lib/sales/saleVenues';
import { soldSummary } from '@app/lib/sales/soldSummary';
import { useSaleRows } from '@app/lib/userData/joinHooks';
import { useStableIds } from '@app/utils/useStableIds';
import { BarChart } from '../sections/BarChart';
import { LoadFailed } from '../sections/LoadFailed';
import styles from './tabs.module.css';

type Props = Pick<AnalyticsTabProps, 'listId' | 'region' | 'product' | 'currency' | 'openCard'>;
/**
 * The parts all read the same array, so it is readonly: sorting it in place in one part would
 * change what the others see.
 */
type Sales = readonly SaleRow[];

/**
 * Stands in for rows that are still absent, so that scopeSales gets an array on every render.
 */
const NO_SALES: Sales = [];

/** The analysis of the user's sales. */
export default function SoldTab({ listId, region, product, currency, openCard }: Props) {
  const { t } = useTranslation();
  const { rows, loading, error, reload } = useSaleRows(listId);
  // This runs while loading and after an error too, because a hook can't be skipped between
  // renders. The region is turned into a category first, as that is what scopeSales filters by.
  const sales = useMemo(
    () => scopeSales(rows ?? NO_SALES, categoryOfRegion(region), product),
    [rows, region, product],
  );
  // The order of these cases matters. Absent rows also produce an empty `sales`, so `!rows` has to
  // be tested before the length; otherwise a catalogue that is still updating would be reported as
  // having no sales.
  return (
    <div className={analyticsStyles.tab}>
      {loading ? (
        <SkeletonGroup className={styles.summary} testID="sold-skeleton">
          <SkeletonBar width="100%" height={64} radius={SKELETON_RADIUS.card} />
          <SkeletonBar width="100%" height={64} radius={SKELETON_RADIUS.card} />
        </SkeletonGroup>
      ) : error ? (
        <LoadFailed onRetry={reload} />
      ) : !rows ? (
        <MarketStateView kind="empty" message={t('screens:portfolioAnalytics.state.catalogUpdating')} />
      ) : !sales.length ? (
        <CustomText as="p" className={analyticsStyles.caption} data-testid="sold-empty">
          {t('components.sale.stats.empty')}
        </CustomText>
      ) : (
        <>
          <Summary sales={sales} currency={currency} />
          <Months sales={sales} currency={currency} />
          <Venues sales={sales} currency={currency} />
          <BestAndWorst sales={sales} currency={currency} openCard={openCard} />
        </>
      )}
    </div>
  );
}

interface PartProps extends Pick<Props, 'currency'> {
  /**
   * Holds at least one sale, since SoldTab shows its empty text otherwise. Venues divides by this
   * length.
   */
  sales: Sales;
}

function Summary({ sales, currency }: PartProps) {
  const { t } = useTranslation();
  // Shortens the keys: text('winRate') looks up components.sale.stats.winRate.
  const text = (key: string, options?: Record<string, string | number>) =>
    t(`components.sale.stats.${key}`, options);
  const sold = useMemo(() => soldSummary(sales), [sales]);
  const { rated, feesUsd, shippingUsd, profitSales, wins, losses, breakEven, winRate, avgHoldDays } = sold;
  // With `rated` at 0 there is no amount to add up, so the result is null and the tile gets no
  // value rather than a misleading zero.
  const money = (usd: number) => (rated > 0 ? formatConvertedPrice(usd, currency) : null);
  // Both are formatted up front because the costs line names the two together. It shows when their
  // sum is above zero, so fees of 0 with shipping of 4 still show both.
  const [fees, shipping] = [money(feesUsd), money(shippingUsd)];
  // A count of 0 leaves `false` in the list, which the filter removes. With noCost 2 and noRate 0
  // only the sentence about costs remains, and with both at 0 the note disappears.
  const lacking = [
    sold.noCost > 0 && text('missingCost', { count: sold.noCost }),
    sold.noRate > 0 && text('missingRate', { count: sold.noRate }),
  ].filter(Boolean);
  // The cards tile gives way only when nothing but sealed products was sold: 0 cards and 3 sealed
  // show the sealed tile alone, while 0 and 0 still show a zero for cards. The win rate is a
  // fraction, so 2 wins in 3 become 67%, and null leaves the tile without a value.
  return (
    <div className={styles.summary}>
      <div className={styles.tiles}>
        <StatTile label={text('sales')} value={formatLocaleNumber(sold.sales)} />
        {(sold.cardsSold > 0 || sold.sealedSold === 0) && (
          <StatTile label={text('cardsSold')} value={formatLocaleNumber(sold.cardsSold)} />
        )}
        {sold.sealedSold > 0 && (
          <StatTile label={text('sealedSold')} value={formatLocaleNumber(sold.sealedSold)} />
        )}
        <StatTile label={text('winRate')} value={winRate === null ? null : `${Math.round(winRate * 100)}%`} />
      </div>
      <div className={styles.tiles}>
        <StatTile label={text('revenue')} value={money(sold.revenueUsd)} />
        <StatTile label={text('net')} value={money(sold.netUsd)} />
        <StatTile label={text('profit')} value={signedMoney(sold.profitUsd, currency)} />
      </div>
      {profitSales > 0 && (
        <CustomText as="p" className={analyticsStyles.line}>
          {text('record', {
            wins: formatLocaleNumber(wins),
            losses: formatLocaleNumber(losses),
            even: formatLocaleNumber(breakEven),
          })}
        </CustomText>
      )}
      {avgHoldDays !== null && (
        <CustomText as="p" className={analyticsStyles.line}>
          {text('avgHold', { count: Math.round(avgHoldDays) })}
        </CustomText>
      )}
      {fees && shipping && feesUsd + shippingUsd > 0 && (
        <CustomText as="p" className={analyticsStyles.note}>
          {text('costs', { fees, shipping })}
        </CustomText>
      )}
      {lacking.length > 0 && (
        <CustomText as="p" className={analyticsStyles.note}>
          {lacking.join(' ')}
        </CustomText>
      )}
    </div>
  );
}

function Months({ sales, currency }: PartProps) {
  const { t, currentLanguage } = useTranslation();
  const now = useNow();
  // `now` is a dependency as well as an argument, so the months are worked out again when it moves
  // on, even if no sale has changed.
  const months = useMemo(() => salesByMonth(sales, now), [sales, now]);
  const bars = useMemo(
    () =>
      months.map(({ month, sales, revenueUsd, profitUsd }) => {
        // Here `sales` is the number of sales in the month and hides the array of the same name. A
        // month with 0 gets no text on its bar, but its spoken label still says the count, with a
        // dash for revenue or profit that has no amount.
        const count = formatLocaleNumber(sales);
        return {
          key: month,
          label: monthDigits(month),
          value: sales,
          valueText: sales > 0 ? count : null,
          a11yLabel: t('components.sale.stats.monthA11y', {
            month: longMonthName(month, currentLanguage),
            count,
            revenue: (revenueUsd === null ? null : formatConvertedPrice(revenueUsd, currency)) ?? '—',
            profit: signedMoney(profitUsd, currency) ?? '—',
          }),
        };
      }),
    [months, currency, t, currentLanguage],
  );
  // This must stay below the hooks, which have to run on every render. The tab has sales whenever
  // this part renders, so the card is left out when none of them counts towards a listed month;
  // the other parts still show them.
  if (months.every(({ sales }) => sales === 0)) return null;
  return (
    <SectionCard
      title={t('components.sale.stats.byMonth')}
      subtitle={t('components.sale.stats.byMonthSubtitle')}
    >
      <BarChart bars={bars} testID="sold-months" />
    </SectionCard>
  );
}

function Venues({ sales, currency }: PartProps) {
  const { t } = useTranslation();
  const venues = useMemo(() => salesByVenue(sales), [sales]);
  // The bar length is the venue's part of the number of sales, not of the revenue: 3 of 12 sales
  // give 0.25. Sales without a venue share one row under the key 'none'.
  return (
    <SectionCard title={t('components.sale.stats.byVenue')}>
      <RankedBars
        testID="sold-venues"
        rows={venues.map(({ venue, sales: count, rated, revenueUsd, profitUsd }) => {
          // Without a profit to show, the detail line falls back to the wording that has the count
          // alone.
          const profit = signedMoney(profitUsd, currency);
          return {
            key: venue ?? 'none',
            label: venue ? venueLabel(venue, t) : t('components.sale.stats.noVenue'),
            valueText: (rated > 0 && formatConvertedPrice(revenueUsd, currency)) || undefined,
            detail: profit
              ? t('components.sale.stats.venueDetailProfit', { count, profit })
              : t('components.sale.stats.venueDetail', { count }),
            share: count / sales.length,
          };
        })}
      />
    </SectionCard>
  );
}

/** The ids of the sold items that the catalogue has, each of them once. */
const idsOf = (sales: Sales) => [
  ...new Set(sales.filter(({ inCatalog }) => inCatalog).map(({ sale }) => sale.itemId)),
];

function BestAndWorst({ sales, currency, openCard }: PartProps & Pick<Props, 'openCard'>) {
  const { t } = useTranslation();
  const { best, worst } = useMemo(() => bestAndWorstSales(sales), [sales]);
  // The items of both lists are requested together, so one that appears in both is asked for once.
  // idsOf returns a new array on each render, hence the step through useStableIds.
  const { rows: items } = useItems(useStableIds(idsOf([...best, ...worst])));
  // An empty list yields `false`, which React renders as nothing, so no card with a bare title
  // appears.
  const card = (kind: 'best' | 'worst', shown: Sales) =>
    shown.length > 0 && (
      <SectionCard title={t(`components.sale.stats.${kind}`)}>
        <CardRows>
          {shown.map(({ sale, inCatalog, profitUsd }) => (
            <AnalyticsItemRow
              key={sale.clientId}
              item={items.get(sale.itemId)}
              missing={!inCatalog}
              valueText={signedMoney(profitUsd, currency)}
              secondaryText={t('components.sale.stats.soldFor', {
                amount: formatAmount(sale.soldPrice, sale.soldPriceCurrency),
              })}
              onPress={() => {
                // The position is looked up in the deduplicated ids, because the row's own index
                // can differ. If the rows hold items A, A, B, the ids are A, B, and pressing the
                // third row must open position 1.
                const ids = idsOf(shown);
                openCard(ids, ids.indexOf(sale.itemId));
              }}
            />
          ))}
        </CardRows>
      </SectionCard>
    );
  return (
    <>
      {card('best', best)}
      {card('worst', worst)}
    </>
  );
}
