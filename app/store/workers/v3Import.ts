/**
 * Brings the data of an older account over after a sign-in: behind an overlay, or in the background once the user has
 * put it off. After a restart it resumes where it was.
 */
import type { SagaIterator } from 'redux-saga';
import { takeEvery } from 'redux-saga/effects';
import { appState } from '@platform/appState';
import { keyValueStore } from '@platform/keyValue';
import { syncUserData } from '@app/actions/collectionActions';
import { LOG_OUT, LOGIN_REQUEST, setV3MigratedAt, type requestLogin } from '@app/actions/loginActions';
import { setFirstListPending, setV3Import } from '@app/actions/tempActions';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { afterOnboarding } from '@app/lib/onboarding/state';
import { getSyncState } from '@app/lib/userData/reads';
import { setSyncUser } from '@app/lib/userData/writes';
import {
  clearV3ImportDetailsCache,
  fetchHasLegacyData,
  migrateLegacyData,
  type V3MigrateAnswer,
} from '@app/services/migrateLegacyData';
import { fetchProfile } from '@app/services/profile';
import { logV3ImportComplete, logV3ImportFailed } from '@app/utils/analytics';
import { forgetOtherUsers } from '@app/utils/forgetOtherUsers';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';
import { initialState, type V3ImportState } from '../slices/temp';
import { isSessionPending } from '../sync/ready';

/**
 * Both prefixes are followed by the user's id, and only the presence of a key counts, not its
 * value. This one marks a user who put the import off, and it outlives a restart.
 */
const DEFERRED = 'v3Import.deferred.';
/**
 * Set when an attempt begins and removed when the backend answers "migrated" or "not_linked". If
 * onLogin still finds it, the app hasn't yet seen how the import ended.
 */
const STARTED = 'v3Import.started.';

/** While another device does the work, its progress is looked at this often, and asked for this often. */
const POLL_MS = 3000;
const POLL_CALL_MS = 30_000;
/**
 * Counted from the first "in_progress" answer since the last "partial" one, across all rounds of
 * followOther.
 */
const POLL_LIMIT_MS = 240_000;
const LOSS_CONFIRMED_MS = 2000;
const BACKGROUND_MIN_GAP_MS = 60_000;
const RETRY_AFTER_S = { usual: 60, most: 120 };
/**
 * Limits the sum of the waits, not a single one. At the usual 60 s, four waits make 240 s and
 * still pass; the fifth would make 300 s, so the attempt fails without sleeping again.
 */
const RATE_LIMIT_LIMIT_MS = 240_000;

/**
 * One run of the import. The object is changed while its work is under way: runBehindOverlay can
 * move it to the background and onRetry can bring it to the front, so the work must read the
 * fields anew at each decision.
 */
interface Attempt {
  readonly userId: string;
  /** "overlay": the app waits for it. */
  mode: 'overlay' | 'background';
  /** The least number of failures to show: a user who has put the import off has already seen some. */
  minFailures: 0 | 2;
  /** A background attempt that nobody knows of; when it fails, another follows by itself. */
  quiet: boolean;
  isCancelled?: boolean;
}

let running: Attempt | undefined;
/**
 * Minus infinity lets the first background attempt pass the check of the gap.
 */
let lastBackgroundStart = -Infinity;
let lastUser: string | undefined;
/** The user whose import has ended in this run of the app, although a stale profile may say otherwise. */
let settledUser: string | undefined;
/**
 * The user whose quiet attempt failed. tryAgain needs it to tell a failed import from an idle
 * phase in which nothing is left to do.
 */
let quietFailure: string | undefined;

const values = () => keyValueStore();
const known = (): V3ImportState => store.getState().tempReducer.v3Import;
const patch = (changes: Partial<V3ImportState>) => store.dispatch(setV3Import(changes));
const signedIn = () => store.getState().loginReducer.uid || undefined;
const isOffline = () => store.getState().tempReducer.offline;
/**
 * To be asked again after each await: meanwhile the user may have logged out, changed or put the
 * import off, and a stale attempt must not touch the state.
 */
const isStale = ({ isCancelled, userId }: Attempt) => isCancelled || signedIn() !== userId;
const sleep = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/**
 * Resolves at once when online, because the subscription only hears of later changes. It has no
 * time limit and knows nothing of cancelling, so callers check isStale afterwards.
 */
