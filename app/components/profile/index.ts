export { Avatar } from './Avatar';
export { UsernameChangeModal, UsernameForm } from './UsernameChangeModal';
