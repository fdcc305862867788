import type { PostgrestError } from '@supabase/supabase-js';
import { isUnsentRequest } from '@app/lib/supabase/networkFailure';
import { recordErrorOnce } from '@app/utils/logs';

export type SocialErrorKind =
  | 'timeout'
  | 'network'
  | 'unavailable'
  | 'private'
  | 'rate_limited'
  | 'username_required'
  | 'invalid'
  | 'limit'
  | 'server';

/** Why a call about people failed. Only "server" is a fault that anybody has to look into. */
export class SocialError extends Error {
  override name = 'SocialError';
  constructor(
    message: string,
    readonly kind: SocialErrorKind,
    /** The backend's error code. */
    readonly code: string,
  ) {
    super(message);
  }
}

type AnsweredError = Partial<Pick<PostgrestError, 'message' | 'code'>>;

const KINDS: Readonly<Record<string, SocialErrorKind>> = {
  P0002: 'unavailable',
  QZ429: 'rate_limited',
  '22023': 'invalid',
  '54000': 'limit',
};

export function classifySocialError(
  { message = '', code = '' }: AnsweredError,
  status: number,
): SocialErrorKind {
  if (status === 0) return /^AbortError\b/.test(message) ? 'timeout' : 'network';
  if (code === '42501') return message.includes('profile_private') ? 'private' : 'server';
  if (code === '22023' && message.includes('username_required')) return 'username_required';
  return KINDS[code] ?? 'server';
}

export function fail(error: AnsweredError, status: number): never {
  throw new SocialError(
    error.message || 'request failed',
    classifySocialError(error, status),
    error.code ?? '',
  );
}

/** Converts whatever the backend's client threw to a `SocialError`. */
export function toSocialError(thrown: unknown): SocialError {
  if (thrown instanceof SocialError) return thrown;
  const { name, message = String(thrown) } = (thrown ?? {}) as Partial<Error>;
  if (name === 'AbortError') return new SocialError(message, 'timeout', '');
  return new SocialError(message, isUnsentRequest(name, message) ? 'network' : 'server', '');
}

export const malformed = (name: string): SocialError =>
  new SocialError(`${name}: malformed answer`, 'server', '');

/**
 * Reports an error if it is a fault. The kinds other than "server" are to be expected: no network, or a profile that is
 * gone.
 */
export function recordSocialFault(error: unknown): void {
  if (!(error instanceof SocialError) || error.kind === 'server') recordErrorOnce(error);
}

/** True when the requested profile or list no longer exists, or not for this user. */
export const isGone = (error: unknown): boolean =>
  error instanceof SocialError && (error.kind === 'unavailable' || error.kind === 'private');
