export { Avatar } from './Avatar';
export { UsernameChangeModal } from './UsernameChangeModal';
export { useUsernameForm, USERNAME_MAX } from './useUsernameForm';
