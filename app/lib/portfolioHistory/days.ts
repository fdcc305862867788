/**
 * The days of a history that the device's own total can be set against. Days are counted since 1970, in UTC: the backend
 * stores a value for the end of each.
 */
import type { PricePoint } from '@app/lib/market/chart';
import type { PortfolioHistory } from './index';
import { seriesOf, type PortfolioFilter } from './series';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** By this hour all cards have the day's price, and the backend has stored the value of the day before. */
export const DAY_TURNS_AT = 7 * HOUR;

/** The last day that was over at a moment, and so the last whose copies could be known. */
const dayOver = (time: number) => Math.floor(time / DAY) - 1;
/** The last day whose prices could be known at a moment. */
const dayPriced = (time: number) => Math.floor((time - DAY_TURNS_AT) / DAY);

/** When the device last had everything, in milliseconds since 1970; null for never. */
export interface Reach {
  /** All prices that there were. */
  prices: number | null;
  /** All copies that other devices had added or taken away. */
  copies: number | null;
}

/** What a device lacks of the last day: while it is open, it has to ask for it by itself. */
export const lacks = ({ prices, copies }: Reach, now: number): Record<keyof Reach, boolean> => ({
  prices: dayPriced(prices ?? 0) < dayPriced(now),
  copies: dayOver(copies ?? 0) < dayOver(now),
});

/** How long it is until there is a value of another day. */
export const untilNextDay = (now: number): number => DAY - ((now - DAY_TURNS_AT) % DAY);

/**
 * The value of each day that is over and that the device has caught up with. The total itself stands for today. Set
 * against newer prices, or against copies that have yet to come from another device, it would show changes that never
 * were.
 */
export function comparableDays(
  { points, fetchedAt }: Pick<PortfolioHistory, 'points' | 'fetchedAt'>,
  filter: PortfolioFilter,
  reach: Reach,
  liveUsd: number,
  now: number,
): PricePoint[] {
  const upTo = (last: number) =>
    seriesOf(
      points.filter(({ day }) => Date.parse(day) <= last * DAY),
      filter,
    );
  const over = dayOver(Date.parse(fetchedAt));
  const days = upTo(Math.min(over, dayOver(reach.copies ?? 0), dayPriced(reach.prices ?? 0)));
  // The line of a collection that began today is level.
  const beginsToday = days.length === 0 && upTo(over).length === 0 && upTo(Infinity).length > 0;
  return beginsToday ? [{ timestamp: new Date(now).setHours(0, 0, 0, 0), value: liveUsd }] : days;
}
