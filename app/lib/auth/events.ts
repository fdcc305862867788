/** Tells the sign-in screens and the session of each other, so that neither has to know the other's module. */

/** The signed-in user could not be loaded. */
export const USER_DATA_FETCH_FAILED_EVENT = 'auth.userDataFetchFailed';
/** Asks for the signed-in user to be loaded again. */
export const USER_DATA_RETRY_EVENT = 'auth.retryUserDataFetch';
/** The backend has refused a request for its token. */
export const SESSION_REFUSED_EVENT = 'auth.sessionRefused';
/** The backend has ended the session of whoever is signed in. */
export const SESSION_ENDED_EVENT = 'auth.sessionEnded';

type AuthEvent =
  | typeof USER_DATA_FETCH_FAILED_EVENT
  | typeof USER_DATA_RETRY_EVENT
  | typeof SESSION_REFUSED_EVENT
  | typeof SESSION_ENDED_EVENT;

const channel = new EventTarget();

export const emitAuthEvent = (name: AuthEvent): void => void channel.dispatchEvent(new Event(name));

export function onAuthEvent(name: AuthEvent, listener: () => void): () => void {
  channel.addEventListener(name, listener);
  return () => channel.removeEventListener(name, listener);
}
