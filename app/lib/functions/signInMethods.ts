/** How the sign-in screens word what they hear of an account. */
import { isRetryableAuthError } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';
import { fieldsOf } from '@app/utils/validation';

export const SIGN_IN_METHODS = ['google', 'apple', 'email'] as const;
export type SignInMethod = (typeof SIGN_IN_METHODS)[number];

const ACCOUNT_EXISTS_KEYS: Readonly<Record<string, string>> = {
  google: 'screens:login.accountExistsGoogle',
  apple: 'screens:login.accountExistsApple',
  email: 'screens:login.accountExistsEmail',
  'google,apple': 'screens:login.accountExistsGoogleApple',
  'google,email': 'screens:login.accountExistsGoogleEmail',
  'apple,email': 'screens:login.accountExistsAppleEmail',
  'google,apple,email': 'screens:login.accountExistsAll',
};

/** An account without any method needs a password first; of one without a list nothing is known. */
export function accountExistsMessageKey(methods?: readonly string[] | null): string {
  if (methods?.length === 0) return 'screens:login.accountExistsReset';
  const known = SIGN_IN_METHODS.filter((method) => methods?.includes(method)).join();
  return ACCOUNT_EXISTS_KEYS[known] ?? 'screens:login.accountExistsV4';
}

/** Whether the method's button is marked as the one to take. */
export const showsSignInBadge = (
  method: SignInMethod,
  lastUsed: string | null | undefined,
  known?: readonly string[] | null,
): boolean => (known?.length ? known.includes(method) : method === lastUsed);

export function weakPasswordMessageKey(error: unknown): string {
  const { name, reasons } = fieldsOf(error);
  const isLeaked = name === 'AuthWeakPasswordError' && Array.isArray(reasons) && reasons.includes('pwned');
  return isLeaked ? 'screens:register.pwnedPassword' : 'screens:register.weakPassword';
}

export function authErrorToastKey(error: unknown): string {
  if (isRetryableAuthError(error)) return 'toasts:general.connectionError';
  if ((error as { status?: number } | null)?.status === 429) return 'toasts:authErrors.rateLimited';
  recordErrorOnce(error);
  return 'toasts:authErrors.generic';
}
