/** Every call of the backend on people and what they see of each other. Each fails with `SocialError`. */
export { classifySocialError, isGone, recordSocialFault, SocialError, type SocialErrorKind } from './errors';
export type { Unavailable } from './call';
export * from './feed';
export * from './lists';
export * from './people';
export {
  fetchOwnSocial,
  resetPrivateLink,
  updateOwnSocial,
  type OwnSocial,
  type OwnSocialChange,
} from './ownSocial';
