/**
 * The app's one store, for code that is neither a component nor a worker. It imports nothing of the app, so that what
 * the store itself is built from may read it too.
 */
import type { Store } from 'redux';
import type { AppAction as DispatchedAction } from '@app/actions';
import type { Rehydration } from './persistence/load';
import type { AppState } from './reducers';

export type { AppState };

export type AppAction = DispatchedAction | Rehydration;

export type AppStore = Store<AppState, AppAction>;

let built: AppStore | undefined;

export function bindStore(store: AppStore): void {
  built = store;
}

function theStore(): AppStore {
  if (!built) throw new Error('The store is used before it is built');
  return built;
}

export const store: Pick<AppStore, 'getState' | 'dispatch' | 'subscribe'> = {
  getState: () => theStore().getState(),
  dispatch: (action) => theStore().dispatch(action),
  subscribe: (listener) => theStore().subscribe(listener),
};
