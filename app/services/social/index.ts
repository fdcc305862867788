/** Every call of the backend on people and what they see of each other. Each fails with `SocialError`. */
export { classifySocialError, isSocialFault, SocialError, type SocialErrorKind } from './errors';
export {
  fetchOwnSocial,
  resetPrivateLink,
  updateOwnSocial,
  type OwnSocial,
  type OwnSocialChange,
} from './ownSocial';
