/** How long ago something was, in a word or two; a date once that is more than a month. */
import { i18n } from '@app/lib/i18n';

/** Shown when the time isn't known. */
export const UNKNOWN_TIME = '—';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/**
 * Kept for the life of the module, one for each pair of language and year setting, such as
 * "en/true".
 */
const formatters = new Map<string, Intl.DateTimeFormat>();

/**
 * `Intl.DateTimeFormat` throws on a malformed language tag; the date then appears in the fixed
 * English form of `toDateString`.
 */
function writeDate(date: Date, language: string, withYear: boolean): string {
  const key = `${language}/${withYear}`;
  try {
    let formatter = formatters.get(key);
    if (!formatter) {
      formatter = new Intl.DateTimeFormat(language, {
        month: 'short',
        day: 'numeric',
        year: withYear ? 'numeric' : undefined,
      });
      formatters.set(key, formatter);
    }
    return formatter.format(date);
  } catch {
    return date.toDateString();
  }
}

export function timeSince(time: Date | number | string | null | undefined, language = i18n.language): string {
  // Without `NaN`, null and 0 would read as 1970. An empty string is unknown too.
  const date = new Date(time || NaN);
  if (Number.isNaN(date.getTime())) return UNKNOWN_TIME;
  const seconds = Math.floor((Date.now() - date.getTime()) / 1000);
  // The units are tried from largest to smallest, each limit exclusive: exactly 30 days still
  // reads as "30d ago". A time in the future gives negative seconds and falls through to "now".
  if (seconds > 30 * DAY) return writeDate(date, language, seconds > 365 * DAY);
  const t = i18n.getFixedT(language, 'common');
  const count = (unit: number) => ({ value: Math.floor(seconds / unit) });
  if (seconds > DAY) return t('components.timeSince.days', count(DAY));
  if (seconds > HOUR) return t('components.timeSince.hours', count(HOUR));
  if (seconds > MINUTE) return t('components.timeSince.minutes', count(MINUTE));
  return t('components.timeSince.now');
}
