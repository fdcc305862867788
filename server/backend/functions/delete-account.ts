// Deletes the caller's account with everything that is the caller's: rows, pictures, sessions.
import type { BackendFunction } from './index.ts';

const deleteAccount: BackendFunction = async ({ user, database, files }) => {
  if (!user) return Response.json({ error: 'invalid_token' }, { status: 401 });
  const userId = user.claims.sub;
  const pictures = await database.transaction(async (transaction) => {
    const { affectedRows } = await transaction.query('delete from auth.users where id = $1', [userId]);
    if (!affectedRows) return undefined;
    return transaction.query<{ version: string }>(
      'delete from storage.objects where (storage.foldername(name))[1] = $1 returning version',
      [userId],
    );
  });
  if (!pictures) return Response.json({ error: 'invalid_token' }, { status: 401 });
  await Promise.all(pictures.rows.map(({ version }) => files.remove(version)));
  return Response.json({ appleRevocation: 'not_needed' });
};

export default deleteAccount;
