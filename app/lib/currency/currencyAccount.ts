/** The account's currency against the device's: which of them counts, and what the account still has to be told. */
import { keyValueStore } from '@platform/keyValue';
import { forgetOtherUsers } from '@app/utils/forgetOtherUsers';
import { isSupportedCurrency } from './currencyTable';

const PREFIX = 'currency.pendingUpload.';

let changes = 0;

/** Counts the user's choices, so that an answer from before a choice is known to be stale. */
export const noteCurrencyChange = (): number => ++changes;
export const currencyChangeSeq = (): number => changes;

/** The currency that this user's account hasn't been told of yet. */
export const getPendingUpload = (userId: string): string | null => keyValueStore().getText(PREFIX + userId);

export const setPendingUpload = (userId: string, code: string): void =>
  keyValueStore().set(PREFIX + userId, code);

export const clearPendingUpload = (userId: string): void => keyValueStore().remove(PREFIX + userId);

export const clearOtherPendingUploads = (userId: string): void => forgetOtherUsers(PREFIX, userId);

export type SignInCurrencyDecision = { kind: 'upload' | 'adopt'; code: string } | { kind: 'none' };

export function decideSignInCurrency({
  serverCode,
  deviceCode,
  changedSinceLoad,
  pending,
}: {
  serverCode: string | null;
  deviceCode: string;
  /** The user has chosen a currency since the account was asked. */
  changedSinceLoad: boolean;
  pending: boolean;
}): SignInCurrencyDecision {
  if (!changedSinceLoad && !pending && isSupportedCurrency(serverCode))
    return { kind: 'adopt', code: serverCode };
  return isSupportedCurrency(deviceCode) ? { kind: 'upload', code: deviceCode } : { kind: 'none' };
}
