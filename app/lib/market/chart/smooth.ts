/**
 * Smooths the lines of charts: evenly sampled, without jitter, and with curves that never leave the range of their
 * data.
 */

/** Pixels; y grows downwards. */
export interface ChartPoint {
  x: number;
  y: number;
}

/** A cubic curve from the end of the one before it. */
interface Bezier {
  c1: ChartPoint;
  c2: ChartPoint;
  to: ChartPoint;
}

/** One sample every so many pixels. */
export const SMOOTH_STEP_PX = 3;

const slope = (from: ChartPoint, to: ChartPoint) => (to.x > from.x ? (to.y - from.y) / (to.x - from.x) : 0);

/** A slope for each point. A peak is level, and no slope is steeper than twice the gentler one beside it. */
export function monotoneTangents(points: readonly ChartPoint[]): number[] {
  if (points.length < 2) return points.map(() => 0);
  const slopes = points.slice(1).map((point, index) => slope(points[index]!, point));
  if (points.length === 2) return [slopes[0]!, slopes[0]!];
  const widthOf = (segment: number) => points[segment + 1]!.x - points[segment]!.x;

  const tangents = points.map((_, index) => {
    const before = slopes[index - 1];
    const after = slopes[index];
    if (before === undefined || after === undefined) return 0;
    const [left, right] = [widthOf(index - 1), widthOf(index)];
    const between = left + right > 0 ? (before * right + after * left) / (left + right) : 0;
    const limit = Math.min(Math.abs(before), Math.abs(after), Math.abs(between) / 2);
    return (Math.sign(before) + Math.sign(after)) * limit || 0;
  });
  const atEnd = (segment: number, next: number) =>
    widthOf(segment) > 0 ? (3 * slopes[segment]! - next) / 2 : next;
  tangents[0] = atEnd(0, tangents[1]!);
  tangents[points.length - 1] = atEnd(slopes.length - 1, tangents.at(-2)!);
  return tangents;
}

export function monotoneBeziers(points: readonly ChartPoint[]): Bezier[] {
  const tangents = monotoneTangents(points);
  return points.slice(1).map((to, index) => {
    const from = points[index]!;
    const third = (to.x - from.x) / 3;
    return {
      c1: { x: from.x + third, y: from.y + tangents[index]! * third },
      c2: { x: to.x - third, y: to.y - tangents[index + 1]! * third },
      to,
    };
  });
}

/**
 * Samples the line evenly and blurs it over `width` pixels. It still begins and ends where the data does, and a peak is
 * lowered, never raised.
 */
export function smoothLine(
  points: readonly ChartPoint[],
  width: number,
  step = SMOOTH_STEP_PX,
): ChartPoint[] {
  const start = points[0]?.x ?? 0;
  const span = (points.at(-1)?.x ?? 0) - start;
  if (points.length < 3 || span <= 0) return [...points];
  const count = Math.max(2, Math.ceil(span / step) + 1);
  const spacing = span / (count - 1);
  const samples = sample(points, count, spacing);
  const heights = blur(
    samples.map(({ y }) => y),
    width / spacing,
  );
  const all = points.map(({ y }) => y);
  const lowest = Math.min(...all);
  const highest = Math.max(...all);
  return samples.map(({ x, y }, index) => {
    const isEnd = index === 0 || index === count - 1;
    return { x, y: isEnd ? y : Math.min(highest, Math.max(lowest, heights[index]!)) };
  });
}

function sample(points: readonly ChartPoint[], count: number, spacing: number): ChartPoint[] {
  let segment = 0;
  return Array.from({ length: count }, (_, index) => {
    const x = index === count - 1 ? points.at(-1)!.x : points[0]!.x + index * spacing;
    while (segment < points.length - 2 && points[segment + 1]!.x <= x) segment++;
    const [from, to] = [points[segment]!, points[segment + 1]!];
    const part = to.x > from.x ? Math.min(1, Math.max(0, (x - from.x) / (to.x - from.x))) : 1;
    return { x, y: from.y + (to.y - from.y) * part };
  });
}

/** A Gaussian blur. Beyond its ends the line is continued with the same slope, so that they keep their slope. */
function blur(values: readonly number[], deviation: number): readonly number[] {
  if (!(deviation > 0)) return values;
  const last = values.length - 1;
  const reach = Math.min(last, Math.ceil(3 * deviation));
  const weights = Array.from({ length: reach + 1 }, (_, away) =>
    Math.exp(-(away ** 2) / (2 * deviation ** 2)),
  );
  const at = (index: number) =>
    index < 0
      ? 2 * values[0]! - values[-index]!
      : index > last
        ? 2 * values[last]! - values[2 * last - index]!
        : values[index]!;
  const total = weights.reduce((sum, weight, away) => sum + weight * (away === 0 ? 1 : 2), 0);
  return values.map((value, index) => {
    let sum = value;
    for (let away = 1; away <= reach; away++) sum += weights[away]! * (at(index - away) + at(index + away));
    return sum / total;
  });
}
