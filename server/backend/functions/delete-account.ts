// Deletes the caller's account with everything that belongs to it: rows, pictures, sessions, and the account of the
// app's older generation. A user who signs in with Apple has to confirm there, and the app's grant at Apple is revoked.
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

const deleteAccount: BackendFunction = async ({ user, database, files, services, body }) => {
  const userId = signedIn(user).claims.sub;
  const apple = body.apple as { authorizationCode?: unknown } | undefined;
  const confirmed =
    typeof apple?.authorizationCode === 'string' ? services.redeemCode(apple.authorizationCode) : undefined;
  const { pictures, hadApple } = await database.transaction(async (transaction) => {
    const identities = await transaction.query<{ provider_id: string }>(
      `select provider_id from auth.identities where user_id = $1 and provider = 'apple'`,
      [userId],
    );
    const hadApple = identities.rows.length > 0;
    if (hadApple && !confirmed) throw new Refused('apple_reauth_required', 403);
    if (hadApple && identities.rows.every(({ provider_id }) => provider_id !== confirmed)) {
      throw new Refused('apple_account_mismatch', 403);
    }
    await transaction.query(
      'delete from private.older_accounts where uid = (select firebase_uid from public.users where id = $1)',
      [userId],
    );
    const { affectedRows } = await transaction.query('delete from auth.users where id = $1', [userId]);
    if (!affectedRows) throw new Refused('invalid_token', 401);
    const pictures = await transaction.query<{ version: string }>(
      'delete from storage.objects where (storage.foldername(name))[1] = $1 returning version',
      [userId],
    );
    return { pictures: pictures.rows, hadApple };
  });
  await Promise.all(pictures.map(({ version }) => files.remove(version)));
  return { appleRevocation: hadApple ? 'revoked' : 'not_needed' };
};

export default deleteAccount;