const online = () =>
  new Promise<void>((resolve) => {
    if (!isOffline()) return resolve();
    const stop = store.subscribe(() => {
      if (isOffline()) return;
      stop();
      resolve();
    });
  });

/** Gives the device a moment, since a request may fail before the app knows that it is offline. */
async function isNetworkLost(): Promise<boolean> {
  if (!isOffline()) await sleep(LOSS_CONFIRMED_MS);
  return isOffline();
}

/**
 * Aborts no request. The work ends at its next isStale check, while clearing `running` lets a new
 * attempt start right away.
 */
function cancel(): void {
  if (running) running.isCancelled = true;
  running = undefined;
}

/**
 * Doesn't wait for the work and doesn't stop a former attempt, so callers first make sure that
 * none is running for this user.
 */
function begin(attempt: Attempt, work: (attempt: Attempt) => Promise<void>): void {
  running = attempt;
  work(attempt)
    .catch((error) => {
      recordErrorOnce(error);
      if (!isStale(attempt)) fail(attempt);
    })
    .finally(() => {
      // A cancelled attempt may end after its successor has begun, and must not clear that one.
      if (running === attempt) running = undefined;
    });
}

/**
 * Does nothing when offline or within a minute of the last background start. A quiet failure then
 * stays noted, so a later tryAgain can still act on it.
 */
function beginBackground(userId: string, quiet: boolean): void {
  const now = Date.now();
  if (isOffline() || now - lastBackgroundStart < BACKGROUND_MIN_GAP_MS) return;
  lastBackgroundStart = now;
  quietFailure = undefined;
  values().set(STARTED + userId, '1');
  begin({ userId, mode: 'background', minFailures: 0, quiet }, runImport);
}

/**
 * An import that was put off runs in the background unless the user asks for a retry. The retry
 * leaves the DEFERRED mark in place, so if it fails too, the next start is a background one again.
 */
function start(userId: string, isRetry = false): void {
  if (running?.userId === userId) return;
  quietFailure = undefined;
  values().set(STARTED + userId, '1');
  const isDeferred = values().getText(DEFERRED + userId) !== null;
  if (isRetry || !isDeferred) {
    begin({ userId, mode: 'overlay', minFailures: isDeferred ? 2 : 0, quiet: false }, runBehindOverlay);
    return;
  }
  // Set before the attempt, which may be turned down for lack of network or too small a gap. From
  // this phase tryAgain can start it later.
  patch({ phase: 'deferred' });
  beginBackground(userId, false);
}

async function runBehindOverlay(attempt: Attempt): Promise<void> {
  if (isOffline()) {
    patch({ phase: 'offline' });
    await online();
    if (isStale(attempt)) return;
  }
  patch({ phase: 'running', progress: null });
  const hasData = await fetchHasLegacyData(attempt.userId);
  if (isStale(attempt)) return;
  // Only an exact false gives up the overlay; with another answer the user keeps seeing the
  // import.
  if (hasData === false && attempt.mode === 'overlay') {
    // The same attempt goes on with other settings. Being quiet, its failure is noted for
    // tryAgain, which also needs the idle phase set below. The start time is set by hand since
    // beginBackground is bypassed.
    Object.assign(attempt, { mode: 'background', quiet: true });
    lastBackgroundStart = Date.now();
    patch({ phase: 'idle' });
  }
  await runImport(attempt);
}

/**
 * Asks the backend again and again until it answers "migrated" or "not_linked", a limit is reached
 * or the attempt goes stale. "partial" leads straight to the next request.
 */
