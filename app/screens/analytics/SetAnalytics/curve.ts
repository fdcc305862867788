/** Where the curve of what completing a set costs runs. */
import type { CurveMark, CurvePoint } from '@app/lib/analytics/setProgress';
import type { ChartPoint } from '@app/lib/market/chart';

/** Above and below the line, for the marks on it. */
export const CURVE_INSET = 6;

interface CurveGeometry {
  line: ChartPoint[];
  marks: ChartPoint[];
}

/** From what the user has, on the left, to the whole set. Null where there is nothing to draw. */
export function curveGeometry(
  points: readonly CurvePoint[],
  marks: readonly CurveMark[],
  width: number,
  height: number,
): CurveGeometry | null {
  const start = points[0]?.share ?? 1;
  const highest = points.at(-1)?.spentUsd ?? 0;
  if (width <= 0 || points.length < 2 || start >= 1 || highest <= 0) return null;
  const place = ({ share, spentUsd }: CurvePoint): ChartPoint => ({
    x: ((share - start) / (1 - start)) * width,
    y: CURVE_INSET + (1 - spentUsd / highest) * (height - 2 * CURVE_INSET),
  });
  return { line: points.map(place), marks: marks.map(place) };
}
