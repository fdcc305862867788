/** The backend's functions for signing in, and for accounts of the app's older generation. */
import type { AppleAuthorization } from './appleSignIn';
import { invokeFunction, type FunctionResult } from '@app/lib/functions';

export interface SessionTokens {
  access_token: string;
  refresh_token: string;
}

export interface LegacyLinkAnswer {
  /** "switch": the older account belongs to another one of this generation, whose session comes along. */
  status: 'linked' | 'switch' | 'no_legacy_account';
  session?: SessionTokens;
  /** The linked older account. */
  firebaseUid?: string;
  canLinkWithFirebaseSession?: boolean;
  canLinkWithPassword?: boolean;
}

const call = <Data>(name: string, body: object) =>
  invokeFunction(name, body) as Promise<FunctionResult<Data>>;

/** Looks for the signed-in user's older account. `recoveryClaim`: the user has just proved the address by a reset. */
export const callLinkLegacy = (body: { recoveryClaim?: true }) => call<LegacyLinkAnswer>('link-legacy', body);

/** Proves whose the older account was: by its password, or by the sign-in that a device still has. */
export const linkLegacyWithProof = (proof: { legacyPassword: string } | { firebaseIdToken: string }) =>
  call<LegacyLinkAnswer>('link-legacy', proof);

/** Signs in with what a device still has of the older generation's sign-in. */
export const exchangeFirebaseSession = (firebaseIdToken: string) =>
  call<{ session: SessionTokens }>('exchange-firebase-session', { firebaseIdToken });

/** Signs in with the password of an older account. */
export const legacyPasswordLogin = (email: string, password: string, mode: 'login' | 'register') =>
  call<{ session: SessionTokens; userId: string }>('legacy-password-login', { email, password, mode });

/** Mails a code for a new password, to older accounts as well. */
export const legacyPasswordReset = (email: string) => call<unknown>('legacy-password-reset', { email });

export interface DeletedAccount {
  /** The result of revoking the app's right to sign in with Apple. */
  appleRevocation?: string;
}

/** Deletes the account. One that signs in with Apple needs a fresh authorisation. */
export const deleteAccountRemote = (apple?: AppleAuthorization) =>
  call<DeletedAccount>('delete-account', apple ? { apple } : {});
