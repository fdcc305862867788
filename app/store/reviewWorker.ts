import type { SagaIterator } from 'redux-saga';
import { call, put, select } from 'redux-saga/effects';
import { syncUserData } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { isNetworkOnline } from '@app/lib/network';
import { setReviewOptedOut, toUserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import type { AppState } from './handle';

const accountOf = ({ loginReducer }: AppState) => (loginReducer.isLoggedIn ? loginReducer.uid : null);

/**
 * Tells the backend that the user has rated the app or never wants to, so that their other devices don't ask either.
 */
export function* reviewDoNotPromptWorker(): SagaIterator {
  const userId: string | null = yield select(accountOf);
  if (!userId) return;
  try {
    yield call(setReviewOptedOut, userId);
  } catch (thrown) {
    const error = toUserDataError(thrown);
    if (error.kind === 'network') {
      yield put(setOffline(true));
      // The device may well be online, and only a sync that succeeds lets changes through again.
      if (isNetworkOnline()) yield put(syncUserData('revert'));
    } else if (error.kind !== 'timeout') {
      recordErrorOnce(error);
    }
  }
}
