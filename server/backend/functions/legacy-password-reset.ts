// Mails a code for a new password. Answers the same whether the address has an account or not.
import { Refusal } from '../accounts/refusal.ts';
import type { BackendFunction } from './index.ts';

const legacyPasswordReset: BackendFunction = async ({ request, sender, accounts }) => {
  const asked = (await request.json().catch(() => null)) as { email?: unknown } | null;
  if (typeof asked?.email !== 'string') return Response.json({ error: 'bad_request' }, { status: 400 });
  try {
    await accounts.sendCode(asked.email, 'recovery', sender);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const isBusy = error.status === 429;
    return Response.json({ error: isBusy ? 'rate_limited' : 'bad_request' }, { status: error.status });
  }
  return Response.json({});
};

export default legacyPasswordReset;
