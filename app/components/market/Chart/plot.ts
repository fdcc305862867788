/** Where everything on a chart stands. */
import {
  bracketIndex,
  downsampleLinePoints,
  nearestIndex,
  smoothLine,
  timeFractions,
  type ChartPoint,
  type PricePoint,
} from '@app/lib/market/chart';

export const CHART_HEIGHT = 160;
/** How far above and below the plot a finger can begin to scrub. */
export const GESTURE_VPAD = 12;
export const AXIS_ROW_HEIGHT = 14;
export const AXIS_ROW_MARGIN = 4;
export const LINE_SMOOTH_DP = 7;

/** The full height of a chart, also for the placeholders in its place. */
export const chartBoxHeight = (height = CHART_HEIGHT): number =>
  height + 2 * GESTURE_VPAD + AXIS_ROW_HEIGHT + AXIS_ROW_MARGIN;

const LINE_MARGIN = 8;
const PIXELS_A_POINT = 3;

/** In whatever currency: what changes by less than a cent hasn't changed, and sums are never quite exact. */
const LEAST_RANGE = 0.01;

/** The highest value lies `margin` below the top, the lowest, and so every value of a level line, above the bottom. */
export function heightScale(values: readonly number[], height: number, margin: number) {
  let lowest = Infinity;
  let highest = -Infinity;
  for (const value of values) {
    lowest = Math.min(lowest, value);
    highest = Math.max(highest, value);
  }
  const range = Math.max(highest - lowest, LEAST_RANGE);
  return {
    lowest,
    highest,
    yOf: (value: number) => margin + (1 - (value - lowest) / range) * (height - 2 * margin),
  };
}

export interface Plot {
  width: number;
  /** Smoothed, as it is drawn. */
  line: readonly ChartPoint[];
  highest: { value: number; y: number };
  /** Null on a level line. */
  lowest: { value: number; y: number } | null;
  end: ChartPoint;
  /** The point that is nearest in time to a place on the chart. */
  nearest(x: number): number;
  /** How high the line is there. */
  heightAt(x: number): number;
}

/** Null where there is nothing to draw a line through, or no room yet. */
export function plotOf(series: readonly PricePoint[], width: number, height: number): Plot | null {
  if (series.length < 2 || width <= 0) return null;
  const values = series.map(({ value }) => value);
  const { lowest, highest, yOf } = heightScale(values, height, LINE_MARGIN);
  const fractions = timeFractions(series);
  const kept = downsampleLinePoints(values, Math.max(2, Math.floor(width / PIXELS_A_POINT)));
  const line = smoothLine(
    kept.map(({ idx, y }) => ({ x: fractions[idx]! * width, y: yOf(y) })),
    LINE_SMOOTH_DP,
  );
  const xs = line.map(({ x }) => x);
  return {
    width,
    line,
    highest: { value: highest, y: yOf(highest) },
    lowest: highest - lowest < LEAST_RANGE ? null : { value: lowest, y: yOf(lowest) },
    end: { x: width, y: yOf(values.at(-1)!) },
    nearest: (x) => nearestIndex(fractions, x / width),
    heightAt(x) {
      const before = bracketIndex(xs, x);
      const [from, to] = [line[before]!, line[before + 1]!];
      const part = to.x > from.x ? (x - from.x) / (to.x - from.x) : 1;
      return from.y + (to.y - from.y) * Math.min(1, Math.max(0, part));
    },
  };
}
