export { Avatar } from './Avatar';
export { UsernameChangeModal, UsernameForm } from './UsernameChangeModal';
export { useUsernameForm, USERNAME_MAX } from './useUsernameForm';
