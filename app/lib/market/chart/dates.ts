/** The dates along a chart. */
import type { PricePoint } from './series';
import { DAY_MS } from './timeframes';

export type AxisDateStyle = 'monthDay' | 'monthDayYear' | 'monthYear';

const STYLES: Readonly<Record<AxisDateStyle, Intl.DateTimeFormatOptions>> = {
  monthDay: { month: 'short', day: 'numeric' },
  monthDayYear: { month: 'short', day: 'numeric', year: 'numeric' },
  monthYear: { month: 'short', year: 'numeric' },
};
/** The part of an ISO date that says the same. */
const ISO_PARTS: Readonly<Record<AxisDateStyle, [from: number, to: number]>> = {
  monthDay: [5, 10],
  monthDayYear: [0, 10],
  monthYear: [0, 7],
};

// Making a formatter costs far more than using it.
const formatters = new Map<string, Intl.DateTimeFormat>();

export function formatAxisDate(time: number, language: string, style: AxisDateStyle = 'monthDay'): string {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return '';
  try {
    const key = `${language} ${style}`;
    let formatter = formatters.get(key);
    if (!formatter) formatters.set(key, (formatter = new Intl.DateTimeFormat(language, STYLES[style])));
    return formatter.format(date);
  } catch {
    return date.toISOString().slice(...ISO_PARTS[style]);
  }
}

/**
 * Puts the values of days where they are called by their dates on this device, at noon: they come for midnight in UTC,
 * which is another day in many places. A day that has yet to begin here counts as today.
 */
export const onLocalDays = (series: readonly PricePoint[], now = Date.now()): PricePoint[] =>
  series.map((point) => {
    if (point.timestamp >= now) return point;
    const day = new Date(point.timestamp);
    const noon = new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate(), 12).getTime();
    return { ...point, timestamp: Math.min(noon, now) };
  });

const yearOf = (time: number) => new Date(time).getFullYear();

/** A day of another year than the chart's last says so. */
export const pointDateStyle = (time: number, last: number): AxisDateStyle =>
  yearOf(time) === yearOf(last) ? 'monthDay' : 'monthDayYear';

const LONG_AXIS_MS = 366 * DAY_MS;

/** One label a place; null where it would only repeat another. */
export function axisDateLabels(
  series: readonly PricePoint[],
  fractions: readonly number[],
  format: (time: number, style: AxisDateStyle) => string,
): (string | null)[] {
  if (series.length < 2) return fractions.map(() => null);
  const start = series[0]!.timestamp;
  const end = series.at(-1)!.timestamp;
  const isLong = end - start > LONG_AXIS_MS;
  const timeAt = (fraction: number) => start + fraction * (end - start);
  const labels = fractions.map((fraction) => format(timeAt(fraction), isLong ? 'monthYear' : 'monthDay'));
  const withYears = !isLong && yearOf(start) !== yearOf(end);

  const last = labels.length - 1;
  let kept = labels[0];
  return labels.map((label, place) => {
    if (place === 0 || place === last)
      return withYears ? format(timeAt(fractions[place]!), 'monthDayYear') : label;
    if (label === kept || label === labels[last]) return null;
    return (kept = label);
  });
}
