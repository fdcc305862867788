/** Binds the session's controller to the backend and to the app. Loaded once the first screen stands. */
import type { Session, SupabaseClient } from '@supabase/supabase-js';
import { appState } from '@platform/appState';
import { widgetHost } from '@platform/widgetHost';
import { syncUserData } from '@app/actions/collectionActions';
import { logOut, requestLogin, syncAccountCurrency } from '@app/actions/loginActions';
import { setFirstListPending } from '@app/actions/tempActions';
import { currencyChangeSeq } from '@app/lib/currency';
import { notify } from '@app/lib/notices';
import { supabase } from '@app/lib/supabase';
import { afterOnboarding, isAppUp } from '@app/lib/onboarding/state';
import { registerPushToken, unregisterPushToken } from '@app/lib/push/registration';
import { runUpgradeExchange } from '@app/services/auth/deviceSignIn';
import { performLogout } from '@app/services/auth/logout';
import { adoptSession, currentSessionState, probeSessionState } from '@app/services/auth/session';
import NavigationService from '@app/navigation/NavigationService';
import { insideTab } from '@app/navigation/routes';
import { fetchProfile, profileToLoginPayload, type AccountProfile } from '@app/services/profile';
import { store } from '@app/store/handle';
import { clearAnalyticsUserId, setAnalyticsUserId } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { retrying } from '@app/utils/retrying';
import { checkSessionNow } from './checkSessionNow';
import {
  emitAuthEvent,
  onAuthEvent,
  SESSION_ENDED_EVENT,
  SESSION_REFUSED_EVENT,
  USER_DATA_FETCH_FAILED_EVENT,
  USER_DATA_RETRY_EVENT,
} from './events';
import { consumeInteractiveSignIn, isInteractiveSignIn } from './interactiveSignIn';
import { linkLegacy } from './linkLegacy';
import { clearPendingIdentity, takePendingIdentity, type PendingIdentity } from './pendingIdentity';
import { runPostSignInLink } from './postSignInLink';
import { clearV3ProofPending, pendingV3ProofFor } from './proofMarker';
import { recoveryClaimPending } from './recoveryClaim';
import { createAuthSessionController } from './sessionController';
import type { SessionListener } from './sessionDeps';
import { setSignInPending } from './signInLock';
import { startSlowSignInNotice } from './slowSignInNotice';

type Auth = SupabaseClient['auth'];

/** Follows the session from now on; returns an unsubscribe function. */
export async function startAuthSession(): Promise<() => void> {
  // Nothing is followed until the client is there; from here on the function runs through without
  // waiting, so the caller gets the unsubscribe function only once all listeners are attached.
  const { auth } = await retrying(supabase);
  const controller = createAuthSessionController({
    // Read from the store at each call, since the login can change while the controller is at
    // work.
    isLoggedIn: () => store.getState().loginReducer.isLoggedIn,
    subscribe: (listener) => followSession(auth, listener),
    // A read that fails counts as no session, so the controller gets null here and never a
    // rejection from the client.
    getSession: () =>
      auth.getSession().then(
        ({ data }) => data.session,
        () => null,
      ),
    sessionState: currentSessionState,
    probeSessionState,
    fetchProfile,
    postSignInLink: () =>
      runPostSignInLink({
        linkLegacy,
        adoptSession,
        takePendingIdentity,
        // The identity comes from takePendingIdentity; only the client is bound here, because the
        // link step itself doesn't know it.
        linkIdentity: (identity) => linkPendingIdentity(auth, identity),
        recordError: recordErrorOnce,
        sessionState: currentSessionState,
      }),
    consumeInteractiveSignIn,
    runExchange: runUpgradeExchange,
    // Two ways out: this one runs the whole performLogout, while loggedOut below only updates the
    // app's own state. Both mark the logout as an ended session and not as the user's wish.
    logout: () => performLogout(store.dispatch, { sessionEnded: true }),
    clearPendingIdentity,
    login,
    markFirstListPending: (userId) => store.dispatch(setFirstListPending(true, userId)),
    // The marker holds a user's id, so a proof that is still owed by somebody else doesn't count
    // for this user.
    v3ProofPending: (userId) => pendingV3ProofFor() === userId,
    recoveryClaimPending,
    clearV3ProofPending,
    // The store changes first. Dropping the push token is not waited for, so a slow network can't
    // hold up the logout.
    loggedOut() {
      store.dispatch(logOut({ sessionEnded: true }));
      clearAnalyticsUserId();
      void unregisterPushToken();
    },
    askToSignIn: () =>
      void NavigationService.navigate('Tabs', insideTab('UserTab', 'AuthStack', { screen: 'Login' })),
    toast: tell,
    // The screens hear of the failure in any case; the sync is begun only for a user who is
    // already logged in.
    emitFetchFailed() {
      emitAuthEvent(USER_DATA_FETCH_FAILED_EVENT);
      // A sync finds out whether the server can be reached at all. Otherwise only a successful load would begin one.
      if (store.getState().loginReducer.isLoggedIn) store.dispatch(syncUserData('session'));
    },
    recordError: recordErrorOnce,
    currencyMark: currencyChangeSeq,
    applyAccountCurrency: (userId, code, mark) => store.dispatch(syncAccountCurrency(userId, code, mark)),
    setSignInPending,
    slowSignInNotice: startSlowSignInNotice,
  });
  controller.start();
  // The order matters when these are called one after the other: the listeners go first and the
  // controller is disposed of last, so none of these events can reach it after its end.
  const stops = [
    appState.watch(() => appState.current === 'active' && controller.onForeground()),
    onAuthEvent(USER_DATA_RETRY_EVENT, () => controller.onRetryRequested()),
    onAuthEvent(SESSION_REFUSED_EVENT, () => void checkSessionNow()),
    onAuthEvent(SESSION_ENDED_EVENT, () => controller.onSessionEnded()),
    () => controller.dispose(),
  ];
  return () => stops.forEach((stop) => stop());
}

