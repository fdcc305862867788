/**
 * Remembers that a user has just proved an address by a password reset, which may open their account of the older
 * generation.
 */
import { keyValueStore } from '@platform/keyValue';

const PREFIX = 'auth.recoveryClaim.';
export const RECOVERY_CLAIM_VALIDITY_MS = 3_600_000;
/** Tolerates a clock that was set back meanwhile by this much. */
const SLACK_MS = 300_000;

export const markRecoveryClaim = (userId: string, at = Date.now()): void =>
  keyValueStore().set(PREFIX + userId, String(at));

export function recoveryClaimPending(userId: string, now = Date.now()): boolean {
  const stored = keyValueStore().getText(PREFIX + userId);
  if (stored === null) return false;
  const age = now - Number(stored);
  if (age >= -SLACK_MS && age < RECOVERY_CLAIM_VALIDITY_MS) return true;
  keyValueStore().remove(PREFIX + userId);
  return false;
}

/** Clears the user's claim, or everybody's when no user is given. */
export function clearRecoveryClaims(userId = ''): void {
  const store = keyValueStore();
  const keys = userId ? [PREFIX + userId] : store.keys(PREFIX);
  for (const key of keys) store.remove(key);
}
