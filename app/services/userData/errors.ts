import type { PostgrestError } from '@supabase/supabase-js';
import { isUnsentRequest } from '@app/lib/supabase/networkFailure';

export type UserDataErrorKind = 'timeout' | 'network' | 'conflict' | 'not_allowed' | 'not_found' | 'server';

/** Why a call on the user's data failed. */
export class UserDataError extends Error {
  override name = 'UserDataError';
  constructor(
    message: string,
    readonly kind: UserDataErrorKind,
    /** The backend's code, or "ROW_GONE" for a row that another device removed. */
    readonly code: string,
    /** The HTTP status: 0 when no answer came, -1 when it isn't known. */
    readonly status: number,
  ) {
    super(message);
  }
}

export type AnsweredError = Partial<Pick<PostgrestError, 'message' | 'code'>>;

/**
 * Whether somebody else has answered in the backend's place: a proxy that can't reach it, or a Wi-Fi with its login page.
 * The client's library gives what isn't JSON as a message without a code. A request that is too large for a proxy will
 * always be.
 */
const isStandIn = ({ message = '', code }: AnsweredError, status: number): boolean =>
  [502, 503, 504].includes(status) ||
  (code === undefined && status !== 413 && (status < 300 || /^\s*</.test(message)));

export function classifyError(error: AnsweredError, status: number): UserDataErrorKind {
  const { message, code } = error;
  if (status === 0) return message?.startsWith('AbortError') ? 'timeout' : 'network';
  if (isStandIn(error, status)) return 'network';
  switch (code) {
    case '23505':
      return 'conflict';
    case 'QZ001':
      return 'not_allowed';
    case 'P0002':
    case 'PGRST116':
      return 'not_found';
    default:
      return 'server';
  }
}

export function fail(error: AnsweredError, status: number): never {
  const kind = classifyError(error, status);
  throw new UserDataError(error.message || 'request failed', kind, error.code ?? '', status);
}

/** Throws the error of a call about a sale. "Not found" means that another device has removed the sale or its row. */
export function failSale(error: AnsweredError, status: number): never {
  if (error.code !== 'P0002') fail(error, status);
  throw new UserDataError(error.message || 'changed on another device', 'not_found', 'ROW_GONE', status);
}

/** Converts whatever a call threw to a `UserDataError`. */
export function toUserDataError(thrown: unknown): UserDataError {
  if (thrown instanceof UserDataError) return thrown;
  const { name, message } = thrown instanceof Object ? (thrown as Partial<Error>) : {};
  const text = typeof message === 'string' ? message : String(thrown);
  if (name === 'AbortError') return new UserDataError(text, 'timeout', '', 0);
  if (name === 'OfflineWriteError' || isUnsentRequest(name, text)) {
    return new UserDataError(text, 'network', '', 0);
  }
  return new UserDataError(text, 'server', '', -1);
}
