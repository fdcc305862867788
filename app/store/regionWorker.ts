/*
 * Empties the scanner's set filter when the region really changes. The saga remembers the last
 * region and compares it with the store's after each action it takes.
 */
import type { SagaIterator } from 'redux-saga';
import { put, select, take } from 'redux-saga/effects';
import { updateSetting } from '@app/actions/scannerActions';
import type { AppAction, AppState } from './handle';
import { REHYDRATE } from './persistence/load';

const regionOf = (state: AppState) => state.listReducer.region;
const filterOf = (state: AppState) => state.cardScannerReducer.settings.filterSet;

/** The scanner's set belongs to one region: with another one it would find nothing. */
export function* regionRootSaga(): SagaIterator {
  let known: string = yield select(regionOf);
  while (true) {
    // Loading stored state only refreshes `known`. Without it the first choice of a region would
    // be compared with the one from before loading.
    const { type }: AppAction = yield take(['SET_REGION', REHYDRATE]);
    // Reducers run before sagas hear of an action, so this is already the new region.
    const region: string = yield select(regionOf);
    const isFiltered = Boolean(yield select(filterOf));
    if (type === 'SET_REGION' && region !== known && isFiltered) yield put(updateSetting('filterSet', ''));
    known = region;
  }
}
