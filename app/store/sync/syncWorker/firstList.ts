/** A new account gets a list to begin with, unless it has ever had one. */
import type { SagaIterator } from 'redux-saga';
import { call, put } from 'redux-saga/effects';
import { createList, setSelectedListId } from '@app/actions/collectionActions';
import { setFirstListPending } from '@app/actions/tempActions';
import { i18n } from '@app/lib/i18n';
import { getListCount, getSyncState } from '@app/lib/userData/reads';
import { hasEverHadCollection, toUserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { blockedContainerKeys, getGeneration, nextTempId, requestMark } from '../pending';

let busy = false;

function isDue(uid: string): boolean {
  const { tempReducer, loginReducer } = store.getState();
  return (
    tempReducer.firstListPending &&
    tempReducer.firstListPendingFor === uid &&
    loginReducer.uid === uid &&
    getSyncState().userId === uid &&
    !blockedContainerKeys(requestMark()).some((key) => key.startsWith('c:'))
  );
}

export function* createFirstListIfPending(uid: string): SagaIterator<void> {
  if (busy || !isDue(uid)) return;
  if (getListCount() > 0) {
    yield put(setFirstListPending(false));
    return;
  }
  const generation = getGeneration();
  let hadLists: boolean;
  busy = true;
  try {
    hadLists = yield call(hasEverHadCollection, uid);
  } catch (error) {
    // The first list stays requested, and the next sync tries again.
    const isExpected = generation !== getGeneration() || toUserDataError(error).kind !== 'server';
    if (!isExpected) recordErrorOnce(error);
    return;
  } finally {
    busy = false;
  }
  if (generation !== getGeneration() || !isDue(uid)) return;
  yield put(setFirstListPending(false));
  if (hadLists || getListCount() > 0) return;
  const id = nextTempId();
  const name = i18n.t('components.listsList.firstListName');
  // `isFirst` makes it idempotent: an earlier page may have sent the same a moment ago, and been closed.
  yield put(createList({ id, name, silent: true, isFirst: true }));
  yield put(setSelectedListId(id));
}
