// Mails a code for a new password, also to users who only have an account of the app's older generation. The answer is
// the same without any account, so that nobody learns which addresses have one.
import { Refusal } from '../accounts/refusal.ts';
import type { BackendFunction } from './index.ts';
import { Refused } from './refused.ts';

const legacyPasswordReset: BackendFunction = async ({
  body: { email },
  sender,
  languages,
  accounts,
  older,
}) => {
  if (typeof email !== 'string') throw new Refused('bad_request', 400);
  try {
    await older.addSuccessor(email);
    await accounts.sendCode(email, 'recovery', sender, languages);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    throw new Refused(error.status === 429 ? 'rate_limited' : 'bad_request', error.status);
  }
  return {};
};

export default legacyPasswordReset;
