import { checkSessionNow } from '@app/lib/auth/checkSessionNow';
import { toUserDataError, UserDataError } from '@app/services/userData';
import { SessionOverError } from '../pending';
import type { WriteContext } from '../pipeline/context';
import { kindOf, type Change } from './index';

export const sendChange = (ctx: WriteContext, change: Change): Promise<unknown> =>
  withSession(() => kindOf(change).send(change.sent, ctx));

/**
 * Asks the backend, and again after a refused session, since its token may only have expired. When no new one can be had
 * now, that counts as a lost network.
 */
export async function withSession<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    if (toUserDataError(error).status !== 401) throw error;
    const session = await checkSessionNow();
    if (session === 'none') throw new SessionOverError();
    if (session !== 'usable') throw new UserDataError('no new token can be had', 'network', '', 0);
    return ask();
  }
}
