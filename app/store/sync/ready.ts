/** Whether the data on the device is the signed-in user's, and whether it is complete. */
import type { SyncState } from '@app/lib/userData/fields';

type UserId = string | null | undefined;

/** The signed-in user, once the data is theirs. */
export const selectSyncedUserId = (uid: UserId, state: SyncState): string | null =>
  uid && uid === state.userId ? uid : null;

/** Somebody has signed in, and the data isn't theirs yet. */
export const isSessionPending = (uid: UserId, state: SyncState): boolean =>
  Boolean(uid) && selectSyncedUserId(uid, state) === null;

export const isUserDataReady = (uid: UserId, state: SyncState): boolean =>
  selectSyncedUserId(uid, state) !== null && state.lastSyncedAt !== null;
