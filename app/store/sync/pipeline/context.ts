/** Whether a command may change the user's data, and whether it is still that user's when the backend answers. */
import { setSelectedListId, syncUserData, type BulkAnswer } from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getSyncState } from '@app/lib/userData/reads';
import { store } from '../../handle';
import { getGeneration } from '../pending';
import { isSessionPending, isUserDataReady, selectSyncedUserId } from '../ready';

export interface WriteContext {
  userId: string;
  /** The generation of changes that the command belongs to. */
  gen: number;
}

const signedInUser = () => store.getState().loginReducer.uid;

/** Null when nobody is signed in, or while the device still holds other data, which the user is told. */
export function writeContext(): WriteContext | null {
  const uid = signedInUser();
  if (!uid) return null;
  const userId = selectSyncedUserId(uid, getSyncState());
  if (userId) return { userId, gen: getGeneration() };
  notify({ messageKey: 'toasts:auth.signingIn' });
  return null;
}

/** The answer for a command's caller when there is no context: "Refused" when the user has been told why. */
export const contextRefusal = (): BulkAnswer =>
  isSessionPending(signedInUser(), getSyncState()) ? 'Refused' : 'Error';

/**
 * Copies can't be added while the collection is still being synced, or they would be counted twice. When it returns
 * false, the user has been told and the sync is under way.
 */
export function userDataReadyOrRefuse(): boolean {
  if (isUserDataReady(signedInUser(), getSyncState())) return true;
  notify({ messageKey: 'toasts:collection.stillLoading' });
  store.dispatch(syncUserData('loading'));
  return false;
}

export const isStale = ({ gen, userId }: WriteContext): boolean =>
  gen !== getGeneration() || signedInUser() !== userId;

/** Deselects the list that adding goes to when it has been deleted. */
export function clearSelectionIf(listIds: readonly string[]): void {
  if (listIds.includes(store.getState().listReducer.selectedListId)) store.dispatch(setSelectedListId(''));
}

/** Calls the function once, however often it is called itself. */
export function answerOnce<Answer extends unknown[]>(
  callback: ((...answer: Answer) => void) | undefined,
): (...answer: Answer) => void {
  let waiting = callback;
  return (...answer) => {
    const call = waiting;
    waiting = undefined;
    call?.(...answer);
  };
}
