/** Calls of the backend's functions, and the words for what they answer. */
export {
  ERROR_MESSAGE_KEYS,
  errorMessageKey,
  FUNCTION_ERROR_CODES,
  type FunctionErrorCode,
} from './errorCodes';
export {
  FUNCTION_TIMEOUT_MS,
  invokeFunction,
  queryFunction,
  toFnError,
  type FunctionFailure,
  type FunctionResult,
} from './invokeFunction';
export {
  accountExistsMessageKey,
  authErrorToastKey,
  showsSignInBadge,
  SIGN_IN_METHODS,
  weakPasswordMessageKey,
  type SignInMethod,
} from './signInMethods';
