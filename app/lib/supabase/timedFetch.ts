import { request, type RequestOptions } from '@platform/http';

export type Fetch = (target: RequestInfo | URL, options?: RequestOptions) => Promise<Response>;

export const SUPABASE_REQUEST_TIMEOUT_MS = 30_000;

/** Milliseconds by the exact path of the address. */
export const LONG_REQUEST_TIMEOUTS: Readonly<Record<string, number>> = {
  '/functions/v1/migrate-legacy-data': 75_000,
};

export const addressOf = (target: RequestInfo | URL): string =>
  target instanceof Request ? target.url : String(target);

/**
 * Ends requests that have gone silent. Files are left alone: a picture may take as long as a poor connection needs,
 * and a phone says nothing while it sends one.
 */
export function createTimedFetch(
  inner: Fetch = request,
  defaultLimit = SUPABASE_REQUEST_TIMEOUT_MS,
  limits = LONG_REQUEST_TIMEOUTS,
): Fetch {
  return (target, options) => {
    const address = addressOf(target);
    if (address.includes('/storage/v1/')) return inner(target, options);
    const path = URL.canParse(address) ? new URL(address).pathname : '';
    return inner(target, { ...options, timeLimit: limits[path] ?? defaultLimit });
  };
}
