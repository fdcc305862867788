/** Which of the user's rows an analysis looks at, and what they come to. */
import { REGION_CATEGORY, REGIONS, isSealed, type Region } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';

export const PRODUCT_FILTERS = ['all', 'cards', 'sealed'] as const;
export type ProductFilter = (typeof PRODUCT_FILTERS)[number];

export const GRADING_FILTERS = ['all', 'ungraded', 'graded'] as const;
export type GradingFilter = (typeof GRADING_FILTERS)[number];

export interface AnalyticsSummary {
  valueUsd: number;
  /** Copies; sealed products count apart. */
  cards: number;
  unique: number;
  sealed: number;
  /** The average price of the cards that have one; null without any. */
  avgUsd: number | null;
  /** Cards without a price. */
  unpricedQty: number;
  /** How much of the value, from 0 to 1, the user has set by hand. */
  fixedShare: number;
  /** How much more the copies would be worth if all were near mint. */
  conditionDiscountUsd: number;
}

/** Generic, so that a watchlist's rows keep their additional fields when they are filtered. */
type Rows<Row extends AnalyticsRow = AnalyticsRow> = readonly Row[];

const isCard = (row: AnalyticsRow) => !isSealed(row);

export function heldRegionsOf(rows: Rows): Region[] {
  const held = new Set(rows.map(({ inCatalog, categoryId }) => (inCatalog ? categoryId : null)));
  return REGIONS.filter((region) => held.has(REGION_CATEGORY[region]));
}

export const heldProductsOf = (rows: Rows) => ({ cards: rows.some(isCard), sealed: rows.some(isSealed) });

export function heldGradingOf(rows: Rows) {
  const graded = rows.some((row) => isCard(row) && row.grader !== null);
  const ungraded = rows.some((row) => isCard(row) && row.grader === null);
  return { graded, ungraded, both: graded && ungraded };
}

export const filterByRegion = <Row extends AnalyticsRow>(
  rows: Rows<Row>,
  region: Region | null,
): Rows<Row> =>
  region === null ? rows : rows.filter(({ categoryId }) => categoryId === REGION_CATEGORY[region]);

export const filterByProduct = <Row extends AnalyticsRow>(
  rows: Rows<Row>,
  filter: ProductFilter,
): Rows<Row> => (filter === 'all' ? rows : rows.filter((row) => isSealed(row) === (filter === 'sealed')));

/** A sealed product is neither graded nor ungraded. */
export const filterByGrading = <Row extends AnalyticsRow>(
  rows: Rows<Row>,
  filter: GradingFilter,
): Rows<Row> =>
  filter === 'all'
    ? rows
    : rows.filter((row) => isCard(row) && (row.grader !== null) === (filter === 'graded'));

export const cardCoverage = (rows: Rows) => ({
  hasCards: rows.some(isCard),
  anyCardInCatalog: rows.some((row) => isCard(row) && row.inCatalog),
});

export function summarize(rows: Rows): AnalyticsSummary {
  let [valueUsd, cards, sealed, unpricedQty, conditionDiscountUsd] = [0, 0, 0, 0, 0];
  let [cardValue, pricedCards, fixedValue] = [0, 0, 0];
  const items = new Set<number>();
  for (const row of rows) {
    const { qty, unitUsd, nmUnitUsd } = row;
    const single = isCard(row);
    if (single) {
      cards += qty;
      items.add(row.itemId);
    } else sealed += qty;

    if (unitUsd === null) {
      if (single) unpricedQty += qty;
      continue;
    }
    valueUsd += row.valueUsd;
    if (single) {
      cardValue += row.valueUsd;
      pricedCards += qty;
    }
    if (row.basis === 'fixed') fixedValue += row.valueUsd;
    if (row.basis === 'condition' && nmUnitUsd !== null)
      conditionDiscountUsd += qty * Math.max(0, nmUnitUsd - unitUsd);
  }
  return {
    valueUsd,
    cards,
    unique: items.size,
    sealed,
    avgUsd: pricedCards > 0 ? cardValue / pricedCards : null,
    unpricedQty,
    fixedShare: valueUsd > 0 ? fixedValue / valueUsd : 0,
    conditionDiscountUsd,
  };
}
