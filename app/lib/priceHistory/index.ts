/**
 * The daily prices of an item. An answer is cached for a quarter of an hour; the last good one stays on the device and
 * stands in when there is no new one.
 */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { Timeframe } from '@app/lib/market/chart';
import { isNetworkOnline } from '@app/lib/network/flag';
import { recordErrorOnce } from '@app/utils/logs';
import { flushLkg, forgetIndex, lkgGet, lkgSet, type LkgRecord } from './lastKnownGood';
import { forgetServer, PriceHistoryAnswerError, requestHistory, type PriceHistorySource } from './request';

export { LKG_INDEX_KEY, LKG_KEY_PREFIX } from './lastKnownGood';
export {
  PRICE_HISTORY_REGION,
  PriceHistoryAnswerError,
  serverReportsOldest,
  type PriceHistorySource,
} from './request';

const REUSED_FOR_MS = 900_000;
export const MEMORY_MAX_ENTRIES = 60;

export interface PriceHistory extends LkgRecord {
  /** A newer answer couldn't be fetched. */
  stale: boolean;
}

interface Entry {
  at: number;
  promise: Promise<PriceHistory>;
  /** The answer, once it has come and if it isn't stale. */
  value?: PriceHistory;
}

const entries = new Map<string, Entry>();
let lastCallFailed = false;

function keyOf(itemId: number, timeframe: Timeframe, variantCode?: VariantCode, source?: PriceHistorySource) {
  const key = `${itemId}:${timeframe}:${variantCode ?? 'any'}`;
  if (!source) return key;
  return 'company' in source ? `${key}:graded:${source.company}:${source.grade}` : `${key}:${source.market}`;
}

const isRecent = ({ at }: Entry) => Date.now() - at < REUSED_FOR_MS;

function staleCopy(key: string): PriceHistory | undefined {
  const copy = lkgGet(key);
  return copy && { ...copy, stale: true };
}

/** Resolves with the last good answer when there is no new one, and fails only when there is neither. */
export function fetchPriceHistory(
  itemId: number,
  timeframe: Timeframe,
  variantCode?: VariantCode,
  source?: PriceHistorySource,
): Promise<PriceHistory> {
  const key = keyOf(itemId, timeframe, variantCode, source);
  const known = entries.get(key);
  if (known && isRecent(known)) return known.promise;

  const load = async (): Promise<PriceHistory> => {
    try {
      const answer = await requestHistory({ itemId, timeframe, variantCode, source });
      lastCallFailed = false;
      const history = { ...answer, fetchedAt: new Date().toISOString() };
      lkgSet(key, history);
      return { ...history, stale: false };
    } catch (error) {
      lastCallFailed = true;
      if (isRecordable(error)) recordErrorOnce(error);
      const copy = staleCopy(key);
      if (copy) return copy;
      throw error;
    }
  };
  const entry: Entry = { at: Date.now(), promise: load() };
  remember(key, entry);
  const forget = () => {
    if (entries.get(key) === entry) entries.delete(key);
  };
  entry.promise.then((history) => {
    if (history.stale) forget();
    else entry.value = history;
  }, forget);
  return entry.promise;
}

function remember(key: string, entry: Entry) {
  entries.delete(key);
  for (const [other, old] of entries) if (!isRecent(old)) entries.delete(other);
  entries.set(key, entry);
  for (const other of entries.keys()) {
    if (entries.size <= MEMORY_MAX_ENTRIES) break;
    entries.delete(other);
  }
}

/**
 * The cached answer that can be shown at once. With a network a stale one isn't, since a new one takes but a moment.
 */
export function peekPriceHistory(
  itemId: number,
  timeframe: Timeframe,
  variantCode?: VariantCode,
  source?: PriceHistorySource,
): PriceHistory | undefined {
  const key = keyOf(itemId, timeframe, variantCode, source);
  const entry = entries.get(key);
  if (entry?.value && isRecent(entry)) return entry.value;
  return isNetworkOnline() && !lastCallFailed ? undefined : staleCopy(key);
}

export function clearPriceHistoryMemoryCache(): void {
  entries.clear();
  flushLkg();
  forgetIndex();
  forgetServer();
  lastCallFailed = false;
}

/** A busy or unreachable service is no fault of the app's. */
const isRecordable = (error: unknown): boolean =>
  error instanceof PriceHistoryAnswerError && error.status !== 429 && error.status < 500;
