/** Today's exchange rates of the US dollar, from the card-data service. */
import { STRAVO_ANON_KEY, STRAVO_SUPABASE_URL } from '@app/config/stravo';
import { readRate, type Quotes } from '@app/lib/currency/fxQuotes';
import { createTimedFetch } from '@app/lib/supabase';
import { fallback, INVALID, isText, object, validOf, where } from '@app/utils/validation';
import { request } from '@platform/http';

export const RATES_REQUEST_TIMEOUT_MS = 12_000;

export class RatesHttpError extends Error {
  override name = 'RatesHttpError';
  /** The status is 0 when the answer held nothing of use. */
  constructor(readonly status: number) {
    super(`exchange_rates HTTP ${status}`);
  }
}

const timedFetch = createTimedFetch(request, RATES_REQUEST_TIMEOUT_MS, {});

export async function fetchStravoExchangeRates(): Promise<Quotes> {
  const answer = await timedFetch(
    `${STRAVO_SUPABASE_URL}/rest/v1/exchange_rates?select=currency,rate_from_usd`,
    { headers: { apikey: STRAVO_ANON_KEY, Authorization: `Bearer ${STRAVO_ANON_KEY}` } },
  );
  if (!answer.ok) throw new RatesHttpError(answer.status);
  const rates = ratesOf(await readJson(answer));
  // An answer without one usable rate ends as a failure of status 0, so a caller never gets empty
  // quotes.
  if (Object.keys(rates).length === 0) throw new RatesHttpError(0);
  return rates;
}

async function readJson(answer: Response): Promise<unknown> {
  // Outside the `try`, so a body that breaks off while being read rejects with its own error. Text
  // that isn't JSON becomes status 0, though the HTTP status was a good one.
  const text = await answer.text();
  try {
    return JSON.parse(text);
  } catch {
    throw new RatesHttpError(0);
  }
}

const rateRows = fallback(
  validOf(
    object({
      currency: where<string>((value) => isText(value) && /^[A-Z]{3}$/.test(value)),
      rate_from_usd: (value): number | typeof INVALID => readRate(value) ?? INVALID,
    }),
  ),
  [],
);

/**
 * Where a currency comes twice, the later row wins.
 */
const ratesOf = (answer: unknown): Quotes =>
  Object.fromEntries(rateRows(answer).map(({ currency, rate_from_usd }) => [currency, rate_from_usd]));

let running: Promise<Quotes> | undefined;

/** Callers share a request that is still running. */
export function loadStravoExchangeRates(): Promise<Quotes> {
  // The variable is set at once, so calls made meanwhile get the same promise and the same
  // outcome. It is cleared after success and failure alike: a failure isn't handed to later
  // callers, and a finished result isn't kept, so the next call asks anew.
  running ??= fetchStravoExchangeRates().finally(() => {
    running = undefined;
  });
  return running;
}
