/**
 * Remembers the user who still has to prove that an account of the app's older generation was theirs. One user at a
 * time.
 */
import { keyValueStore } from '@platform/keyValue';

const KEY = 'v3Proof.pendingFor';
export const V3_PROOF_PENDING_TTL_MS = 7 * 24 * 3_600_000;

export function pendingV3ProofFor(now = Date.now()): string | null {
  try {
    const stored = keyValueStore().getText(KEY);
    if (stored === null) return null;
    const userId = readMarker(stored, now);
    if (userId === null) keyValueStore().remove(KEY);
    return userId;
  } catch {
    return null;
  }
}

function readMarker(stored: string, now: number): string | null {
  try {
    const { userId, at } = JSON.parse(stored) as Record<string, unknown>;
    const isFresh = typeof at === 'number' && Math.abs(now - at) < V3_PROOF_PENDING_TTL_MS;
    return isFresh && typeof userId === 'string' && userId ? userId : null;
  } catch {
    return null;
  }
}

/** Marks the user; a repeated mark keeps the time of the first. */
export function markV3ProofPending(userId: string, at = Date.now()): void {
  if (pendingV3ProofFor(at) === userId) return;
  attempt(() => keyValueStore().set(KEY, JSON.stringify({ userId, at })));
}

/** Clears the mark if it is this user's; without a user, whosever it is. */
export function clearV3ProofPending(userId?: string): void {
  if (userId !== undefined && pendingV3ProofFor() !== userId) return;
  attempt(() => keyValueStore().remove(KEY));
}

function attempt(change: () => void): void {
  try {
    change();
  } catch {
    // The link then works without the mark.
  }
}
