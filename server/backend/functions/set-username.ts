// Gives the caller a name that nobody else has.
import type { BackendFunction } from './index.ts';

const NAME = /^[A-Za-z0-9_-]{5,30}$/;

/** Names that would pass for the app's makers. */
const RESERVED =
  /^(admin(istrator)?|moderator|official|staff|support|system|varnelle)(team|app|support|official)?\d*$/;

const refuse = (error: string, status: number) => Response.json({ error }, { status });

const setUsername: BackendFunction = async ({ request, user, database }) => {
  if (!user) return refuse('invalid_token', 401);
  const asked = (await request.json().catch(() => null)) as { username?: unknown } | null;
  const username = asked?.username;
  if (typeof username !== 'string' || !NAME.test(username)) return refuse('bad_request', 400);
  if (RESERVED.test(username.toLowerCase().replace(/[_-]/g, ''))) return refuse('username_not_allowed', 403);
  try {
    const { affectedRows } = await database.transaction((transaction) =>
      transaction.query('update public.users set username = $2 where id = $1', [user.claims.sub, username]),
    );
    return affectedRows ? Response.json({ username }) : refuse('invalid_token', 401);
  } catch (error) {
    if ((error as { code?: string }).code !== UNIQUE_VIOLATION) throw error;
    return refuse('username_taken', 409);
  }
};

const UNIQUE_VIOLATION = '23505';

export default setUsername;
