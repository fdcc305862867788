import { appState } from '@platform/appState';
import { keyValueStore } from '@platform/keyValue';
import { store, type AppState } from '../handle';
import { STORED_STATE } from './launch';
import { VERSION } from './migrate';

const values = keyValueStore();

let isWaiting = true;
/** The state that the disk has, or that is on its way there. */
let saved: AppState | undefined;

/** From now on changes are kept, beginning with those made since the state was loaded. */
export function startSaving(): void {
  saved = store.getState();
  store.subscribe(() => {
    if (!isWaiting) save();
  });
  // Saves when the app is hidden, since a hidden app may be ended without another chance.
  appState.watch(save);
}

function save() {
  const state = store.getState();
  if (!saved || !hasChanged(saved, state)) return;
  saved = state;
  const { tempReducer: _, ...slices } = state;
  values.set(STORED_STATE, JSON.stringify({ ...slices, _persist: { version: VERSION, rehydrated: true } }));
}

function hasChanged(before: AppState, now: AppState) {
  return (Object.keys(now) as (keyof AppState)[]).some(
    (slice) => slice !== 'tempReducer' && now[slice] !== before[slice],
  );
}

export const persistor = {
  /** Writing waits for this, so that it doesn't hold up the first screen. */
  resume(): void {
    isWaiting = false;
    save();
  },
};