async function runImport(attempt: Attempt): Promise<void> {
  let pollStart: number | undefined;
  let limited = 0;
  for (;;) {
    const answer = await migrateLegacyData({
      wishlistName: i18n.t('components.v3Import.wishlistName'),
      untitledListName: i18n.t('components.v3Import.untitledListName'),
    });
    if (isStale(attempt)) return;
    if (!answer.ok) {
      if (answer.code === 'rate_limited') {
        const seconds = answer.retryAfter ?? RETRY_AFTER_S.usual;
        // Keeps the wait between 1 and 120 seconds: an answer of 0 waits 1 s, one of 300 waits 120
        // s, and one without a time waits 60 s.
        const wait = Math.min(Math.max(seconds, 1), RETRY_AFTER_S.most) * 1000;
        limited += wait;
        if (limited > RATE_LIMIT_LIMIT_MS) return fail(attempt);
        await sleep(wait);
      } else {
        // Only an overlay attempt waits for the network. In the background the same error fails at
        // once, without the two seconds that isNetworkLost may take.
        const waits = answer.code === 'network' && attempt.mode === 'overlay' && (await isNetworkLost());
        if (isStale(attempt)) return;
        if (!waits) return fail(attempt);
        patch({ phase: 'offline' });
        await online();
        if (!isStale(attempt)) patch({ phase: 'running' });
      }
      if (isStale(attempt)) return;
      continue;
    }
    switch (answer.data.status) {
      case 'migrated':
        return succeed(attempt, answer.data.summary);
      case 'not_linked':
        values().remove(STARTED + attempt.userId);
        quietFailure = undefined;
        if (attempt.mode === 'overlay') patch({ phase: 'idle' });
        return;
      case 'partial':
        // Some lists came over, so both time limits start afresh.
        pollStart = undefined;
        limited = 0;
        patch({ progress: { done: answer.data.listsDone, total: answer.data.listsTotal } });
        break;
      case 'in_progress':
        // Keeps the first time, so that repeated "in_progress" answers can't extend the limit.
        pollStart ??= Date.now();
        if (!(await followOther(attempt, pollStart))) return;
    }
  }
}

/** Polls while another device does the import. Returns false when this attempt is over. */
async function followOther(attempt: Attempt, pollStart: number): Promise<boolean> {
  const called = Date.now();
  for (;;) {
    await sleep(POLL_MS);
    if (isStale(attempt)) return false;
    if (Date.now() - pollStart >= POLL_LIMIT_MS) {
      fail(attempt);
      return false;
    }
    if (Date.now() - called >= POLL_CALL_MS) return true;
    // A failed look counts as no news, and the polling goes on.
    const profile = await fetchProfile(attempt.userId).catch(() => null);
    if (isStale(attempt)) return false;
    // True here means asking migrateLegacyData once more, since its answer carries the summary
    // that succeed needs.
    if (profile?.v3_migration_status === 'migrated') return true;
  }
}

/**
 * Everything that changes state comes after the stale check, since fetching the profile takes
 * time. A failed fetch doesn't undo the success; it only leaves the time of migration unknown.
 */
async function succeed(
  attempt: Attempt,
  summary: Extract<V3MigrateAnswer, { status: 'migrated' }>['summary'],
): Promise<void> {
  const { userId } = attempt;
  const migratedAt = (await fetchProfile(userId).catch(() => null))?.v3_migrated_at ?? null;
  if (isStale(attempt)) return;
  // Keeps onLogin from starting again if a profile without a status arrives later.
  settledUser = userId;
  quietFailure = undefined;
  logV3ImportComplete(summary);
  values().remove(DEFERRED + userId);
  values().remove(STARTED + userId);
  clearV3ImportDetailsCache();
  if (summary.lists === 0) store.dispatch(setFirstListPending(true, userId));
  patch({
    phase: 'idle',
    failures: 0,
    migrated: true,
    pendingSummary: summary.parked > 0 ? summary : null,
    progress: null,
  });
  // Without the backend's time the device's own stands in here, but it isn't passed to setSyncUser
  // below.
  store.dispatch(setV3MigratedAt(userId, migratedAt ?? new Date().toISOString()));
  try {
    // Another time of migration makes the next sync a full one.
    if (migratedAt !== null) setSyncUser(userId, migratedAt);
  } catch (error) {
    recordErrorOnce(error);
  }
  // Comes after setSyncUser, whose new time decides what kind of sync this is.
  store.dispatch(syncUserData('session'));
  // With parked items the summary is left in the state instead, and an import that brought nothing
  // stays silent.
  if (summary.parked === 0 && (summary.lists > 0 || summary.wishlistEntries > 0))
    afterOnboarding(() => notify({ messageKey: 'toasts:v3Import.done' }, 'success', { long: true }));
}

/**
 * Reads the attempt as it is now, so one that onRetry brought to the front does show its failure.
 * In the background the phase stays as it was.
 */
function fail({ mode, quiet, userId, minFailures }: Attempt): void {
  if (mode === 'background') {
    if (quiet) quietFailure = userId;
    return;
  }
  // With minFailures 2, a count of 0 becomes 2 and a count of 2 becomes 3.
  const failures = Math.max(known().failures + 1, minFailures);
  logV3ImportFailed(failures);
  patch({ phase: 'failed', failures });
}

