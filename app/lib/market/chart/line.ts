/** Where the points of a chart's line stand. */
import type { PricePoint } from './series';

interface ThinnedPoint {
  /** Its place in the whole list. */
  idx: number;
  y: number;
}

/** About `most` of the values: the ends, and the lowest and highest of each stretch between, so that peaks stay. */
export function downsampleLinePoints(values: readonly number[], most: number): ThinnedPoint[] {
  const all = values.map((y, idx) => ({ idx, y }));
  if (all.length <= most) return all;
  const buckets = Math.max(1, Math.floor((most - 2) / 2));
  const inner = all.slice(1, -1);
  const kept = [all[0]!];
  for (let bucket = 0; bucket < buckets; bucket++) {
    const start = Math.floor((bucket * inner.length) / buckets);
    const end = Math.floor(((bucket + 1) * inner.length) / buckets);
    if (start === end) continue;
    let low = inner[start]!;
    let high = low;
    for (const point of inner.slice(start, end)) {
      if (point.y < low.y) low = point;
      if (point.y > high.y) high = point;
    }
    if (low === high) kept.push(low);
    else kept.push(...(low.idx < high.idx ? [low, high] : [high, low]));
  }
  kept.push(all.at(-1)!);
  return kept;
}

/** From 0 at the first point to 1 at the last, by time. */
export function timeFractions(series: readonly PricePoint[]): number[] {
  const start = series[0]?.timestamp ?? 0;
  const span = (series.at(-1)?.timestamp ?? 0) - start;
  if (span > 0) return series.map(({ timestamp }) => (timestamp - start) / span);
  return series.map((_, index) => index / Math.max(1, series.length - 1));
}

/** The place of the ascending list's entry before the target; always one that has another after it. */
export function bracketIndex(ascending: readonly number[], target: number): number {
  let low = 0;
  let high = Math.max(0, ascending.length - 2);
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (ascending[middle]! <= target) low = middle;
    else high = middle - 1;
  }
  return low;
}

export function nearestIndex(ascending: readonly number[], target: number): number {
  const before = bracketIndex(ascending, target);
  const after = Math.min(before + 1, ascending.length - 1);
  return target - ascending[before]! <= ascending[after]! - target ? before : Math.max(0, after);
}
