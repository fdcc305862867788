/** Which sets to finish next, and what a row says of one. */
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, type Translate } from '@app/lib/i18n';
import type { SetCompletionRow } from '@app/lib/userData/joins';
import type { SetOrder } from './types';

/**
 * An empty set gives 0 instead of NaN, and the cap keeps the share within 1 should `owned` exceed
 * `total`.
 */
const ratioOf = ({ owned, total }: SetCompletionRow) => (total > 0 ? Math.min(1, owned / total) : 0);
const isComplete = ({ missing, total }: SetCompletionRow) => missing === 0 && total > 0;

type Order = (a: SetCompletionRow, b: SetCompletionRow) => number;

const closest: Order = (a, b) => ratioOf(b) - ratioOf(a);
const cheapest: Order = (a, b) => a.costToCompleteUsd - b.costToCompleteUsd;

/**
 * Each order falls back on the other for ties: of two sets that are half complete, the one for 30
 * comes before the one for 40, also under `closest`.
 */
const ORDERS: Readonly<Record<SetOrder, Order>> = {
  closest: (a, b) => closest(a, b) || cheapest(a, b),
  // A card without a price could cost anything.
  cheapest: (a, b) =>
    Number(a.missingUnpriced > 0) - Number(b.missingUnpriced > 0) || cheapest(a, b) || closest(a, b),
};

/**
 * Works on a copy, so the caller's array keeps its order. Complete sets go last before the chosen
 * order is even asked; otherwise their ratio of 1 or cost of 0 would put them first. The id makes
 * the result independent of the input's order.
 */
export const sortSets = (sets: readonly SetCompletionRow[], sort: SetOrder): SetCompletionRow[] =>
  sets.toSorted(
    (a, b) => Number(isComplete(a)) - Number(isComplete(b)) || ORDERS[sort](a, b) || a.setId - b.setId,
  );

export interface SetRow {
  key: string;
  label: string;
  /**
   * Left out when cards are missing and none of them has a price.
   */
  valueText?: string;
  detail: string;
  /** From 0 to 1. */
  share: number;
  complete: boolean;
  /** Whether it says what the missing cards cost. */
  hasCost: boolean;
}

export function setRow(
  set: SetCompletionRow,
  name: string | null,
  currency: DisplayCurrency,
  t: Translate,
): SetRow {
  const { setId, owned, total, missing, missingUnpriced, costToCompleteUsd } = set;
  const complete = missing === 0;
  // Null unless at least one missing card has a price: with 3 missing and 3 unpriced, an amount
  // would pass off an unknown cost as a known one. A complete set gets null too, as 0 > 0 is
  // false.
  const amount = missing > missingUnpriced ? formatConvertedPrice(costToCompleteUsd, currency) : null;
  const progress = t('screens:portfolioAnalytics.completion.progress', {
    owned: formatLocaleNumber(owned),
    total: formatLocaleNumber(total),
  });
  return {
    key: String(setId),
    label: name || t('screens:portfolioAnalytics.allocation.bucket.unknown'),
    valueText: complete
      ? t('screens:portfolioAnalytics.completion.complete')
      : amount === null
        ? undefined
        : t('screens:portfolioAnalytics.completion.cost', { amount }),
    detail:
      missingUnpriced > 0
        ? `${progress} · ${t('screens:portfolioAnalytics.completion.unpriced', { count: missingUnpriced })}`
        : progress,
    share: ratioOf(set),
    complete,
    hasCost: amount !== null,
  };
}
