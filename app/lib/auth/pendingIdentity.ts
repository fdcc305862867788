/** The Google or Apple account that was just signed in with, kept until the account it belongs to is settled. */
export interface PendingIdentity {
  provider: 'google' | 'apple';
  idToken: string;
  /** Only set for Apple. */
  nonce?: string;
}

let pending: PendingIdentity | undefined;

export function setPendingIdentity(identity: PendingIdentity): void {
  pending = identity;
}

export function takePendingIdentity(): PendingIdentity | undefined {
  const taken = pending;
  pending = undefined;
  return taken;
}

/** Forgets the identity, so that it is never added to an account that was signed in to in another way. */
export const clearPendingIdentity = (): void => void takePendingIdentity();
