/** Groups events by the last calendar months, in the device's time zone. */
import type { AdditionRow } from '@app/lib/userData/joins';
import { isoOfLocalDate } from '@app/utils/calendarDates';

export const ACTIVITY_MONTHS = 12;

const TIMESTAMP = /^(\d{4})-(\d\d)-(\d\d)[T ](\d\d):(\d\d):(\d\d)(?:\.\d+)?(?:Z|([+-])(\d\d)(?::?(\d\d))?)?$/;

/** Reads the times that the backend and devices write; one without a zone is UTC. Null for what is no time. */
export function parseTimestampMs(text: string): number | null {
  const parts = TIMESTAMP.exec(text);
  if (!parts) return null;
  const [year, month, day, hour, minute, second] = parts.slice(1, 7).map(Number) as [
    number,
    number,
    number,
    number,
    number,
    number,
  ];
  if (hour > 23 || minute > 59 || second > 59) return null;
  const time = new Date(Date.UTC(year, month - 1, day, hour, minute, second));
  // Dates roll over instead of failing, such as 30 February to March.
  if (time.getUTCMonth() !== month - 1 || time.getUTCDate() !== day) return null;
  const [sign, hours, minutes] = parts.slice(7);
  const offset = sign ? Number(hours) * 60 + Number(minutes ?? 0) : 0;
  return time.getTime() - (sign === '-' ? -1 : 1) * offset * 60_000;
}

/** Such as "2024-03". */
export const monthKeyOf = (time: number): string => isoOfLocalDate(new Date(time)).slice(0, 7);

/** The last months up to this one, oldest first. */
export function lastMonths(now: number, count = ACTIVITY_MONTHS): string[] {
  const date = new Date(now);
  return Array.from({ length: count }, (_, place) =>
    monthKeyOf(new Date(date.getFullYear(), date.getMonth() - (count - 1 - place), 1).getTime()),
  );
}

export interface MonthBucket {
  month: string;
  qty: number;
  /** Whether the account's older collection was brought over in it. */
  imported: boolean;
}

export function monthBuckets(
  entries: readonly AdditionRow[],
  now: number,
  migratedAt: string | null,
  months = ACTIVITY_MONTHS,
): MonthBucket[] {
  const monthOf = (at: string | null) => {
    const time = at === null ? null : parseTimestampMs(at);
    return time === null ? null : monthKeyOf(time);
  };
  const current = monthKeyOf(now);
  const imported = monthOf(migratedAt);
  const added = new Map<string, number>();
  for (const { at, qty } of entries) {
    // Rows that the backend hasn't dated yet, or that a wrong clock dated in the future, count as new.
    const month = monthOf(at) ?? current;
    const shown = month > current ? current : month;
    added.set(shown, (added.get(shown) ?? 0) + qty);
  }
  return lastMonths(now, months).map((month) => ({
    month,
    qty: added.get(month) ?? 0,
    imported: month === imported,
  }));
}

const formatters = new Map<string, Intl.DateTimeFormat>();

export const monthDigits = (month: string): string => month.slice(5);

/** Such as "March"; its digits where the language has no names. */
export function longMonthName(month: string, language: string): string {
  try {
    let formatter = formatters.get(language);
    if (!formatter)
      formatters.set(language, (formatter = new Intl.DateTimeFormat(language, { month: 'long' })));
    const [year, number] = month.split('-').map(Number) as [number, number];
    return formatter.format(new Date(year, number - 1, 1)) || monthDigits(month);
  } catch {
    return monthDigits(month);
  }
}