/**
 * Drops repeated sign-in events: the client announces the sign-in again whenever the page comes back to the front, and
 * then only one that the user has begun is news.
 */
function followSession(auth: Auth, listener: SessionListener): () => void {
  // The access token of the latest event, whatever its kind. Signing in with token A passes at
  // first; a second SIGNED_IN with A is dropped, one with a new token B passes. A sign-out resets
  // it to undefined, so that the next sign-in is news again.
  let known: string | undefined;
  const { data } = auth.onAuthStateChange((event, session) => {
    // The interactive mark is only looked at here. Using it up is left to the controller, which is
    // handed consumeInteractiveSignIn; consuming it here would hide from the controller that the
    // user began this sign-in.
    const isRepeated = event === 'SIGNED_IN' && session?.access_token === known && !isInteractiveSignIn();
    // Must come after the comparison above, which needs the token of the event before, and must
    // also run for events that are dropped.
    known = session?.access_token;
    // Not awaited, so that the client's callback returns at once.
    if (event === 'USER_UPDATED' && store.getState().loginReducer.isLoggedIn) void renewWidgetToken();
    if (!isRepeated) listener(event, session);
  });
  return () => data.subscription.unsubscribe();
}

/** A new password invalidates the token with which widgets read the account. */
async function renewWidgetToken(): Promise<void> {
  // The module is loaded only where the platform has widgets, which keeps it out of the way
  // everywhere else.
  if (widgetHost.isThere) await (await import('@app/lib/widgets/token')).rotateWidgetToken();
}

/**
 * The client reports a refusal in its result instead of rejecting. It is thrown here so that the
 * caller can't take a failed link for a successful one.
 */
async function linkPendingIdentity(auth: Auth, { provider, idToken, nonce }: PendingIdentity): Promise<void> {
  const { error } = await auth.linkIdentity({ provider, token: idToken, nonce });
  if (error) throw error;
}

/**
 * The address comes from the session's user, the rest from the profile. The login is dispatched
 * before the push token is registered, and the registration isn't waited for.
 */
function login(profile: AccountProfile, { user }: Session): void {
  store.dispatch(requestLogin(profileToLoginPayload(profile, user.email)));
  void registerPushToken();
  setAnalyticsUserId(user.id, profile.firebase_uid);
}

/** Shows a notice once the onboarding is over. That a sign-in is under way is no news by then, and is left out. */
function tell(messageKey: string): void {
  // The progress message is dropped at once if the app isn't up yet, instead of being queued like
  // the others. Every other key is kept until the onboarding is over and shown as an error.
  const isProgress = messageKey === 'toasts:auth.signingIn';
  if (isProgress && !isAppUp()) return;
  afterOnboarding(() => notify({ messageKey }, isProgress ? 'info' : 'error'));
}
