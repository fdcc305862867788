import { checkSessionNow } from '@app/lib/auth/checkSessionNow';
import { toUserDataError } from '@app/services/userData';
import type { WriteContext } from '../pipeline/context';
import { kindOf, type Change } from './index';

/** The backend has ended the session. The change stays in the outbox until the user signs in again. */
export class SessionOverError extends Error {
  override name = 'SessionOverError';
}

/** Sends the change, and retries once after a refused session, since its token may only have expired. */
export async function sendChange(ctx: WriteContext, change: Change): Promise<unknown> {
  const { send } = kindOf(change);
  try {
    return await send(change.sent, ctx);
  } catch (error) {
    if (toUserDataError(error).status !== 401) throw error;
    const session = await checkSessionNow();
    if (session === 'none') throw new SessionOverError();
    if (session !== 'usable') throw error;
    return send(change.sent, ctx);
  }
}
