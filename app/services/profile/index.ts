/** The account's row in the backend: its name, its photo and its settings. */
export {
  fetchProfile,
  ProfileGoneError,
  profileToLoginPayload,
  sessionUserId,
  type AccountProfile,
} from './account';
export { uploadAvatar } from './avatar';
export { CurrencyWriteError, UnsupportedCurrencyError, updateUserCurrency } from './currency';
export { updateUsername, USERNAME_RE, type UsernameAnswer } from './username';
