// Mails a code for a new password. Answers the same whether the address has an account or not.
import { Refusal } from '../accounts/refusal.ts';
import type { BackendFunction } from './index.ts';
import { Refused } from './refused.ts';

const legacyPasswordReset: BackendFunction = async ({ body: { email }, sender, accounts }) => {
  if (typeof email !== 'string') throw new Refused('bad_request', 400);
  try {
    await accounts.sendCode(email, 'recovery', sender);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    throw new Refused(error.status === 429 ? 'rate_limited' : 'bad_request', error.status);
  }
  return {};
};

export default legacyPasswordReset;
