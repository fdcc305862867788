/** Lists of what the user has. */
import { useMemo, useState } from 'react';
import { AnalyticsItemRow } from '@app/components/analytics/sections';
import { tierLabel } from '@app/components/cards/gradeLabels';
import { candidateTexts } from '@app/lib/analytics/candidateTexts';
import { rankBuys } from '@app/lib/analytics/costs';
import { gradingCandidates } from '@app/lib/analytics/gradingCandidates';
import { topHoldings } from '@app/lib/analytics/holdings';
import { duplicateCards, unpricedCards } from '@app/lib/analytics/itemTotals';
import { readGradingCost } from '@app/lib/analytics/preferences';
import { toUsd, useFxVersion } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { useAppState } from '@app/store/useAppState';
import type { ListProps } from '.';
import { ItemList } from './ItemList';
import { useScopeRows } from './useScopeRows';

function useTexts() {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  return {
    ...{ t, currency },
    money: (usd: number) => formatConvertedPrice(usd, currency),
    copies: (qty: number) => t('screens:portfolioAnalytics.list.qty', { count: formatLocaleNumber(qty) }),
  };
}

const byItem = ({ itemId }: { itemId: number }) => String(itemId);
const byKey = ({ key }: { key: string }) => key;

export function HoldingsList(props: ListProps) {
  const source = useScopeRows(props);
  const { money, copies } = useTexts();
  const product = props.product === 'sealed' ? 'sealed' : 'cards';
  const holdings = useMemo(
    () => topHoldings(source.rows, { product, limit: Infinity }),
    [source.rows, product],
  );
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={holdings}
      keyOf={byKey}
      renderRow={({ grade, qty, valueUsd }, item) => (
        <AnalyticsItemRow
          {...item}
          grade={grade}
          valueText={money(valueUsd)}
          secondaryText={qty > 1 ? copies(qty) : null}
        />
      )}
    />
  );
}

export function DuplicatesList(props: ListProps) {
  const source = useScopeRows(props);
  const { t, money } = useTexts();
  const cards = useMemo(() => duplicateCards(source.rows), [source.rows]);
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={cards}
      keyOf={byItem}
      renderRow={({ qty, valueUsd }, item) => (
        <AnalyticsItemRow
          {...item}
          valueText={valueUsd > 0 ? money(valueUsd) : null}
          secondaryText={t('screens:portfolioAnalytics.list.extras', { count: qty })}
        />
      )}
    />
  );
}

export function UnpricedList(props: ListProps) {
  const source = useScopeRows(props);
  const { copies } = useTexts();
  const cards = useMemo(() => unpricedCards(source.rows), [source.rows]);
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={cards}
      keyOf={byItem}
      renderRow={({ qty }, item) => <AnalyticsItemRow {...item} secondaryText={copies(qty)} />}
    />
  );
}

export function BuysList(props: ListProps) {
  const source = useScopeRows(props);
  const { t, money } = useTexts();
  const buys = useMemo(() => rankBuys(source.rows), [source.rows]);
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={buys}
      keyOf={byKey}
      renderRow={({ returnPct, costUsd, valueUsd }, item) => {
        const [cost, value] = [money(costUsd), money(valueUsd)];
        return (
          <AnalyticsItemRow
            {...item}
            valueText={formatPct(returnPct, 1)}
            secondaryText={cost && value ? t('screens:portfolioAnalytics.buys.paid', { cost, value }) : null}
          />
        );
      }}
    />
  );
}

export function CandidatesList(props: ListProps) {
  const source = useScopeRows(props);
  const { t, currency } = useTexts();
  const { target } = props;
  const [cost] = useState(readGradingCost);
  // Asks for another drawing when exchange rates have come.
  useFxVersion();
  const costUsd = cost && toUsd(cost.amount, cost.currency);
  const candidates = useMemo(
    () => gradingCandidates(source.rows, target, costUsd).candidates,
    [source.rows, target, costUsd],
  );
  const grade = tierLabel(t, target);
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={candidates}
      keyOf={byKey}
      renderRow={(candidate, item) => (
        <AnalyticsItemRow {...item} {...candidateTexts(t, candidate, grade, currency)} />
      )}
    />
  );
}
