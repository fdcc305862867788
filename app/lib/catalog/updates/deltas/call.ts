/** One page of changes from the card-data service. */
import { STRAVO_DELTA_BASE_URL } from '@app/config/stravo';
import type { CategoryId } from '@formats/cardData';
import { getManifest } from '../../dataManifest';
import { fetchWithTimeout } from '../../service/transport';

const DELTA_PAGE_TIMEOUT_MS = 60_000;

export type DeltaCall = 'get-catalog-delta' | 'get-values-delta';

/** The service answered, but not with a page. */
class DeltaCallError extends Error {
  override name = 'DeltaCallError';

  constructor(
    call: DeltaCall,
    readonly status: number,
    body: string,
  ) {
    // Only the first 200 characters of the answer go into the message, so a long error page
    // doesn't flood it.
    super(`${call} failed (${status}): ${body.slice(0, 200)}`);
  }
}

export const deltaBaseUrl = (): string => getManifest()?.deltaBaseUrl ?? STRAVO_DELTA_BASE_URL;

/**
 * The bounds have to be encoded: a bare + in an offset such as +00:00 would be read as a space in
 * a query.
 */
export function deltaUrl(
  call: DeltaCall,
  category: CategoryId,
  since: string,
  until: string,
  repair: boolean,
): string {
  const range = `since=${encodeURIComponent(since)}&until=${encodeURIComponent(until)}`;
  return `${deltaBaseUrl()}/${call}?categoryId=${category}&${range}${repair ? '&repair=1' : ''}`;
}

export async function fetchDeltaPage(call: DeltaCall, url: string): Promise<unknown> {
  const response = await fetchWithTimeout(url, {}, DELTA_PAGE_TIMEOUT_MS);
  // If the body can't be read either, the error still carries the status, with an empty text.
  if (!response.ok) throw new DeltaCallError(call, response.status, await response.text().catch(() => ''));
  return response.json();
}
