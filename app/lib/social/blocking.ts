/** Shared by actions on other collectors: reporting a failure, and forgetting a user who was blocked. */
import { notify } from '@app/lib/notices';
import { recordSocialFault, SocialError } from '@app/services/social';
import { markUnfollowedLocally } from './followStore';
import { removeRecentProfile } from './recentProfiles';

/** `messageKey` names what has failed. */
export function socialFailure(error: unknown, messageKey: string): void {
  recordSocialFault(error);
  const isTooFast = error instanceof SocialError && error.kind === 'rate_limited';
  notify({ messageKey: isTooFast ? 'toasts:social.rateLimited' : messageKey }, 'error');
}

export function forgetBlocked(userId: string): void {
  markUnfollowedLocally(userId);
  removeRecentProfile(userId);
}
