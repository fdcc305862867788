/**
 * Builds the app's one store. Everybody else reaches it through `handle` or the hooks of `useAppState`: this module may
 * only load once the device's stored values have.
 */
import { mark } from '@platform/marks';
import { applyMiddleware, combineReducers, legacy_createStore } from 'redux';
import { openUserDataDb } from '@app/lib/userData/db';
import { getTempIds } from '@app/lib/userData/reads';
import { retrying } from '@app/utils/retrying';
import { followRegion } from './followRegion';
import { bindStore, type AppAction, type AppState } from './handle';
import { lateWorkers } from './lateWorkers';
import { REHYDRATE, rehydrate } from './persistence/load';
import { VERSION } from './persistence/migrate';
import { startSaving } from './persistence/saving';
import { rootReducers } from './reducers';
import { seedTempIds } from './sync/pending';

const slices = combineReducers({
  ...rootReducers,
  _persist: (record = { version: VERSION, rehydrated: false }, { type }: AppAction) =>
    type === REHYDRATE ? { ...record, rehydrated: true } : record,
});

const reduce = (state: AppState | undefined, action: AppAction): AppState =>
  slices(action.type === REHYDRATE ? { ...state!, ...action.payload } : state, action);

// Measures the loading of the app's scripts apart from the work that the start does from here on.
mark('runJsBundleEnd');

// The database has to be open before the first command, which writes to it before its dispatch returns.
openUserDataDb();
seedTempIds(getTempIds());

const workers = lateWorkers();

export const store = legacy_createStore(reduce, applyMiddleware(workers.middleware));
bindStore(store);
store.dispatch(rehydrate());
startSaving();
followRegion();

let started: Promise<void> | undefined;

/**
 * Loads the workers that carry out commands. Once they run, a command's change is stored before its dispatch returns.
 */
export const startWorkers = (): Promise<void> => (started ??= loadWorkers());

async function loadWorkers(): Promise<void> {
  const { runWorkers } = await retrying(() => import('./rootWorker'));
  runWorkers(workers.take);
  workers.early.forEach(store.dispatch);
}
