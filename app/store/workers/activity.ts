/** Tells the backend once a day that the user is here. */
import type { SagaIterator } from 'redux-saga';
import { takeEvery } from 'redux-saga/effects';
import { appState } from '@platform/appState';
import { LOGIN_REQUEST } from '@app/actions/loginActions';
import { isActivityReportDue, markActivityReported } from '@app/lib/activity/lastActive';
import { supabase } from '@app/lib/supabase';
import { sessionUserId } from '@app/services/profile';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';

/**
 * True while a report is under way, so that a sign-in and a return to the foreground close
 * together don't both send one.
 */
let isReporting = false;

async function report(): Promise<void> {
  const { uid } = store.getState().loginReducer;
  const now = Date.now();
  if (isReporting || !uid || !isActivityReportDue(uid, now)) return;
  isReporting = true;
  try {
    // The request below names no user, so it goes out only if the backend's session belongs to the
    // same user as the store. Leaving here still runs the finally block.
    if ((await sessionUserId()) !== uid) return;
    const { error } = await (await supabase()).rpc('touch_last_active');
    // An error leaves it unmarked, so that the next occasion retries.
    if (!error && store.getState().loginReducer.uid === uid) markActivityReported(uid, now);
  } catch (error) {
    recordErrorOnce(error);
  } finally {
    isReporting = false;
  }
}

/**
 * A report is tried at each sign-in and whenever the app becomes active; the check for a due
 * report turns the surplus ones away.
 */
export function* activityRootSaga(): SagaIterator<void> {
  appState.watch(() => appState.current === 'active' && void report());
  yield takeEvery(LOGIN_REQUEST, () => void report());
}
