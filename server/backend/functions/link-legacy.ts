// Looks for the caller's account of the app's older generation. None are kept here, so whatever proof the caller
// brings, the answer is that there is nothing to link; the app is told so once and then leaves the account alone.
import type { BackendFunction } from './index.ts';

const linkLegacy: BackendFunction = async ({ user, database }) => {
  const checked = user
    ? await database.transaction((transaction) =>
        transaction.query('update public.users set legacy_checked_at = clock_timestamp() where id = $1', [
          user.claims.sub,
        ]),
      )
    : undefined;
  if (!checked?.affectedRows) return Response.json({ error: 'invalid_token' }, { status: 401 });
  return Response.json({
    status: 'no_legacy_account',
    canLinkWithFirebaseSession: false,
    canLinkWithPassword: false,
  });
};

export default linkLegacy;
