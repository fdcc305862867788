/** Keeps what the device knows of the user's social life with its user. */
import type { SagaIterator } from 'redux-saga';
import { call, takeEvery } from 'redux-saga/effects';
import { keyValueStore } from '@platform/keyValue';
import { LOG_OUT, LOGIN_REQUEST } from '@app/actions/loginActions';
import { loadOwnSocial, OWN_SOCIAL_KEY_PREFIX, resetOwnSocial } from '@app/lib/social/ownSocial';
import { store } from '../handle';

function load(): void {
  const { uid } = store.getState().loginReducer;
  if (uid) void loadOwnSocial(uid);
}

function forget(): void {
  resetOwnSocial();
  const values = keyValueStore();
  for (const key of values.keys(OWN_SOCIAL_KEY_PREFIX)) values.remove(key);
}

export function* socialRootSaga(): SagaIterator<void> {
  yield takeEvery(LOGIN_REQUEST, load);
  yield takeEvery(LOG_OUT, forget);
  yield call(load);
}
