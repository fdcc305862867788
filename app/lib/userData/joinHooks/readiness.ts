import { isSessionPending, isUserDataReady, selectSyncedUserId } from '@app/store/sync/ready';
import { useAppState } from '@app/store/useAppState';
import { useSyncState } from '../hooks';

const useUid = (): string | null => useAppState(({ loginReducer }) => loginReducer.uid);

/** The signed-in user's data is here and complete. */
export const useUserDataReady = (): boolean => isUserDataReady(useUid(), useSyncState());

/** True when a user has signed in and their data is still to come. */
export const useSessionPending = (): boolean => isSessionPending(useUid(), useSyncState());

/** The signed-in user, once the data on the device is theirs. */
export const useSyncedUserId = (): string | null => selectSyncedUserId(useUid(), useSyncState());
