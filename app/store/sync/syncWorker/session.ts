/** Ties the data on the device to the signed-in user: it is removed when they sign out or another user signs in. */
import type { SagaIterator } from 'redux-saga';
import { put } from 'redux-saga/effects';
import { keyValueStore } from '@platform/keyValue';
import { forgetStoredPictures } from '@platform/offline';
import { setSelectedListId, syncUserData } from '@app/actions/collectionActions';
import type { logOut, requestLogin } from '@app/actions/loginActions';
import { LAST_COLLECTED_KEY } from '@app/config/userData';
import { dropAccountNotices } from '@app/lib/notices';
import { getSyncState } from '@app/lib/userData/reads';
import { clearOutbox, setSyncUser, wipe } from '@app/lib/userData/writes';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { resumeOutbox } from '../outbox/resume';
import { getGeneration, resetForSignOut } from '../pending';
import { isUserDataReady } from '../ready';

/** Reports an error instead of throwing it, so that the steps after it still run. */
function attempt(work: () => void): void {
  try {
    work();
  } catch (error) {
    recordErrorOnce(error);
  }
}

/** Clears what the device has cached for the user outside the database. */
function clearKept(): void {
  attempt(() => keyValueStore().remove(LAST_COLLECTED_KEY));
  forgetStoredPictures().catch(recordErrorOnce);
  // Loaded only now, since few sessions ever end. The history is shown to its own user alone, so it may go a little
  // later.
  import('@app/lib/portfolioHistory')
    .then(({ clearPortfolioHistory }) => clearPortfolioHistory())
    .catch(recordErrorOnce);
}

function clearData(): void {
  attempt(wipe);
  clearKept();
}

/** Cancels everything that was started for the former user. */
function endSession(forgetSync: () => void): void {
  resetForSignOut();
  dropAccountNotices();
  forgetSync();
}

/**
 * Makes the device's data this user's, the former one's going in the same step. If that fails, it stays theirs, shown
 * to nobody, until the next start or sign-in.
 */
export function* takeOver(
  { uid, v3MigratedAt }: Pick<ReturnType<typeof requestLogin>, 'uid' | 'v3MigratedAt'>,
  forgetSync: () => void,
): SagaIterator<void> {
  if (!uid) return;
  const { userId: owner } = getSyncState();
  const isSwitch = owner !== null && owner !== uid;
  if (isSwitch) {
    endSession(forgetSync);
    clearKept();
  }
  attempt(() => setSyncUser(uid, v3MigratedAt ?? null));
  if (isSwitch) yield put(setSelectedListId(''));
  yield put(syncUserData('session'));
}

/**
 * Removes the user's data from the device. Changes that the backend doesn't have yet are dropped too, unless it was the
 * backend that ended the session: then they wait in the outbox for the next sign-in.
 */
export function onLogOut({ sessionEnded }: ReturnType<typeof logOut>, forgetSync: () => void): void {
  endSession(forgetSync);
  const { userId } = getSyncState();
  if (userId && !sessionEnded) attempt(() => clearOutbox(userId));
  clearData();
}

/** Finishes a sign-in or sign-out that an earlier run of the app had begun, or resumes its outbox. */
export function* reconcileOnRehydrate(forgetSync: () => void): SagaIterator<void> {
  const { uid, v3MigratedAt } = store.getState().loginReducer;
  const { userId: owner } = getSyncState();
  if (!uid) {
    if (owner) clearData();
  } else if (owner !== uid) {
    yield* takeOver({ uid, v3MigratedAt }, forgetSync);
  } else if (isUserDataReady(uid, getSyncState())) {
    resumeOutbox({ userId: uid, gen: getGeneration() });
  }
}
