/** Looks for the account that the signed-in user had in the app's older generation, with whatever proves it theirs. */
import { createSignal } from '@platform/signal';
import type { FunctionErrorCode, FunctionResult } from '@app/lib/functions';
import { supabase } from '@app/lib/supabase';
import { callLinkLegacy, type LegacyLinkAnswer } from '@app/services/auth/accountFunctions';
import { linkLegacyWithFirebaseToken, signOutDeviceFirebase } from '@app/services/auth/deviceSignIn';
import { sessionUserId } from '@app/services/profile';
import {
  dismissPasswordLinkOffer,
  notePasswordLinkOffer,
  withdrawPasswordLinkOfferUnless,
} from './passwordLinkOffer';
import { clearV3ProofPending, markV3ProofPending } from './proofMarker';
import { clearRecoveryClaims, recoveryClaimPending } from './recoveryClaim';

type LinkResult = FunctionResult<LegacyLinkAnswer>;

/**
 * After these codes the question is still open: recovery claims are kept and an unfinished proof
 * stays marked, so that a later attempt can repeat them. Any other code counts as a final answer.
 */
const TRANSIENT: readonly FunctionErrorCode[] = [
  'network',
  'rate_limited',
  'firebase_unavailable',
  'unavailable',
  'internal',
];

export const isTransientFnCode = (code: FunctionErrorCode): boolean => TRANSIENT.includes(code);

/**
 * Asks the backend first and then lets settleLinkLegacyAnswer act on the answer. Without a user no
 * claim is sent, and the answer is returned as it is.
 */
export async function linkLegacy(): Promise<LinkResult> {
  await watchSession();
  const userId = await sessionUserId();
  const claims = userId !== null && recoveryClaimPending(userId);
  const answer = await callLinkLegacy(claims ? { recoveryClaim: true } : {});
  // A claim is used up by a success or a final refusal. After 'network', for example, it remains
  // and goes along with the next call.
  if (claims && (answer.ok || !isTransientFnCode(answer.code))) clearRecoveryClaims(userId);
  // The user may have changed during the call. The answer then must not touch the offers and
  // markers of whoever is signed in now.
  if (userId === null || (await sessionUserId()) !== userId) return answer;
  return settleLinkLegacyAnswer(answer, userId);
}

let isWatching = false;

/** Offers and claims end with their user's session. */
async function watchSession(): Promise<void> {
  if (isWatching) return;
  const { auth } = await supabase();
  // Checked again because two callers can both pass the first check while the client loads;
  // without this the second would subscribe a second time.
  if (isWatching) return;
  isWatching = true;
  auth.onAuthStateChange((event, session) => {
    if (event === 'SIGNED_OUT') {
      dismissPasswordLinkOffer();
      clearRecoveryClaims();
    } else if (session) withdrawPasswordLinkOfferUnless(session.user.id);
  });
}

/** An older account may exist, but nobody has proved yet whose it was. */
export const hasUnprovenLegacyHint = (answer: LinkResult): boolean =>
  answer.ok &&
  answer.data.status === 'no_legacy_account' &&
  Boolean(answer.data.canLinkWithFirebaseSession || answer.data.canLinkWithPassword);

interface ProofAttempt {
  result: Promise<LinkResult | null>;
  isAnnounced: boolean;
}

/**
 * Proofs under way by user id, so that calls at the same time share one attempt and its
 * isAnnounced flag. An entry goes when its attempt ends, and a later call starts afresh.
 */
const attempts = new Map<string, ProofAttempt>();
const sessionLinked = createSignal<string>();

/** Tells when the older sign-in of this device has brought an account back; returns an unsubscribe function. */
export const onFirebaseSessionLinked = sessionLinked.subscribe;

function proveOnce(userId: string): ProofAttempt {
  const running = attempts.get(userId);
  if (running) return running;
  // A rejection becomes null, which means that there was no proof to judge. The deletion runs only
  // after the entry below is set, since promise callbacks wait for the current code to end.
  const result = linkLegacyWithFirebaseToken()
    .catch(() => null)
    .finally(() => attempts.delete(userId));
  const attempt = { result, isAnnounced: false };
  attempts.set(userId, attempt);
  return attempt;
}

/**
 * Without a hint the answer stands. With one, the device's older sign-in is tried as proof, and
 * its result replaces the answer only if it linked an account; otherwise the password offer is
 * noted from the first answer.
 */
export async function settleLinkLegacyAnswer(answer: LinkResult, userId: string): Promise<LinkResult> {
  if (!hasUnprovenLegacyHint(answer)) {
    notePasswordLinkOffer(answer, userId);
    if (answer.ok) clearV3ProofPending(userId);
    return answer;
  }
  const attempt = proveOnce(userId);
  const proof = await attempt.result;
  if (!proof) {
    notePasswordLinkOffer(answer, userId);
    clearV3ProofPending(userId);
    return answer;
  }
  const isLinked = proof.ok && proof.data.status === 'linked';
  // If another user is signed in by now, the result is still reported, but markers, offers and
  // listeners are left alone.
  if ((await sessionUserId()) !== userId) return isLinked ? proof : answer;
  if (!proof.ok && isTransientFnCode(proof.code)) markV3ProofPending(userId);
  else clearV3ProofPending(userId);
  if (!isLinked) {
    notePasswordLinkOffer(answer, userId);
    return answer;
  }
  dismissPasswordLinkOffer();
  if (!attempt.isAnnounced) {
    // Set before the wait below, so that a second caller with the same attempt finds it and
    // doesn't sign out and emit again.
    attempt.isAnnounced = true;
    // A failed sign-out is ignored, because the account is linked already and the listeners must
    // still hear of it.
    await signOutDeviceFirebase().catch(() => {});
    sessionLinked.emit(userId);
  }
  return proof;
}
