/** The account's row in the backend: its name and its photo. */
export { uploadAvatar } from './avatar';
export { updateUsername, USERNAME_RE, type UsernameAnswer } from './username';
