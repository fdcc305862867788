/** The sign-in that the app's older generation left on a device. A browser has none. */
import type { FunctionResult } from '@app/lib/functions';
import type { LegacyLinkAnswer } from './accountFunctions';

/** What came of turning the older sign-in into a session. */
export type UpgradeExchangeResult =
  | { kind: 'exchanged' | 'no_firebase_user' }
  | { kind: 'retry_later' | 'final_failure'; code: string }
  | { kind: 'account_exists'; methods?: readonly string[] };

/** Adopts a session only while it is wanted. */
export const runUpgradeExchange: (isWanted: () => boolean) => Promise<UpgradeExchangeResult> = async () => ({
  kind: 'no_firebase_user',
});

/** Proves with the older sign-in whose account it was. Null when there is none. */
export const linkLegacyWithFirebaseToken = async (): Promise<FunctionResult<LegacyLinkAnswer> | null> => null;

export const signOutDeviceFirebase = async (): Promise<void> => {};
