/** The backend's functions for signing in, and for accounts of the app's older generation. */
import type { AppleAuthorization } from './appleSignIn';
import { invokeFunction, queryFunction, type FunctionResult } from '@app/lib/functions';
import { fallback, filledText, flag, object, oneOf, optional, text } from '@app/utils/validation';

export interface SessionTokens {
  access_token: string;
  refresh_token: string;
}

const session = object<SessionTokens>({ access_token: filledText, refresh_token: filledText });

export interface LegacyLinkAnswer {
  /** "switch": the older account belongs to another one of this generation, whose session comes along. */
  status: 'linked' | 'switch' | 'no_legacy_account';
  session?: SessionTokens;
  /** The linked older account. */
  firebaseUid?: string;
  canLinkWithFirebaseSession?: boolean;
  canLinkWithPassword?: boolean;
}

const linkAnswer = object<LegacyLinkAnswer>({
  status: oneOf('linked', 'switch', 'no_legacy_account'),
  session: optional(session),
  firebaseUid: optional(text),
  canLinkWithFirebaseSession: optional(flag),
  canLinkWithPassword: optional(flag),
});

/** Looks for the signed-in user's older account. `recoveryClaim`: the user has just proved the address by a reset. */
export const callLinkLegacy = (body: { recoveryClaim?: true }) =>
  queryFunction('link-legacy', linkAnswer, body);

/** Proves whose the older account was: by its password, or by the sign-in that a device still has. */
export const linkLegacyWithProof = (proof: { legacyPassword: string } | { firebaseIdToken: string }) =>
  queryFunction('link-legacy', linkAnswer, proof);

/** Signs in with what a device still has of the older generation's sign-in. */
export const exchangeFirebaseSession = (firebaseIdToken: string) =>
  queryFunction('exchange-firebase-session', object({ session }), { firebaseIdToken });

/** Signs in with the password of an older account. */
export const legacyPasswordLogin = (email: string, password: string, mode: 'login' | 'register') =>
  queryFunction('legacy-password-login', object({ session, userId: text }), { email, password, mode });

/** Mails a code for a new password, to older accounts as well. */
export const legacyPasswordReset = (email: string) => invokeFunction('legacy-password-reset', { email });

export interface DeletedAccount {
  /** The result of revoking the app's right to sign in with Apple. */
  appleRevocation?: string;
}

/** Accepts any answer: once the function has succeeded, the account is gone. */
const deletedAccount = fallback(object<DeletedAccount>({ appleRevocation: optional(text) }), {});

/** Deletes the account. One that signs in with Apple needs a fresh authorisation. */
export const deleteAccountRemote = (apple?: AppleAuthorization): Promise<FunctionResult<DeletedAccount>> =>
  queryFunction('delete-account', deletedAccount, apple ? { apple } : {});
