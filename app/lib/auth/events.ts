/** Tells the sign-in screens and the session of each other, so that neither has to know the other's module. */

/** The signed-in user could not be loaded. */
export const USER_DATA_FETCH_FAILED_EVENT = 'auth.userDataFetchFailed';
/** Whoever has signed in is to be loaded again. */
export const USER_DATA_RETRY_EVENT = 'auth.retryUserDataFetch';

type AuthEvent = typeof USER_DATA_FETCH_FAILED_EVENT | typeof USER_DATA_RETRY_EVENT;

const channel = new EventTarget();

export const emitAuthEvent = (name: AuthEvent): void => void channel.dispatchEvent(new Event(name));

export function onAuthEvent(name: AuthEvent, listener: () => void): () => void {
  channel.addEventListener(name, listener);
  return () => channel.removeEventListener(name, listener);
}
