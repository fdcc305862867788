/**
 * The daily values of the user's collection, from the backend. An answer is cached for a quarter of an hour; the last
 * good one stays on the device and stands in when there is no new one.
 */
import { invokeFunction } from '@app/lib/functions';
import { recordErrorOnce } from '@app/utils/logs';
import { readStoredJson } from '@app/utils/storedJson';
import { object, text } from '@app/utils/validation';
import { keyValueStore } from '@platform/keyValue';
import { parseHistoryResponse, type PortfolioHistoryPoint } from './types';

export { parseHistoryResponse, type PortfolioHistoryAnswer, type PortfolioHistoryPoint } from './types';

const REUSED_FOR_MS = 900_000;
const REQUEST_LIMIT_MS = 12_000;
export const LKG_KEY_PREFIX = 'portfolioHistory.lkg.';

export interface PortfolioHistory {
  points: PortfolioHistoryPoint[];
  /** When the points were asked for. */
  fetchedAt: string;
  /** Newer points couldn't be fetched. */
  stale: boolean;
}

export class PortfolioHistoryError extends Error {
  override name = 'PortfolioHistoryError';
  constructor(readonly code: 'failed') {
    super(`portfolio history ${code}`);
  }
}

/**
 * Holds the promise and not just its result, so calls made while the request is running share it.
 */
interface Entry {
  /**
   * When it was asked for, not when it was answered: the quarter of an hour runs from here.
   */
  at: number;
  answer: Promise<PortfolioHistory>;
  /** The answer, once it has come and if it isn't stale. */
  fresh?: PortfolioHistory;
}

interface Asked {
  userId: string;
  timeframe: string;
  listId: string | null;
  now: number;
}

const cache = new Map<string, Entry>();
/** Grows when everything is forgotten: an answer from before must not come back. */
let generation = 0;

/**
 * Names both the cache entry and, after `LKG_KEY_PREFIX`, the stored copy. User, window and list
 * are all part of it, so none of them can stand in for another.
 */
const keyOf = ({ userId, timeframe, listId }: Omit<Asked, 'now'>) =>
  `${userId}.${timeframe}.${listId ?? 'all'}`;

/** Rejects only with `PortfolioHistoryError`. */
export function fetchPortfolioHistory(
  userId: string,
  timeframe: string,
  listId: string | null,
  now = Date.now(),
): Promise<PortfolioHistory> {
  const asked = { userId, timeframe, listId, now };
  const key = keyOf(asked);
  const known = recentEntry(key, now);
  if (known) return known.answer;

  const asOf = generation;
  // `load` runs up to its first await right here, so it notes the same generation as `asOf`.
  const entry: Entry = { at: now, answer: load(key, asked) };
  cache.set(key, entry);
  // After a clear, a newer request may hold the same key; an older one that ends late must not
  // remove it.
  const forget = () => {
    if (cache.get(key) === entry) cache.delete(key);
  };
  // A stale or failed answer leaves the cache, so the next call asks again instead of waiting out
  // the quarter of an hour. Passing `forget` as the second handler also keeps this side chain from
  // rejecting; the caller still sees the failure through `entry.answer`.
  entry.answer.then((history) => {
    if (history.stale || asOf !== generation) forget();
    else entry.fresh = history;
  }, forget);
  return entry.answer;
}

/** The history that can be shown without a request. */
export function peekPortfolioHistory(
  userId: string,
  timeframe: string,
  listId: string | null,
  now = Date.now(),
): PortfolioHistory | undefined {
  const key = keyOf({ userId, timeframe, listId });
  const fresh = recentEntry(key, now)?.fresh;
  if (fresh) return fresh;
  const kept = readKept(key, userId);
  // Nothing has failed yet at this point, so the stored copy isn't marked as stale, however old it
  // is.
  return kept && { ...kept, stale: false };
}

export function clearPortfolioHistory(): void {
  // Clearing the map can't stop a running request. `load` compares this number after its wait and
  // then neither writes to the store nor reads from it, though its caller still gets a good
  // answer.
  generation += 1;
  cache.clear();
  const store = keyValueStore();
  for (const key of store.keys(LKG_KEY_PREFIX)) store.remove(key);
}

function recentEntry(key: string, now: number): Entry | undefined {
  const entry = cache.get(key);
  // The limit itself is excluded: an entry made at 0 is reused at 899,999 ms and asked for anew at
  // 900,000.
  return entry && now - entry.at < REUSED_FOR_MS ? entry : undefined;
}

async function load(key: string, { userId, timeframe, listId, now }: Asked): Promise<PortfolioHistory> {
  const asOf = generation;
  const body = { timeframe, ...(listId !== null && { listId }) };
  const result = await invokeFunction('get-portfolio-history', body, { timeoutMs: REQUEST_LIMIT_MS });
  // A failed request and an unusable answer both end as null, and so share the fallback below.
  const points = result.ok ? pointsFor(userId, result.data) : null;
  if (points) {
    // Dated by the asking: `comparableDays` derives from it which days were over. An answer that
    // arrives just after midnight must not make the day before look complete.
    const history = { points, fetchedAt: new Date(now).toISOString() };
    if (asOf === generation) keep(key, userId, history);
    return { ...history, stale: false };
  }
  const kept = asOf === generation ? readKept(key, userId) : undefined;
  if (kept) return { ...kept, stale: true };
  throw new PortfolioHistoryError('failed');
}

/**
 * Gives the points only if the answer names the user who asked. Anything else is recorded and
 * counts as no answer, so it is never kept.
 */
function pointsFor(userId: string, data: unknown): PortfolioHistoryPoint[] | null {
  const answer = parseHistoryResponse(data);
  if (answer?.userId === userId) return answer.points;
  recordErrorOnce(
    new Error(answer ? 'portfolio history answered for another user' : 'portfolio history: malformed answer'),
  );
  return null;
}

type Kept = Omit<PortfolioHistory, 'stale'>;

/**
 * The user's id is stored with the points, because `readKept` checks it again.
 */
const keep = (key: string, userId: string, history: Kept) =>
  keyValueStore().set(LKG_KEY_PREFIX + key, JSON.stringify({ userId, ...history }));

/**
 * Checks just the date, which `parseHistoryResponse` doesn't know; the rest is checked there.
 */
const keptHistory = object<{ fetchedAt: string }>({ fetchedAt: text });

function readKept(key: string, userId: string): Kept | undefined {
  const stored = readStoredJson(LKG_KEY_PREFIX + key, keptHistory);
  // `keep` doesn't write `truncated`, but the parser's shape has it, so it is filled in here.
  const answer = stored && parseHistoryResponse({ ...stored, truncated: false });
  return answer?.userId === userId ? { points: answer.points, fetchedAt: stored!.fetchedAt } : undefined;
}
