import { probeSessionState, type SessionState } from '@app/services/auth/session';
import { signInsBegun } from './interactiveSignIn';
import { emitAuthEvent, SESSION_ENDED_EVENT } from './events';

let running: Promise<SessionState> | undefined;

/**
 * For whoever was refused with 401. "usable": the session stands and has a new token, so the request may be sent again.
 * "refresh_failed": nobody could be asked. "none": the session is over; the user is signed out, told so and led to the
 * sign-in, and what they have entered stays theirs (`logOut`).
 */
export function checkSessionNow(): Promise<SessionState> {
  running ??= check().finally(() => (running = undefined));
  return running;
}

async function check(): Promise<SessionState> {
  const signIns = signInsBegun();
  const state = await probeSessionState();
  // Whoever has signed in meanwhile has another session.
  if (state === 'none' && signInsBegun() === signIns) emitAuthEvent(SESSION_ENDED_EVENT);
  return state;
}
