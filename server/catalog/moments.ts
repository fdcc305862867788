/**
 * Times in microseconds since the epoch. Sync cursors are compared by them, so converting to text and back must not
 * lose a digit.
 */
export type Moment = number;

export const SECOND: Moment = 1_000_000;
export const HOUR = 3600 * SECOND;
export const DAY = 24 * HOUR;

export const momentOf = (milliseconds: number): Moment => Math.floor(milliseconds) * 1000;

export const dayOf = (at: Moment): number => Math.floor(at / DAY);

/** The day's number since the epoch; `day` is a text such as 2026-12-24. */
export const dayNumber = (day: string): number => Date.parse(day) / 86_400_000;

export const dayText = (day: number): string => new Date(day * 86_400_000).toISOString().slice(0, 10);

export function momentText(at: Moment): string {
  const below = String(at % 1000).padStart(3, '0');
  return `${new Date(Math.floor(at / 1000)).toISOString().slice(0, -1)}${below}+00:00`;
}

const FORM = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d:\d\d)(?:\.(\d{1,6})\d*)?(Z|[+-]\d\d(?::?\d\d)?)?$/;

/** Parses a timestamp; returns null for anything else. */
export function readMoment(text: string | null): Moment | null {
  const [, day, time, fraction = '', zone = 'Z'] = FORM.exec(text?.trim() ?? '') ?? [];
  const offset = zone.replace(/^([+-]\d\d):?(\d\d)?$/, (_, hours, minutes) => `${hours}:${minutes ?? '00'}`);
  const milliseconds = Date.parse(`${day}T${time}${offset}`);
  return Number.isNaN(milliseconds) ? null : milliseconds * 1000 + Number(fraction.padEnd(6, '0'));
}
