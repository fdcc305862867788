/** The definition of a moving price, shared by the query that finds movers and the screens that show them. */

export type MoverDirection = 'gainers' | 'losers';

/** In the order in which users choose from them. */
export const PRICE_BANDS = ['any', 'under50', '50to250', 'over250'] as const;
export type PriceBand = (typeof PRICE_BANDS)[number];

/** US dollars; the upper bound lies outside. */
interface PriceBounds {
  min: number;
  max: number | null;
}

const BOUNDS: Readonly<Record<string, PriceBounds>> = {
  under50: { min: 10, max: 50 },
  '50to250': { min: 50, max: 250 },
  over250: { min: 250, max: null },
};

export const bandBounds = (band: string): PriceBounds | null =>
  Object.hasOwn(BOUNDS, band) ? BOUNDS[band]! : null;

/** A jump of the last days, or a climb that has gone on for months. */
export type MoveType = 'sudden' | 'sustained';

/** The smallest move in percent in each window of a sustained one. */
export const SUSTAINED_MIN_PCT = 1;
/** The smallest move of the last week in percent, which must also be this many times that of three months. */
export const SUDDEN_MIN_PCT = 15;
export const SUDDEN_RATIO = 3;

/** SQL expressions of the change in percent over each window. */
interface MoveColumns {
  c7: string;
  c30: string;
  c3m: string;
}

/** The condition under which an item moved in this way. */
export function moveTypeSql(direction: MoverDirection, type: MoveType, columns: MoveColumns): string {
  const along = (column: string) => (direction === 'losers' ? `-(${column})` : column);
  const { c7, c30, c3m } = columns;
  const sudden = `${along(c7)} >= ${SUDDEN_MIN_PCT} AND ${SUDDEN_RATIO} * ${along(c3m)} < ${along(c7)}`;
  if (type === 'sudden') return `${c7} IS NOT NULL AND ${c3m} IS NOT NULL AND ${sudden}`;
  const all = [c7, c3m, c30].map((column) => `${column} IS NOT NULL`);
  const steady = [c7, c30, c3m].map((column) => `${along(column)} >= ${SUSTAINED_MIN_PCT}`);
  return [...all, ...steady, `NOT (${sudden})`].join(' AND ');
}
