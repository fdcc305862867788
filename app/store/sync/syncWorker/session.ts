/** Whose data is on the device: it comes and goes with its user. */
import type { SagaIterator } from 'redux-saga';
import { put } from 'redux-saga/effects';
import { keyValueStore } from '@platform/keyValue';
import { forgetStoredPictures } from '@platform/offline';
import { setSelectedListId, syncUserData } from '@app/actions/collectionActions';
import type { logOut, requestLogin } from '@app/actions/loginActions';
import { LAST_COLLECTED_KEY } from '@app/config/userData';
import { dropAccountNotices } from '@app/lib/notices';
import { getSyncState } from '@app/lib/userData/reads';
import { forgetChangesOf, setSyncUser, wipe } from '@app/lib/userData/writes';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { resumeOutbox } from '../outbox/resume';
import { getGeneration, resetForSignOut } from '../pending';
import { isUserDataReady } from '../ready';

/** A failing one doesn't keep the others from running. */
function attempt(work: () => void): void {
  try {
    work();
  } catch (error) {
    recordErrorOnce(error);
  }
}

/** What was kept for the user, beside their data. */
function clearKept(): void {
  attempt(() => keyValueStore().remove(LAST_COLLECTED_KEY));
  forgetStoredPictures().catch(recordErrorOnce);
  // Loaded only now, since few sessions ever end. What it keeps is shown to its own user alone.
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

/** What the backend doesn't have yet goes too, unless it was the backend that ended the session. */
export function onLogOut({ sessionEnded }: ReturnType<typeof logOut>, forgetSync: () => void): void {
  endSession(forgetSync);
  const { userId } = getSyncState();
  if (userId && !sessionEnded) attempt(() => forgetChangesOf(userId));
  clearData();
}

/** Finishes what an earlier run of the app had begun. */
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
