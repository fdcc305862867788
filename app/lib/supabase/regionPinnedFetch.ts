import type { Fetch } from './timedFetch';

interface Pin {
  region: string;
  /**
   * Retries in any region when the pinned one is down: only for requests that change nothing, since they may be sent
   * twice.
   */
  retriesUnpinned: boolean;
}

const HOME = 'us-west-2';

/** Functions that work beside the database, where their many small questions take the least time. */
export const VARNELLE_PINNED_FUNCTIONS: Readonly<Record<string, Pin>> = {
  'get-portfolio-history': { region: HOME, retriesUnpinned: true },
  'get-widget-data': { region: HOME, retriesUnpinned: true },
  'exchange-firebase-session': { region: HOME, retriesUnpinned: false },
  'legacy-password-login': { region: HOME, retriesUnpinned: false },
  'link-legacy': { region: HOME, retriesUnpinned: false },
  'set-username': { region: HOME, retriesUnpinned: false },
  'migrate-legacy-data': { region: HOME, retriesUnpinned: false },
};

const UNPINNED_RETRY_STATUSES = [502, 503, 504];

/** The function that an address calls, if it calls one. */
export function functionNameOf(address: string): string | null {
  if (!URL.canParse(address)) return null;
  const [, name] = /^\/functions\/v1\/([^/]+)\/?$/.exec(new URL(address).pathname) ?? [];
  try {
    return name ? decodeURIComponent(name) : null;
  } catch {
    return null;
  }
}

export function createRegionPinnedFetch(inner: Fetch, pinned = VARNELLE_PINNED_FUNCTIONS): Fetch {
  return async (target, options) => {
    const name = target instanceof Request ? null : functionNameOf(String(target));
    const pin = name !== null && Object.hasOwn(pinned, name) ? pinned[name] : undefined;
    const headers = new Headers(options?.headers);
    if (!pin || headers.has('x-region')) return inner(target, options);

    headers.set('x-region', pin.region);
    const answer = await inner(target, { ...options, headers });
    const isDown = pin.retriesUnpinned && UNPINNED_RETRY_STATUSES.includes(answer.status);
    const canRepeat = options?.body == null || typeof options.body === 'string';
    return isDown && canRepeat && !options?.signal?.aborted ? inner(target, options) : answer;
  };
}
