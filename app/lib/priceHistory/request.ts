/** Requests the price history of one printing from the card-data service. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { GradedHistoryRequest, PriceHistoryPoint, Timeframe } from '@app/lib/market/chart';
import { createTimedFetch } from '@app/lib/supabase/timedFetch';
import { STRAVO_ANON_KEY, STRAVO_SUPABASE_URL } from '@app/config/stravo';
import {
  fallback,
  INVALID,
  isObject,
  isText,
  nullable,
  object,
  optional,
  text,
  validOf,
  where,
} from '@app/utils/validation';

export const PRICE_HISTORY_REGION = 'us-west-1';
const ENDPOINT = `${STRAVO_SUPABASE_URL}/functions/v1/get-price-history`;
const LIMIT_MS = 12_000;
/** Statuses of a gateway that is down. Another region's may not be, so the request is retried there. */
const GATEWAY_FAILURES = [502, 503, 504];

const timedFetch = createTimedFetch(undefined, LIMIT_MS, {});

/** The source of the prices. Without one it is TCGplayer's market price. */
export type PriceHistorySource = { market: 'pc' } | GradedHistoryRequest;

interface AskedHistory {
  itemId: number;
  timeframe: Timeframe;
  /** The usual one where none is given. */
  variantCode?: VariantCode;
  source?: PriceHistorySource;
}

interface AnsweredHistory {
  points: readonly PriceHistoryPoint[];
  oldestTime?: string | null;
}

export const historyPoint = where<PriceHistoryPoint>((value) => isObject(value) && isText(value.time));
const historyAnswer = object({
  success: where((value) => value === true),
  dataPoints: fallback(validOf(historyPoint), []),
  market: optional(text),
  oldestTime: optional(nullable(text)),
});

/** The service answered, but with nothing that can be used. */
export class PriceHistoryAnswerError extends Error {
  override name = 'PriceHistoryAnswerError';
  constructor(readonly status: number) {
    super(isSuccess(status) ? 'get-price-history: malformed answer' : `get-price-history failed (${status})`);
  }
}

const isSuccess = (status: number) => status >= 200 && status <= 299;

function bodyOf({ itemId, timeframe, variantCode, source }: AskedHistory) {
  const series = !source
    ? {}
    : 'company' in source
      ? { source: 'graded', gradingCompany: source.company, grade: source.grade }
      : source;
  return JSON.stringify({ itemId, timeframe, variantCode, ...series, withOldest: true });
}

export async function requestHistory(asked: AskedHistory): Promise<AnsweredHistory> {
  const body = bodyOf(asked);
  const post = (headers: Record<string, string>) =>
    timedFetch(ENDPOINT, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', apikey: STRAVO_ANON_KEY, ...headers },
      body,
    });
  let response = await post({ 'x-region': PRICE_HISTORY_REGION });
  if (GATEWAY_FAILURES.includes(response.status)) response = await post({});
  const answer = historyAnswer(await response.json().catch(() => null));
  if (!response.ok || answer === INVALID) throw new PriceHistoryAnswerError(response.status);

  const { dataPoints: points, oldestTime } = answer;
  const { source } = asked;
  // The oldest time of another source's series says nothing about this one.
  if (source && 'market' in source && answer.market !== source.market) return { points };
  serverTellsOldest = oldestTime !== undefined;
  return oldestTime === undefined ? { points } : { points, oldestTime };
}

let serverTellsOldest = false;

/** Whether the service says since when there are prices, as far as is known. */
export const serverReportsOldest = (): boolean => serverTellsOldest;

export function forgetServer(): void {
  serverTellsOldest = false;
}