function onLogin({ uid, firebaseUid, v3MigrationStatus }: ReturnType<typeof requestLogin>): void {
  if (!uid) return;
  // Another user can sign in without a logout in between. forgetRun also clears lastUser, so it is
  // set afterwards.
  if (lastUser !== undefined && lastUser !== uid) {
    forgetRun();
    patch(initialState.v3Import);
  }
  lastUser = uid;
  forgetOtherUsers(DEFERRED, uid);
  forgetOtherUsers(STARTED, uid);

  const isLinked = Boolean(firebaseUid);
  // Linked, but without a status: the import is still due, unless it has already ended in this
  // run.
  if (isLinked && (v3MigrationStatus ?? null) === null) {
    patch({ migrated: settledUser === uid });
    if (settledUser !== uid) start(uid);
    return;
  }
  const migrated = isLinked && v3MigrationStatus === 'migrated';
  if (v3MigrationStatus) values().remove(DEFERRED + uid);
  // A running attempt keeps its phase, which the reset below would wipe out.
  if (running?.userId === uid) return;
  patch({ phase: 'idle', failures: 0, migrated });
  if (values().getText(STARTED + uid) === null) return;
  // The import ended while the app was closed; asking again brings its summary.
  if (migrated) {
    begin({ userId: uid, mode: 'background', minFailures: 0, quiet: false }, async (attempt) => {
      await online();
      if (!isStale(attempt)) await runImport(attempt);
    });
  } else if (v3MigrationStatus) values().remove(STARTED + uid);
}

/**
 * Clears what is held in memory. The marks on the device are left to the callers.
 */
function forgetRun(): void {
  cancel();
  lastBackgroundStart = -Infinity;
  settledUser = quietFailure = lastUser = undefined;
  clearV3ImportDetailsCache();
}

function onLogOut(): void {
  forgetRun();
  forgetOtherUsers(DEFERRED);
}

/**
 * Starts an overlay attempt if none is running. A background attempt is raised to the overlay
 * instead, so that two imports don't run side by side.
 */
function onRetry(): void {
  const userId = signedIn();
  const { phase } = known();
  if (!userId || (phase !== 'failed' && phase !== 'deferred')) return;
  if (running?.userId !== userId) return start(userId, true);
  if (running.mode === 'overlay') return;
  Object.assign(running, { mode: 'overlay', minFailures: 2 });
  patch({ phase: 'running' });
}

function onContinue(): void {
  const userId = signedIn();
  const { phase } = known();
  if (!userId || (phase !== 'failed' && phase !== 'offline')) return;
  // An attempt waiting for the network would otherwise carry on once online and set the phase back
  // to "running". No new attempt begins here; tryAgain does that later.
  cancel();
  values().set(DEFERRED + userId, '1');
  patch({ phase: 'deferred' });
}

/** Retries once the network or the user has come back. */
function tryAgain(): void {
  const userId = signedIn();
  if (!userId || running?.userId === userId || isSessionPending(userId, getSyncState())) return;
  const { phase, migrated } = known();
  if (phase === 'deferred') start(userId);
  else if (phase === 'idle' && !migrated && quietFailure === userId) beginBackground(userId, true);
}

/**
 * An error that escapes a handler would pass through takeEvery and end all the watchers of this
 * saga.
 */
const guarded =
  <Action extends { type: string }>(work: (action: Action) => void) =>
  (action: Action) => {
    try {
      work(action);
    } catch (error) {
      recordErrorOnce(error);
    }
  };

export function* v3ImportRootSaga(): SagaIterator<void> {
  appState.watch(() => appState.current === 'active' && tryAgain());
  yield takeEvery(LOGIN_REQUEST, guarded(onLogin));
  yield takeEvery(LOG_OUT, guarded(onLogOut));
  yield takeEvery('V3_IMPORT_RETRY_SAGA', guarded(onRetry));
  yield takeEvery('V3_IMPORT_CONTINUE_SAGA', guarded(onContinue));
  yield takeEvery(
    'SET_OFFLINE',
    guarded(({ offline }: { type: string; offline: boolean }) => {
      if (!offline) tryAgain();
    }),
  );
}
