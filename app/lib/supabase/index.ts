/** The client of the app's backend. */
import type { Client } from './queries';

export { isNetworkFailure, isRetryableAuthError } from './networkFailure';
export { createRegionPinnedFetch, functionNameOf, VARNELLE_PINNED_FUNCTIONS } from './regionPinnedFetch';
export { createSessionGuardFetch } from './sessionGuardFetch';
export type { Client, Columns, Given, Procedure } from './queries';
export {
  createTimedFetch,
  LONG_REQUEST_TIMEOUTS,
  SUPABASE_REQUEST_TIMEOUT_MS,
  type Fetch,
} from './timedFetch';

let loading: Promise<Client> | undefined;

/** The app's one client of its backend; the first call loads its library. */
export function supabase(): Promise<Client> {
  loading ??= import('./client').then(
    ({ client }) => client,
    (error) => {
      loading = undefined;
      throw error;
    },
  );
  return loading;
}

/** Removes the session from this device, whatever the backend says. */
export const forgetSession = (): Promise<void> => import('./client').then((module) => module.forgetSession());
