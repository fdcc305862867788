// Brings the lists of the caller's older account over, a few with each call.
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

const migrateLegacyData: BackendFunction = async ({ user, database, body }) => {
  const userId = signedIn(user).claims.sub;
  const { wishlistName, untitledListName } = body;
  const names = [wishlistName, untitledListName];
  if (!names.every((name) => typeof name === 'string' && name.trim())) throw new Refused('bad_request', 400);
  const { rows } = await database.query<{ answer: object }>(
    'select private.import_older_account($1, $2, $3) as answer',
    [userId, ...names],
  );
  return rows[0]!.answer;
};

export default migrateLegacyData;
