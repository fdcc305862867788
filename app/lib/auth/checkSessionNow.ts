import { probeSessionState, type SessionState } from '@app/services/auth/session';
import { signInsBegun } from './interactiveSignIn';
import { emitAuthEvent, SESSION_ENDED_EVENT } from './events';

let running: Promise<SessionState> | undefined;

/**
 * To be called when the backend has refused a request with 401. Returns "usable" when the session stands and has a new
 * token, so that the request can be retried; "refresh_failed" when the backend couldn't be asked; "none" when the
 * session is over: the user is signed out, told so and led to the sign-in, and what they have entered stays theirs
 * (`logOut`).
 */
export function checkSessionNow(): Promise<SessionState> {
  running ??= check().finally(() => (running = undefined));
  return running;
}

async function check(): Promise<SessionState> {
  const signIns = signInsBegun();
  const state = await probeSessionState();
  // A user who has signed in meanwhile has a session of their own.
  if (state === 'none' && signInsBegun() === signIns) emitAuthEvent(SESSION_ENDED_EVENT);
  return state;
}
