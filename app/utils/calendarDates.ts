/** Calendar dates such as "2024-03-05": a day, wherever on earth. */

const FORM = /^(\d{4})-(\d\d)-(\d\d)$/;

const partsOf = (text: string) =>
  FORM.exec(text)?.slice(1).map(Number) as [number, number, number] | undefined;

/** Midnight of that day on this device, as date pickers want it; null where there is no such day. */
export function localDateOfIso(text: string): Date | null {
  const parts = partsOf(text);
  if (!parts) return null;
  const [year, month, day] = parts;
  // The constructor would take a year below 100 for one of the last century.
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month - 1, day);
  return isoOfLocalDate(date) === text ? date : null;
}

export function isoOfLocalDate(date: Date): string {
  const two = (value: number) => String(value).padStart(2, '0');
  return `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

export const localToday = (): string => isoOfLocalDate(new Date());

const formatters = new Map<string, Intl.DateTimeFormat>();

function formatterFor(language: string): Intl.DateTimeFormat {
  let formatter = formatters.get(language);
  if (!formatter) {
    // Day and formatter are both in UTC, so that the stored day shows in every time zone.
    const options = { year: 'numeric', month: 'short', day: 'numeric', timeZone: 'UTC' } as const;
    formatters.set(language, (formatter = new Intl.DateTimeFormat(language, options)));
  }
  return formatter;
}

/** Such as "Mar 5, 2024"; a text that is no date comes back as it is. */
export function formatCalendarDate(text: string, language: string): string {
  const parts = partsOf(text);
  if (!parts) return text;
  try {
    const [year, month, day] = parts;
    return formatterFor(language).format(Date.UTC(year, month - 1, day));
  } catch {
    return text;
  }
}

/** The day of a moment on this device, in words; null for a moment that isn't known. */
export function formatTimestampDay(
  timestamp: number | string | null | undefined,
  language: string,
): string | null {
  const date = new Date(timestamp || NaN);
  return Number.isNaN(date.getTime()) ? null : formatCalendarDate(isoOfLocalDate(date), language);
}
