/*
 * Shows the most valuable holdings of one kind, cards or sealed products, with a toggle when the
 * user has both. Both kinds are ranked in advance, so switching only picks another ready list. The
 * kind really shown is derived from the choice and from what is held, and the rows, the toggle and
 * the link to the full list follow it.
 */
import { useMemo, useState } from 'react';
import { AnalyticsItemRow, SectionCard } from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { topHoldings, type HoldingProduct } from '@app/lib/analytics/holdings';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useItemRows } from './useItemRows';

type Props = Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openList' | 'openCard'>;

const PRODUCTS = ['cards', 'sealed'] as const;
/**
 * Applies to each kind separately, not to the two together.
 */
const SHOWN = 5;

/** The user's most valuable items. */
export function TopHoldingsSection({ rows, currency, openList, openCard }: Props) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<HoldingProduct>('cards');
  // Asks for one more than is shown, which tells whether there are more.
  const held = useMemo(() => {
    const top = (product: HoldingProduct) => topHoldings(rows, { product, limit: SHOWN + 1 });
    return { cards: top('cards'), sealed: top('sealed') };
  }, [rows]);
  const other = chosen === 'cards' ? 'sealed' : 'cards';
  // An empty choice gives way to the other kind: with no cards and 3 sealed products, "cards"
  // turns into "sealed". If both are empty, the choice stays and nothing is rendered. The state is
  // left alone, so the choice returns with its items.
  const product = held[chosen].length || !held[other].length ? chosen : other;
  const shown = held[product].slice(0, SHOWN);
  // Covers the shown rows of both kinds, so the items of the other kind are already requested
  // before the toggle is used.
  const itemRow = useItemRows(
    rows,
    PRODUCTS.flatMap((kind) => held[kind].slice(0, SHOWN)),
    openCard,
  );
  if (!shown.length) return null;

  // With exactly 5 held this is false and there is no link; a sixth makes it true, though it is
  // never displayed.
  const hasMore = held[product].length > SHOWN;
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.topHoldings.title')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={hasMore ? () => openList({ kind: 'topHoldings', product }) : undefined}
    >
      {held.cards.length > 0 && held.sealed.length > 0 && (
        <ToggleButtonGroup
          accessibilityLabel={t('components.filterCardsModal.product')}
          options={PRODUCTS.map((value) => ({ value, label: t(`components.market.filter.${value}`) }))}
          value={product}
          onChange={(value) => value && setChosen(value)}
          small
          fullWidth
        />
      )}
      <CardRows>
        {shown.map(({ key, itemId, grade, qty, valueUsd }) => (
          <AnalyticsItemRow
            key={key}
            {...itemRow(itemId, shown)}
            grade={grade}
            valueText={formatConvertedPrice(valueUsd, currency)}
            secondaryText={
              qty > 1 ? t('screens:portfolioAnalytics.list.qty', { count: formatLocaleNumber(qty) }) : null
            }
          />
        ))}
      </CardRows>
    </SectionCard>
  );
}
