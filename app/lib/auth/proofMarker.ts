/**
 * Remembers the user who still has to prove that an account of the app's older generation was theirs. One user at a
 * time.
 */
import { keyValueStore } from '@platform/keyValue';
import { readStoredJson } from '@app/utils/storedJson';
import { filledText, number, object } from '@app/utils/validation';

const KEY = 'v3Proof.pendingFor';
export const V3_PROOF_PENDING_TTL_MS = 7 * 24 * 3_600_000;

const marker = object<{ userId: string; at: number }>({ userId: filledText, at: number });

export function pendingV3ProofFor(now = Date.now()): string | null {
  if (!keyValueStore().has(KEY)) return null;
  const marked = readStoredJson(KEY, marker);
  if (marked && Math.abs(now - marked.at) < V3_PROOF_PENDING_TTL_MS) return marked.userId;
  keyValueStore().remove(KEY);
  return null;
}

/** Marks the user; a repeated mark keeps the time of the first. */
export function markV3ProofPending(userId: string, at = Date.now()): void {
  if (pendingV3ProofFor(at) === userId) return;
  keyValueStore().set(KEY, JSON.stringify({ userId, at }));
}

/** Clears the mark if it is this user's; without a user, whosever it is. */
export function clearV3ProofPending(userId?: string): void {
  if (userId !== undefined && pendingV3ProofFor() !== userId) return;
  keyValueStore().remove(KEY);
}
