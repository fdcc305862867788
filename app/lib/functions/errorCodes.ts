/** The error codes of the backend's functions, with the key of the message for each. */
export const ERROR_MESSAGE_KEYS = {
  bad_request: 'toasts:authErrors.badRequest',
  apple_reauth_required: 'toasts:authErrors.appleReauthRequired',
  invalid_token: 'toasts:authErrors.sessionExpired',
  invalid_credentials: 'toasts:authErrors.invalidCredentials',
  legacy_account_disabled: 'toasts:authErrors.accountDisabled',
  legacy_account_not_found: 'toasts:authErrors.accountNotFound',
  already_linked_elsewhere: 'toasts:authErrors.alreadyLinkedElsewhere',
  account_exists: 'toasts:authErrors.accountExists',
  email_in_use: 'toasts:authErrors.emailInUse',
  password_reset_required: 'toasts:authErrors.passwordResetRequired',
  apple_account_mismatch: 'toasts:authErrors.appleAccountMismatch',
  username_taken: 'components.usernameChangeModal.usernameTaken',
  username_not_allowed: 'components.usernameChangeModal.usernameNotAllowed',
  rate_limited: 'toasts:authErrors.rateLimited',
  firebase_unavailable: 'toasts:authErrors.serviceUnavailable',
  unavailable: 'toasts:authErrors.serviceUnavailable',
  internal: 'toasts:authErrors.generic',
  network: 'toasts:general.connectionError',
} as const;

/**
 * Follows the table, so a new code needs only a new entry with its message key.
 */
export type FunctionErrorCode = keyof typeof ERROR_MESSAGE_KEYS;

/**
 * Object.keys is typed as plain strings. The cast holds because the table is a literal whose own
 * keys are exactly these codes.
 */
export const FUNCTION_ERROR_CODES = Object.keys(ERROR_MESSAGE_KEYS) as readonly FunctionErrorCode[];

/**
 * Asks for own keys only: `in` would also accept inherited names such as "toString". The type
 * check comes first because the code may be any value.
 */
export const isFunctionErrorCode = (code: unknown): code is FunctionErrorCode =>
  typeof code === 'string' && Object.hasOwn(ERROR_MESSAGE_KEYS, code);

/**
 * Takes any string, and an unknown code gives undefined, so the caller has to choose a message for
 * that case. "rate_limited" gives 'toasts:authErrors.rateLimited'.
 */
export const errorMessageKey = (code: string): string | undefined =>
  isFunctionErrorCode(code) ? ERROR_MESSAGE_KEYS[code] : undefined;
