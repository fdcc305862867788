/*
 * Draws up to two rows of chips, one for the kind of product and one for grading. It holds no
 * state: which rows appear, what is active and what a press does come from the scope filters that
 * the caller passes in. With both flags off nothing is rendered.
 */
import { useTranslation } from '@app/lib/i18n';
import { GRADING_FILTERS, PRODUCT_FILTERS } from '@app/lib/analytics/scope';
import type { ScopeFilters } from '@app/lib/analytics/useScopeFilters';
import { ChipRow } from './ChipRow';

/**
 * The grading row looks up its labels here by filter, so a value added to GRADING_FILTERS needs an
 * entry too.
 */
const GRADING_LABELS = {
  all: 'common.all',
  ungraded: 'components.grading.series.ungraded',
  graded: 'components.grading.filter.graded',
} as const;

/**
 * Picked from the hook's own type, so that the names and value types can't drift apart.
 */
type Props = Pick<
  ScopeFilters,
  'showProducts' | 'showGrading' | 'activeProduct' | 'activeGrading' | 'chooseProduct' | 'chooseGrading'
>;

/** Cards or sealed products, graded or not: only where the user has both. */
export function ProductGradingChips({
  showProducts,
  showGrading,
  activeProduct,
  activeGrading,
  chooseProduct,
  chooseGrading,
}: Props) {
  const { t } = useTranslation();
  return (
    <>
      {showProducts && (
        <ChipRow
          testID="product-chips"
          a11yLabel={t('screens:portfolioAnalytics.allocation.dimension.product')}
          options={PRODUCT_FILTERS.map((filter) => ({
            value: filter,
            label: t(filter === 'all' ? 'common.all' : `components.market.filter.${filter}`),
          }))}
          value={activeProduct}
          onChange={chooseProduct}
        />
      )}
      {showGrading && (
        <ChipRow
          testID="grading-chips"
          a11yLabel={t('components.grading.filter.title')}
          options={GRADING_FILTERS.map((filter) => ({
            value: filter,
            label: t(`${GRADING_LABELS[filter]}`),
          }))}
          value={activeGrading}
          onChange={chooseGrading}
        />
      )}
    </>
  );
}
