import { checkSessionNow } from '@app/lib/auth/checkSessionNow';
import { toUserDataError } from '@app/services/userData';
import type { WriteContext } from '../pipeline/context';
import { kindOf, type Change } from './index';

/** The backend has ended the session. What was to be sent can wait for the next one. */
export class SessionOverError extends Error {
  override name = 'SessionOverError';
}

/** A refused session gets one more try, since its token may only have been too old. */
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
