/** How many bars a dimension had when it was last seen, so that nothing jumps when its names have loaded. */
import { breakdown, NO_SETS, type AnalyticsDimension } from '@app/lib/analytics/allocation';
import type { AnalyticsRow } from '@app/lib/userData/joins';

interface AllocationShape {
  rows: number;
  /** Whether more of them could be shown. */
  toggle: boolean;
}

const shapes = new Map<string, AllocationShape>();

export const rememberedShape = (key: string): AllocationShape | undefined => shapes.get(key);

export const rememberShape = (key: string, shape: AllocationShape): void => void shapes.set(key, shape);

/** To be called when another user signs in. */
export const resetAllocationShapes = (): void => shapes.clear();

export function estimatedShape(
  rows: readonly AnalyticsRow[],
  dimension: AnalyticsDimension,
  limit: number,
): AllocationShape {
  const count =
    dimension === 'printing'
      ? breakdown(rows, dimension, NO_SETS).length
      : new Set(rows.map(({ setId }) => setId)).size;
  if (dimension === 'year') return { rows: count, toggle: false };
  const isLong = count > limit;
  return { rows: Math.min(count, limit) + Number(isLong), toggle: isLong };
}
