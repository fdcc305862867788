import { INDEX_WINDOWS, WINDOW_DAYS } from '@formats/marketFiles';

export const TIMEFRAMES = [...INDEX_WINDOWS, 'max'] as const;
export type Timeframe = (typeof TIMEFRAMES)[number];

export const DEFAULT_TIMEFRAME: Timeframe = '30d';

/** None for the whole history. */
export const TIMEFRAME_DAYS = { ...WINDOW_DAYS, max: undefined } as const;

export const DAY_MS = 86_400_000;
/** Stands for the beginning of a missing history. It lies after the start of every window. */
export const NO_HISTORY_MS = Infinity;

export const isTimeframe = (value: unknown): value is Timeframe => TIMEFRAMES.includes(value as Timeframe);

/** Whether the history begins only within the window. */
export function isTimeframeDisabled(
  timeframe: Timeframe,
  oldest: number | null | undefined,
  now = Date.now(),
): boolean {
  const days = TIMEFRAME_DAYS[timeframe];
  return oldest != null && days !== undefined && oldest > now - days * DAY_MS;
}

/** The window to show instead of one that the history doesn't fill; null where it does. */
export function fallbackTimeframe(
  timeframe: Timeframe,
  oldest: number | null | undefined,
  now = Date.now(),
): Timeframe | null {
  if (!isTimeframeDisabled(timeframe, oldest, now)) return null;
  const shorter = TIMEFRAMES.slice(0, TIMEFRAMES.indexOf(timeframe));
  return shorter.findLast((other) => !isTimeframeDisabled(other, oldest, now)) ?? 'max';
}
