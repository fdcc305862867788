/**
 * How far a sync has come: the backend's times, told apart to the microsecond, and the place in a table where the
 * next page begins. The texts of the backend are kept as they came and compared only here.
 */

/** Rows that one request asks for. */
export const PAGE_SIZE = 1000;
/** A sync looks this far behind its cursor, for rows whose transaction was still open the last time. */
export const OVERLAP_MS = 300_000;
/** Coming back to the app syncs only when the last sync is older than this. */
export const FOREGROUND_RESYNC_MS = 60_000;

/** The place after which the next page starts. */
export interface KeysetPosition {
  updatedAt: string;
  id: number;
}

const TIME = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d:\d\d)(?:\.(\d{1,9}))?(?:Z|([+-]\d\d)(?::?(\d\d))?)$/;

/** The whole second in milliseconds since the epoch, and the microseconds within it. */
export function parseServerTs(text: string): [milliseconds: number, microseconds: number] {
  const [, day, time, fraction = '', hours, minutes = '00'] = TIME.exec(text) ?? [];
  const second = day ? Date.parse(`${day}T${time}${hours ? `${hours}:${minutes}` : 'Z'}`) : NaN;
  if (!Number.isFinite(second)) throw new Error(`bad server timestamp: ${text}`);
  return [second, Number(fraction.slice(0, 6).padEnd(6, '0'))];
}

export function compareServerTs(a: string, b: string): -1 | 0 | 1 {
  const [secondA, microsA] = parseServerTs(a);
  const [secondB, microsB] = parseServerTs(b);
  return Math.sign(secondA - secondB || microsA - microsB) as -1 | 0 | 1;
}

export function maxServerTs<Time extends string | null>(a: Time, b: Time): Time {
  if (a === null || b === null) return a ?? b;
  return compareServerTs(a, b) >= 0 ? a : b;
}

export function minServerTs<Time extends string | null>(a: Time, b: Time): Time {
  if (a === null || b === null) return a ?? b;
  return compareServerTs(a, b) <= 0 ? a : b;
}

/** The time from which on an incremental sync reads. */
export const sinceFromCursor = (cursor: string): string =>
  new Date(parseServerTs(cursor)[0] - OVERLAP_MS).toISOString();

/** The backend's filter for the rows after a position. */
export const keysetOrFilter = ({ updatedAt, id }: KeysetPosition): string =>
  `updated_at.gt."${updatedAt}",and(updated_at.eq."${updatedAt}",id.gt.${id})`;

export function lastPosition(rows: readonly { updated_at: string; id: number }[]): KeysetPosition | null {
  const last = rows.at(-1);
  return last ? { updatedAt: last.updated_at, id: last.id } : null;
}

export const shouldResyncOnForeground = (lastSyncedAt: number | null, now: number): boolean =>
  lastSyncedAt === null || now - lastSyncedAt > FOREGROUND_RESYNC_MS;
