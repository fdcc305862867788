/** The one client of the app's backend. Its library is large: only `supabase()` imports this module, on first use. */
import { createClient } from '@supabase/supabase-js';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { appState } from '@platform/appState';
import { keyValueStore } from '@platform/keyValue';
import { emitAuthEvent, SESSION_REFUSED_EVENT } from '@app/lib/auth/events';
import { i18n } from '@app/lib/i18n';
import { createLanguageFetch } from './languageFetch';
import { typed } from './queries';
import { createRefusalWatch } from './refusalWatch';
import { createRegionPinnedFetch } from './regionPinnedFetch';
import { createSessionGuardFetch } from './sessionGuardFetch';
import { createTimedFetch } from './timedFetch';

const sessions = keyValueStore('supabase-auth');
const hasSession = () => sessions.keys().some((key) => key.endsWith('-auth-token'));

const library = createClient(SUPABASE_URL, SUPABASE_KEY, {
  auth: {
    storage: {
      getItem: (key) => sessions.getText(key),
      setItem: (key, value) => sessions.set(key, value),
      removeItem: (key) => sessions.remove(key),
    },
    persistSession: true,
    autoRefreshToken: true,
    detectSessionInUrl: false,
  },
  global: {
    fetch: createSessionGuardFetch(
      createRefusalWatch(
        createRegionPinnedFetch(createLanguageFetch(createTimedFetch(), () => i18n.language)),
        SUPABASE_KEY,
        () => emitAuthEvent(SESSION_REFUSED_EVENT),
      ),
      SUPABASE_KEY,
      hasSession,
    ),
  },
});
// Switches off the client's own retries, for which there is no option: they would stretch a failure to many times the
// time limit, and callers have a backoff of their own.
library['rest'].retry = false;

appState.watch(() => {
  if (appState.current === 'active') void library.auth.startAutoRefresh();
  else void library.auth.stopAutoRefresh();
});

// Removes the session from the device. The client's own sign-out keeps one that the backend failed to end.
export const forgetSession = (): Promise<void> => library.auth['_removeSession']();

export const client = typed(library);
