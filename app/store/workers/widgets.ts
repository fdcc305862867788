/** Keeps the home-screen widgets up to date, which know nothing of the app but what they are told here. */
import type { SagaIterator } from 'redux-saga';
import { call, debounce, fork, takeEvery, takeLatest } from 'redux-saga/effects';
import { widgetHost } from '@platform/widgetHost';
import { USER_DATA_SYNCED, USER_DATA_WRITE_CONFIRMED } from '@app/actions/collectionActions';
import { SET_LANGUAGE } from '@app/actions/languageActions';
import {
  LOG_OUT,
  LOGIN_REQUEST,
  SET_CURRENCY,
  SET_EXCHANGE_RATE,
  type requestLogin,
} from '@app/actions/loginActions';
import { removeLegacyCardIndex } from '@app/lib/widgets/legacyCardIndex';
import { snapshotFromState, writeSharedData } from '@app/lib/widgets/publish';
import { refreshAllWidgets } from '@app/lib/widgets/refresh';
import { widgetStorage } from '@app/lib/widgets/storage';
import { clearUserScoped, ensureWidgetToken } from '@app/lib/widgets/token';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';

/** Changes are debounced: one seldom comes alone, and each has every widget drawn anew. */
export const WIDGET_SYNC_DEBOUNCE_MS = 2000;

const WIDGET_SYNC_PATTERNS = [
  SET_CURRENCY,
  SET_EXCHANGE_RATE,
  SET_LANGUAGE,
  USER_DATA_WRITE_CONFIRMED,
  USER_DATA_SYNCED,
  'REPLACE_LIST_ID',
];

function syncWidgetsWorker(): void {
  // Without a home screen there are no widgets to tell.
  if (!widgetHost.isThere) return;
  try {
    writeSharedData(snapshotFromState(store.getState()));
    removeLegacyCardIndex();
    refreshAllWidgets();
  } catch (error) {
    recordErrorOnce(error);
  }
}

function forgetUser(): void {
  try {
    clearUserScoped();
  } catch (error) {
    recordErrorOnce(error);
  }
}

function* onLoginRequest({ uid }: Pick<ReturnType<typeof requestLogin>, 'type' | 'uid'>): SagaIterator<void> {
  if (!uid) return;
  const known = widgetStorage.getTokenUserId();
  if (known !== null && known !== uid) forgetUser();
  if (widgetHost.isThere) yield call(ensureWidgetToken, uid);
  syncWidgetsWorker();
}

function onLogOut(): void {
  forgetUser();
  syncWidgetsWorker();
}

/** Handles a sign-in or sign-out that happened before the workers had loaded. */
function* catchUp(): SagaIterator<void> {
  const { isLoggedIn, uid } = store.getState().loginReducer;
  if (isLoggedIn && uid) yield call(onLoginRequest, { type: LOGIN_REQUEST, uid });
  else if (widgetStorage.getToken() !== null) onLogOut();
}

export function* widgetRootSaga(): SagaIterator<void> {
  yield takeLatest(LOGIN_REQUEST, onLoginRequest);
  yield takeEvery(LOG_OUT, onLogOut);
  yield debounce(WIDGET_SYNC_DEBOUNCE_MS, WIDGET_SYNC_PATTERNS, syncWidgetsWorker);
  yield fork(catchUp);
}
