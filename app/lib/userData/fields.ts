/**
 * The fields that say which version of a card an owned copy, a sale or a watched entry means, and what was paid for
 * it: how they are read from a row, written to one, and compared.
 */

export const CONDITIONS = ['NM', 'LP', 'MP', 'HP', 'DMG'] as const;
export type Condition = (typeof CONDITIONS)[number];

export const isCondition = (value: unknown): value is Condition => CONDITIONS.includes(value as Condition);

/** A copy that says nothing counts as near mint. */
export const shownCondition = (condition: Condition | null | undefined): Condition => condition ?? 'NM';

/** Which user's data the device holds, and up to when it has been synced. */
export interface SyncState {
  userId: string | null;
  /** The backend's time from which the next sync reads on; null reads everything. */
  cursor: string | null;
  /** In milliseconds since the epoch. */
  lastSyncedAt: number | null;
  /** When the account's older collection was brought over. */
  v3MigratedAt: string | null;
}

export const EMPTY_SYNC: Readonly<SyncState> = Object.freeze({
  cursor: null,
  userId: null,
  lastSyncedAt: null,
  v3MigratedAt: null,
});

export interface Grade {
  /** The company's code in lower case, such as "psa". */
  company: string;
  /** As on the label, such as "GEM-MT". */
  name: string;
  /** Null for a copy that is only said to be authentic. */
  number: number | null;
  /** The certificate's number. */
  cert: string | null;
}

interface GradeColumns {
  grading_company?: unknown;
  grade_name?: unknown;
  grade_number?: unknown;
  cert_number?: unknown;
}

export const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** Servers send decimals as text at times. Null for what is no number, and for blanks, which would read as 0. */
export function numberOf(value: unknown): number | null {
  if (value == null || (typeof value === 'string' && value.trim() === '')) return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

/** The grade that a row holds, or null for a raw copy and for a row that makes no sense. */
export function gradeOfColumns(row: GradeColumns): Grade | null {
  const { grading_company: company, grade_name: name, cert_number: cert } = row;
  if (typeof company !== 'string' || !/^[a-z]{2,5}$/.test(company)) return null;
  const label = textOf(name);
  const number = numberOf(row.grade_number);
  if (!label || (number === null && row.grade_number != null)) return null;
  return { company, name: label, number, cert: textOf(cert) || null };
}

type GradeBinds = [string | null, string | null, number | null, string | null];

export const gradeBinds = (grade: Grade | null): GradeBinds =>
  grade ? [grade.company, grade.name, grade.number, grade.cert] : [null, null, null, null];

export function sameGrade(a: Grade | null, b: Grade | null): boolean {
  if (!a || !b) return a === b;
  return a.company === b.company && a.name === b.name && a.number === b.number && a.cert === b.cert;
}

/** Nobody watches for one certain certificate. */
export type WatchGrade = Omit<Grade, 'cert'>;

export interface WatchVersion {
  /** Null for any printing. */
  variant: string | null;
  /** Null for ungraded. */
  grade: WatchGrade | null;
}

export const BARE_VERSION: Readonly<WatchVersion> = Object.freeze({ variant: null, grade: null });

/** Tells versions apart; stored, so it must never change. */
export function watchVersionKey({ variant, grade }: WatchVersion): string {
  if (variant === null && grade === null) return '';
  return `${variant ?? ''}|${grade ? `${grade.company}:${grade.name}:${grade.number ?? ''}` : ''}`;
}

export const sameWatchVersion = (a: WatchVersion, b: WatchVersion): boolean =>
  watchVersionKey(a) === watchVersionKey(b);

/** The version without nulls, for comparisons in SQL, where null equals nothing. */
export const watchVersionTuple = ({ variant, grade }: WatchVersion): [string, string, string, number] => [
  variant ?? '',
  grade?.company ?? '',
  grade?.name ?? '',
  grade?.number ?? -1,
];

export function gradeOfWatchColumns(row: Omit<GradeColumns, 'cert_number'>): WatchGrade | null {
  const grade = gradeOfColumns(row);
  return grade && { company: grade.company, name: grade.name, number: grade.number };
}

export const watchGradeBinds = (grade: WatchGrade | null): [string | null, string | null, number | null] => [
  grade?.company ?? null,
  grade?.name ?? null,
  grade?.number ?? null,
];

export interface PurchaseFields {
  purchasePrice: number | null;
  /** Null exactly when there is no price. */
  purchasePriceCurrency: string | null;
  /** Such as "2024-02-29". */
  purchaseDate: string | null;
  notes: string | null;
}

export const NO_PURCHASE: Readonly<PurchaseFields> = Object.freeze({
  purchasePrice: null,
  purchasePriceCurrency: null,
  purchaseDate: null,
  notes: null,
});

interface PurchaseColumns {
  purchase_price?: unknown;
  purchase_price_currency?: unknown;
  purchase_date?: unknown;
  notes?: unknown;
}

export const isCurrencyCode = (value: unknown): value is string =>
  typeof value === 'string' && /^[A-Z]{3}$/.test(value);

const DATE = /^\d{4}-\d\d-\d\d$/;

/** Whether the text names a day that there is. */
export function isIsoCalendarDate(value: unknown): value is string {
  if (typeof value !== 'string' || !DATE.test(value)) return false;
  const day = new Date(`${value}T00:00:00Z`);
  return !Number.isNaN(day.getTime()) && day.toISOString().startsWith(value);
}

/** Only the form is looked at; a time behind the day is dropped. */
export function dayOf(value: unknown): string | null {
  const day = textOf(value)?.slice(0, 10) ?? '';
  return DATE.test(day) ? day : null;
}

/** The price with its currency, or neither: one says nothing without the other. */
export function paidOf(
  row: PurchaseColumns,
): Pick<PurchaseFields, 'purchasePrice' | 'purchasePriceCurrency'> {
  const price = numberOf(row.purchase_price);
  const currency = row.purchase_price_currency;
  return price !== null && price >= 0 && isCurrencyCode(currency)
    ? { purchasePrice: price, purchasePriceCurrency: currency }
    : { purchasePrice: null, purchasePriceCurrency: null };
}

export const purchaseOfColumns = (row: PurchaseColumns): PurchaseFields => ({
  ...paidOf(row),
  purchaseDate: dayOf(row.purchase_date),
  notes: textOf(row.notes) || null,
});

/** The fields after a change; a field that the change doesn't name stays. Price and currency change together. */
export function applyPurchaseKeys(current: PurchaseFields, patch: Partial<PurchaseFields>): PurchaseFields {
  const price =
    patch.purchasePrice !== undefined || patch.purchasePriceCurrency !== undefined ? patch : current;
  return purchaseOfColumns({
    purchase_price: price.purchasePrice,
    purchase_price_currency: price.purchasePriceCurrency,
    purchase_date: patch.purchaseDate === undefined ? current.purchaseDate : patch.purchaseDate,
    notes: patch.notes === undefined ? current.notes : patch.notes,
  });
}
