/** Lists of what the user has. */
import { useCallback, useMemo, useState, type ComponentProps } from 'react';
import { AnalyticsItemRow } from '@app/components/analytics/sections';
import { tierLabel } from '@app/components/cards/gradeLabels';
import { candidateTexts } from '@app/lib/analytics/candidateTexts';
import { rankBuys } from '@app/lib/analytics/costs';
import { gradingCandidates } from '@app/lib/analytics/gradingCandidates';
import { topHoldings } from '@app/lib/analytics/holdings';
import { duplicateCards, unpricedCards } from '@app/lib/analytics/itemTotals';
import { readGradingCost } from '@app/lib/analytics/preferences';
import type { ItemId } from '@app/lib/catalog/regions';
import { toUsd, useFxVersion } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { useAppState } from '@app/store/useAppState';
import type { ListProps } from '.';
import { ItemList } from './ItemList';
import { useScopeRows } from './useScopeRows';

type Rows = readonly AnalyticsRow[];

interface Entry {
  itemId: ItemId;
  /** The key of the row, for lists that may contain an item more than once. */
  key?: string;
}

/**
 * What sets one list of copies apart from another: how its entries are found and what is written
 * beside them. `textsOf` may be a new function at each render, as it is called for rows and is no
 * dependency of the search.
 */
interface CopiesProps<Found extends Entry> extends ListProps {
  /** Selects the entries. Has to keep its identity, or thousands of rows would be searched at each render. */
  find: (rows: Rows) => readonly Found[];
  /** The texts of a row beside the card. */
  textsOf: (entry: Found) => ComponentProps<typeof AnalyticsItemRow>;
}

/**
 * Fetches the rows of the scope, searches them once per change of rows or `find`, and leaves
 * cutting and drawing to `ItemList`. The texts are spread after the item's own props, so they win
 * where both set the same one.
 */
function CopiesList<Found extends Entry>({ find, textsOf, ...props }: CopiesProps<Found>) {
  const source = useScopeRows(props);
  const entries = useMemo(() => find(source.rows), [find, source.rows]);
  return (
    <ItemList
      source={source}
      caption={props.caption}
      entries={entries}
      keyOf={({ key, itemId }) => key ?? String(itemId)}
      renderRow={(entry, item) => <AnalyticsItemRow {...item} {...textsOf(entry)} />}
    />
  );
}

/**
 * The wording and the user's currency that the lists below share.
 */
function useTexts() {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  return {
    ...{ t, currency },
    money: (usd: number) => formatConvertedPrice(usd, currency),
    copies: (qty: number) => t('screens:portfolioAnalytics.list.qty', { count: formatLocaleNumber(qty) }),
  };
}

export function HoldingsKindList(props: ListProps) {
  const { money, copies } = useTexts();
  // Anything other than `sealed`, even no product at all, is treated as cards.
  const product = props.product === 'sealed' ? 'sealed' : 'cards';
  // No limit here, since `ItemList` does the cutting and needs the full count for the footer. The
  // callback changes with the product only, which keeps the search from running at each render.
  const find = useCallback((rows: Rows) => topHoldings(rows, { product, limit: Infinity }), [product]);
  return (
    <CopiesList
      {...props}
      find={find}
      textsOf={({ grade, qty, valueUsd }) => ({
        grade,
        valueText: money(valueUsd),
        secondaryText: qty > 1 ? copies(qty) : null,
      })}
    />
  );
}

/**
 * `duplicateCards` is passed as it is, so its identity never changes. A value of 0 leaves the
 * price out instead of showing a price of zero.
 */
export function DuplicatesKindList(props: ListProps) {
  const { t, money } = useTexts();
  return (
    <CopiesList
      {...props}
      find={duplicateCards}
      textsOf={({ qty, valueUsd }) => ({
        valueText: valueUsd > 0 ? money(valueUsd) : null,
        secondaryText: t('screens:portfolioAnalytics.list.extras', { count: qty }),
      })}
    />
  );
}

/**
 * These cards have no price to show, so the number of copies is the only text.
 */
export function UnpricedKindList(props: ListProps) {
  const { copies } = useTexts();
  return (
    <CopiesList {...props} find={unpricedCards} textsOf={({ qty }) => ({ secondaryText: copies(qty) })} />
  );
}

export function BuysKindList(props: ListProps) {
  const { t, money } = useTexts();
  return (
    <CopiesList
      {...props}
      find={rankBuys}
      textsOf={({ returnPct, costUsd, valueUsd }) => {
        // The line with what was paid needs both amounts; if either comes back empty, the row
        // shows just the return, with one decimal.
        const [cost, value] = [money(costUsd), money(valueUsd)];
        return {
          valueText: formatPct(returnPct, 1),
          secondaryText: cost && value ? t('screens:portfolioAnalytics.buys.paid', { cost, value }) : null,
        };
      }}
    />
  );
}

/**
 * The candidates depend on the target grade and on the cost of grading in dollars, so a change to
 * either searches the rows again.
 */
export function GradeCandidatesKindList(props: ListProps) {
  const { t, currency } = useTexts();
  const { target } = props;
  // Passed without being called, so that React reads the stored cost once, when the list opens. A
  // cost changed later is not seen until the list is opened again.
  const [cost] = useState(readGradingCost);
  // Renders again when exchange rates have arrived.
  useFxVersion();
  // Computed at each render, so a new exchange rate gives a new amount, and with it a new `find`
  // and a new ranking. Without a stored cost the missing value itself is passed on, and nothing is
  // converted.
  const costUsd = cost && toUsd(cost.amount, cost.currency);
  const find = useCallback(
    (rows: Rows) => gradingCandidates(rows, target, costUsd).candidates,
    [target, costUsd],
  );
  const grade = tierLabel(t, target);
  return (
    <CopiesList
      {...props}
      find={find}
      textsOf={(candidate) => candidateTexts(t, candidate, grade, currency)}
    />
  );
}
