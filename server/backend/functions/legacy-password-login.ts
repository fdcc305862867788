// Signs in with the password of an account of the app's older generation, and creates a new account from it.
import type { BackendFunction } from './index.ts';
import { Refused } from './refused.ts';

const legacyPasswordLogin: BackendFunction = async ({ sender, older, body: { email, password } }) => {
  if (typeof email !== 'string' || typeof password !== 'string') throw new Refused('bad_request', 400);
  const session = await older.signUp(await older.byPassword(email, password, sender));
  return { session, userId: session.user.id };
};

export default legacyPasswordLogin;
