/** The year and month that stand beside set names. Sets of promos grow over years, so theirs would mislead. */
import type { CatalogSet } from '../queries';

type DatedSet = Pick<CatalogSet, 'name' | 'releaseDate' | 'setType'>;

interface ReleaseMonth {
  /** Four digits. */
  year: string;
  /** From 1 to 12. */
  month: number;
}

type Nothing = null | undefined;

export function getSetYear(set: DatedSet | Nothing): string | null {
  if (!set?.releaseDate || set.setType === 'promo' || set.name.includes('Promos')) return null;
  return /\b\d{4}\b/.exec(set.releaseDate)?.[0] ?? null;
}

export function getSetReleaseMonth(set: DatedSet | Nothing): ReleaseMonth | null {
  const year = getSetYear(set);
  const month = Number(/^\s*\d{4}[-/.](\d{1,2})(?!\d)/.exec(set?.releaseDate ?? '')?.[1]);
  return year !== null && month >= 1 && month <= 12 ? { year, month } : null;
}

const formats = new Map<string, Intl.DateTimeFormat>();

function formatFor(locale: string): Intl.DateTimeFormat {
  let format = formats.get(locale);
  if (!format) {
    // The year is the one in sets' names, whatever calendar the language prefers.
    const parts = { month: 'short', year: 'numeric', calendar: 'gregory' } as const;
    try {
      format = new Intl.DateTimeFormat(locale, parts);
    } catch {
      format = new Intl.DateTimeFormat(undefined, parts);
    }
    formats.set(locale, format);
  }
  return format;
}

/** Such as "Mar 2023". */
export function formatSetReleaseMonthYear(set: DatedSet | Nothing, locale: string): string | null {
  const release = getSetReleaseMonth(set);
  // The middle of the month is in that month in every time zone.
  return release && formatFor(locale).format(new Date(Number(release.year), release.month - 1, 15));
}

/** Such as "First Light (1999)". */
export function formatSetNameWithYear(set: DatedSet): string {
  const year = getSetYear(set);
  return year ? `${set.name} (${year})` : set.name;
}
