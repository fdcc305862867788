/*
 * Checks a wanted username against the pattern, sends it to `set-username`, and folds the outcome
 * into one `UsernameAnswer`, so that refusals come back as values to tell apart by `kind`.
 */
import { errorMessageKey, invokeFunction } from '@app/lib/functions';
import { fallback, object, text } from '@app/utils/validation';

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

/** Returns the name as the backend keeps it. */
export async function updateUsername(username: string): Promise<UsernameAnswer> {
  if (!USERNAME_RE.test(username)) return { kind: 'invalid' };
  const answer = await invokeFunction('set-username', { username });
  // Where the answer carries no readable name, the name that was sent stands in for it.
  if (answer.ok) return { kind: 'ok', ...fallback(object({ username: text }), { username })(answer.data) };
  const { code } = answer;
  if (code in REFUSALS) return { kind: REFUSALS[code as keyof typeof REFUSALS] };
  return { kind: 'error', messageKey: errorMessageKey(code) ?? 'toasts:authErrors.generic' };
}
