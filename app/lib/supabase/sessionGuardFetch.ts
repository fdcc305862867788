import { addressOf, type Fetch } from './timedFetch';

/**
 * While its token can't be refreshed, the client asks as if nobody were signed in, and the backend refuses. That says
 * nothing about the user's rights: it counts as a request that was cut off, to be tried again later.
 */
export function createSessionGuardFetch(inner: Fetch, key: string, hasSession: () => boolean): Fetch {
  return async (target, options) => {
    const answer = await inner(target, options);
    if (answer.status !== 401 || !/^https?:\/\/[^/]+\/rest\/v1\//i.test(addressOf(target))) return answer;
    const authorization = new Headers(options?.headers).get('authorization');
    if ((authorization && authorization !== `Bearer ${key}`) || !hasSession()) return answer;
    throw new DOMException('No session token: the token refresh has not succeeded', 'AbortError');
  };
}
