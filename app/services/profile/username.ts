import { errorMessageKey, invokeFunction } from '@app/lib/functions';

export const USERNAME_RE = /^[A-Za-z0-9_-]{5,30}$/;

export type UsernameAnswer =
  | { kind: 'ok'; username: string }
  | { kind: 'invalid' | 'taken' | 'not_allowed' }
  | { kind: 'error'; messageKey: string };

const REFUSALS = {
  username_taken: 'taken',
  username_not_allowed: 'not_allowed',
  bad_request: 'invalid',
} as const;

/** Answers the name as the backend keeps it. */
export async function updateUsername(username: string): Promise<UsernameAnswer> {
  if (!USERNAME_RE.test(username)) return { kind: 'invalid' };
  const answer = await invokeFunction('set-username', { username });
  if (answer.ok) {
    const { username: kept } = (answer.data instanceof Object ? answer.data : {}) as { username?: unknown };
    return { kind: 'ok', username: typeof kept === 'string' ? kept : username };
  }
  const { code } = answer;
  if (code in REFUSALS) return { kind: REFUSALS[code as keyof typeof REFUSALS] };
  return { kind: 'error', messageKey: errorMessageKey(code) ?? 'toasts:authErrors.generic' };
}
