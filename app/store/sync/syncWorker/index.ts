/**
 * Keeps the user's data on the device level with the backend. One sync runs at a time; whatever asks for another one
 * meanwhile gets exactly one more.
 */
import { eventChannel, type EventChannel, type SagaIterator, type Task } from 'redux-saga';
import { call, cancel, delay, put, spawn, take, takeEvery } from 'redux-saga/effects';
import { appState, type AppState } from '@platform/appState';
import { syncUserData } from '@app/actions/collectionActions';
import { LOG_OUT, LOGIN_REQUEST, type logOut, type requestLogin } from '@app/actions/loginActions';
import { setOffline, type setFirstListPending } from '@app/actions/tempActions';
import { isNetworkOnline } from '@app/lib/network';
import { getSyncState } from '@app/lib/userData/reads';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { REHYDRATE } from '../../persistence/load';
import { shouldResyncOnForeground } from '../cursor';
import { selectSyncedUserId } from '../ready';
import { createFirstListIfPending } from './firstList';
import { runSync, type SyncRunResult } from './run';
import { onLogOut, reconcileOnRehydrate, takeOver } from './session';

const SYNC_RETRY_DELAYS_MS = [1000, 3000] as const;

/**
 * The backoff after syncs that failed on the server. Without these retries a new phone would stay empty until its user
 * does something.
 */
const LATER_SYNC_DELAYS_MS = [5000, 15_000, 60_000, 300_000] as const;

let running = false;
let rerun = false;
let waiters: (() => void)[] = [];
let lastSyncedUser: string | null = null;
let failedSyncs = 0;
let laterSync: Task | undefined;

function forgetSync(): void {
  rerun = false;
  lastSyncedUser = null;
  failedSyncs = 0;
}

export function* syncRootSaga(): SagaIterator<void> {
  yield takeEvery('SYNC_USER_DATA_SAGA', guarded(onSyncRequested));
  yield takeEvery(
    LOGIN_REQUEST,
    guarded((login: ReturnType<typeof requestLogin>) => takeOver(login, forgetSync)),
  );
  yield takeEvery(
    LOG_OUT,
    guarded((action: ReturnType<typeof logOut>) => onLogOut(action, forgetSync)),
  );
  const reconcile = guarded(() => reconcileOnRehydrate(forgetSync));
  yield takeEvery(REHYDRATE, reconcile);
  yield takeEvery('SET_FIRST_LIST_PENDING', guarded(onFirstListPending));
  yield spawn(foregroundSyncWatcher);
  if (store.getState()._persist.rehydrated) yield call(reconcile, { type: REHYDRATE });
}

/** Reports the error of one handler, which would otherwise end all of them. */
const guarded = <Action>(work: (action: Action) => SagaIterator<void> | void) =>
  function* (action: { type: string }): SagaIterator<void> {
    try {
      yield call(work, action as Action);
    } catch (error) {
      recordErrorOnce(error);
    }
  };

function* onSyncRequested({ done }: ReturnType<typeof syncUserData>): SagaIterator<void> {
  if (done) waiters.push(done);
  if (running) {
    rerun = true;
    return;
  }
  running = true;
  try {
    yield call(syncUntilQuiet);
  } finally {
    running = false;
    const told = waiters;
    waiters = [];
    for (const tell of told) tell();
  }
}

function* syncUntilQuiet(): SagaIterator<void> {
  let retries = 0;
  let hasRerunForDropped = false;
  let result: SyncRunResult;
  if (laterSync) yield cancel(laterSync);
  do {
    rerun = false;
    result = yield call(runSync, (userId) => (lastSyncedUser = userId));
    if (result.superseded) rerun = true;
    if (result.droppedHeld && !hasRerunForDropped) {
      hasRerunForDropped = true;
      rerun = true;
    }
    if (result.networkFailed || result.tableFailed) {
      const wait = SYNC_RETRY_DELAYS_MS[retries];
      if (isNetworkOnline() && wait !== undefined) {
        retries++;
        yield delay(wait);
        rerun = true;
      } else if (result.networkFailed) {
        yield put(setOffline(true));
      }
    }
  } while (rerun);
  if (result.failed || result.tableFailed)
    laterSync = yield spawn(syncLater, LATER_SYNC_DELAYS_MS[failedSyncs++]);
  else failedSyncs = 0;
}

/** Retries later, unless the app is in the background by then: it syncs when the user comes back. */
function* syncLater(wait: number | undefined): SagaIterator<void> {
  if (wait === undefined) return;
  yield delay(wait);
  if (appState.current === 'active') yield put(syncUserData('session'));
}

/** Creates the first list now if the user's data is complete; a sync that still runs does it at its end. */
function* onFirstListPending({ pending, uid }: ReturnType<typeof setFirstListPending>): SagaIterator<void> {
  if (pending && uid && !running && lastSyncedUser === uid) yield call(createFirstListIfPending, uid);
}

function* foregroundSyncWatcher(): SagaIterator<void> {
  const states: EventChannel<AppState> = eventChannel((emit) => appState.watch(() => emit(appState.current)));
  try {
    while (true) if ((yield take(states)) === 'active') yield call(syncIfOld);
  } finally {
    states.close();
  }
}

function* syncIfOld(): SagaIterator<void> {
  try {
    const state = getSyncState();
    const isOurs = selectSyncedUserId(store.getState().loginReducer.uid, state) !== null;
    if (isOurs && shouldResyncOnForeground(state.lastSyncedAt, Date.now()))
      yield put(syncUserData('foreground'));
  } catch (error) {
    recordErrorOnce(error);
  }
}
