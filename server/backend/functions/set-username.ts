// Changes the caller's username, which has to be unique.
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

const NAME = /^[A-Za-z0-9_-]{5,30}$/;

/** Names that would look like an official account of the app. */
const RESERVED =
  /^(admin(istrator)?|moderator|official|staff|support|system|varnelle)(team|app|support|official)?\d*$/;

const setUsername: BackendFunction = async ({ body: { username }, user, database }) => {
  const userId = signedIn(user).claims.sub;
  if (typeof username !== 'string' || !NAME.test(username)) throw new Refused('bad_request', 400);
  // Compared without case and separators: "Support_Team-7" becomes "supportteam7" and is refused.
  if (RESERVED.test(username.toLowerCase().replace(/[_-]/g, ''))) {
    throw new Refused('username_not_allowed', 403);
  }
  // Uniqueness is left to the database. A query beforehand could let two simultaneous calls take
  // the same name.
  try {
    const { affectedRows } = await database.query('update public.users set username = $2 where id = $1', [
      userId,
      username,
    ]);
    // An update that matches no row doesn't fail, so only the count shows that the user's row is
    // gone.
    if (!affectedRows) throw new Refused('invalid_token', 401);
    return { username };
  } catch (error) {
    // Also passes on the Refused from above, whose code differs.
    if ((error as { code?: string }).code !== UNIQUE_VIOLATION) throw error;
    throw new Refused('username_taken', 409);
  }
};

const UNIQUE_VIOLATION = '23505';

export default setUsername;
