// Imports the lists of the caller's older account, a few with each call.
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

const isName = (name: unknown): name is string => typeof name === 'string' && name.trim() !== '';

const migrateLegacyData: BackendFunction = async ({ user, older, body }) => {
  const userId = signedIn(user).claims.sub;
  const { wishlistName, untitledListName } = body;
  if (!isName(wishlistName) || !isName(untitledListName)) throw new Refused('bad_request', 400);
  return older.importLists(userId, { wishlist: wishlistName, untitledList: untitledListName });
};

export default migrateLegacyData;
