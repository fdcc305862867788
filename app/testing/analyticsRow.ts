/*
 * Builds a complete analytics row for tests out of the few fields a test names, with fixed
 * defaults for the others.
 */
import type { AnalyticsRow } from '@app/lib/userData/joins';

const UNMOVED = { '7d': null, '30d': null, '3m': null, '6m': null, '1yr': null };

/** Copies of an English card. Their value follows from price and quantity, and a grade makes them graded. */
export function analyticsRow({
  pct,
  ...fields
}: Omit<Partial<AnalyticsRow>, 'pct'> & { pct?: Partial<AnalyticsRow['pct']> }): AnalyticsRow {
  const { unitUsd = null, qty = 1, grade = null } = fields;
  // With unitUsd 2 and qty 3, valueUsd is 6 and basis 'market'. Named fields replace the derived
  // ones; unitUsd, qty and grade come again after the spread, so that an explicit undefined
  // doesn't undo their defaults.
  return {
    listId: '1',
    itemId: 1,
    inCatalog: true,
    categoryId: 3,
    productType: 1,
    hasPrintings: true,
    setId: 1,
    rarityBucket: 'C',
    types: [],
    supertype: 'Pokémon',
    species: [],
    artist: null,
    headlineUsd: unitUsd,
    variant: 'n',
    condition: null,
    grader: grade && grade.company,
    gradedTiersJson: null,
    valueUsd: qty * (unitUsd ?? 0),
    costUsd: null,
    nmUnitUsd: null,
    basis: unitUsd === null ? 'none' : grade ? 'graded' : 'market',
    ...fields,
    unitUsd,
    qty,
    grade,
    pct: { ...UNMOVED, ...pct },
  };
}
