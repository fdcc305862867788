import { addressOf, type Fetch } from './timedFetch';

/**
 * Calls `onRefused` when the backend refuses a request that came with a user's token: the session may have been ended
 * elsewhere, and the user would go on without a word that nothing is stored any more.
 */
export function createRefusalWatch(inner: Fetch, key: string, onRefused: () => void): Fetch {
  return async (target, options) => {
    const answer = await inner(target, options);
    const authorization = new Headers(options?.headers).get('authorization');
    const isUsers = authorization !== null && authorization !== `Bearer ${key}`;
    // The authentication client handles its own refusals.
    if (answer.status === 401 && isUsers && !addressOf(target).includes('/auth/v1/')) onRefused();
    return answer;
  };
}
