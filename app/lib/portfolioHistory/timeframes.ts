/** How far back a collection's chart goes: as the user chose, or as far as there is anything to show. */
import { TIMEFRAME_DAYS, TIMEFRAMES, type Timeframe } from '@app/lib/market/chart';

export const PORTFOLIO_TIMEFRAME_KEY = 'portfolioChart.timeframe';
export const PORTFOLIO_DEFAULT_TIMEFRAME: Timeframe = '30d';

/** Values are saved once a day, so a history may begin some days late and still fill its window. */
const slackOf = (timeframe: Timeframe) => (timeframe === '1yr' ? 8 : 2);

/** Midnight that many days after the day of a moment, on this device. */
function midnightAfter(time: number, days: number): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

export function historyStartsAfterRange(start: number, timeframe: Timeframe, reference: number): boolean {
  const days = TIMEFRAME_DAYS[timeframe];
  return days !== undefined && start > midnightAfter(reference, slackOf(timeframe) - days);
}

/** The first window that the history doesn't fill shows all of it; longer ones would show the same. */
export function portfolioDisabledTimeframes(start: number | null, now: number): Timeframe[] {
  if (start === null) return [];
  const last = TIMEFRAMES.findIndex((timeframe) => historyStartsAfterRange(start, timeframe, now));
  return last < 0 ? [] : TIMEFRAMES.slice(last + 1);
}

export function fitPortfolioTimeframe(timeframe: Timeframe, disabled: readonly Timeframe[]): Timeframe {
  const upTo = TIMEFRAMES.slice(0, TIMEFRAMES.indexOf(timeframe) + 1);
  return upTo.findLast((other) => !disabled.includes(other)) ?? TIMEFRAMES[0];
}

const MIGRATION_DAYS = 3;

/** Whether there is no more because the user has just come over from the former app. */
export function historyStartsAtMigration(time: number, migratedAt: string | null | undefined): boolean {
  const migrated = Date.parse(migratedAt ?? '');
  return !Number.isNaN(migrated) && time < midnightAfter(migrated, MIGRATION_DAYS);
}
