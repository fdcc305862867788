/** Which chips and tabs an analysis offers, and the rows that are left once they are applied. */
import { useMemo, useState } from 'react';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { gradingOffered } from './grading';
import { readGrading, readProduct, writeGrading, writeProduct } from './preferences';
import {
  filterByGrading,
  filterByProduct,
  heldGradingOf,
  heldProductsOf,
  summarize,
  type AnalyticsSummary,
  type GradingFilter,
  type ProductFilter,
} from './scope';
import { useLatch } from './useLatch';

export interface ScopeFilters<Row extends AnalyticsRow = AnalyticsRow> {
  showProducts: boolean;
  showGrading: boolean;
  /** The filter that is applied: "all" while there is nothing to choose. */
  activeProduct: ProductFilter;
  activeGrading: GradingFilter;
  chooseProduct: (product: ProductFilter) => void;
  chooseGrading: (grading: GradingFilter) => void;
  scoped: readonly Row[];
  summary: AnalyticsSummary;
  gradingTabOffered: boolean;
}

/**
 * `ready` says that the rows are loaded. `keyBase` names whose rows they are and of which scope: while they load, chips
 * and tabs stay as they were when that scope was last seen.
 */
export function useScopeFilters<Row extends AnalyticsRow>(
  rows: readonly Row[],
  ready: boolean,
  keyBase?: string,
): ScopeFilters<Row> {
  const [product, setProduct] = useState(readProduct);
  const [grading, setGrading] = useState(readGrading);
  const keyOf = (...parts: string[]) => (keyBase === undefined ? null : [keyBase, ...parts].join('|'));

  const held = useMemo(() => ({ ...heldProductsOf(rows), bothGradings: heldGradingOf(rows).both }), [rows]);
  const hasBoth = held.cards && held.sealed;
  const showProducts = useLatch(keyOf('products'), ready ? hasBoth : null, false);
  const activeProduct = showProducts ? product : 'all';

  const onlyCards = activeProduct === 'cards' || (!showProducts && !held.sealed);
  const showGrading = useLatch(
    keyOf('grading', activeProduct),
    ready ? held.bothGradings && onlyCards : null,
    false,
  );
  const activeGrading = showGrading ? grading : 'all';

  const { scoped, summary, isGradable } = useMemo(() => {
    const scoped = filterByGrading(filterByProduct(rows, activeProduct), activeGrading);
    return { scoped, summary: summarize(scoped), isGradable: gradingOffered(scoped) };
  }, [rows, activeProduct, activeGrading]);
  const gradingTabOffered = useLatch(
    keyOf('gradingTab', activeProduct, activeGrading),
    ready ? isGradable : null,
    false,
  );

  const [choose] = useState(() => ({
    chooseProduct(chosen: ProductFilter) {
      setProduct(chosen);
      writeProduct(chosen);
    },
    chooseGrading(chosen: GradingFilter) {
      setGrading(chosen);
      writeGrading(chosen);
    },
  }));
  return {
    ...{ showProducts, showGrading, activeProduct, activeGrading, ...choose },
    ...{ scoped, summary, gradingTabOffered },
  };
}
