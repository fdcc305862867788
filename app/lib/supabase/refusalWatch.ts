import { addressOf, type Fetch } from './timedFetch';

/**
 * Tells of every request that the backend has refused although it came with a user's token: the session may have been
 * ended elsewhere, and whoever is signed in would go on without a word that nothing is stored any more.
 */
export function createRefusalWatch(inner: Fetch, key: string, onRefused: () => void): Fetch {
  return async (target, options) => {
    const answer = await inner(target, options);
    const authorization = new Headers(options?.headers).get('authorization');
    const isUsers = authorization !== null && authorization !== `Bearer ${key}`;
    // The accounts' own client knows what its refusals mean.
    if (answer.status === 401 && isUsers && !addressOf(target).includes('/auth/v1/')) onRefused();
    return answer;
  };
}
