/**
 * Whether the data on the device is the signed-in user's. When clearing it at a change of account has failed, another
 * user's data is still there, and nobody may see it.
 */
import { store } from '@app/store/handle';
import { subscribeUserData } from '../changes';
import { currentSyncState } from './syncState';

export const isOwnData = (): boolean => currentSyncState().userId === signedInUser();

/** Calls the listener after every change of the data, and when somebody signs in or out. */
export function subscribeOwnData(listener: () => void): () => void {
  const leave = subscribeUserData(listener);
  watchStore();
  sessionListeners.add(listener);
  return () => {
    leave();
    sessionListeners.delete(listener);
  };
}

const signedInUser = (): string | null => store.getState().loginReducer.uid ?? null;

const sessionListeners = new Set<() => void>();
let watching = false;

// The store speaks at every action; one listener for all hooks keeps that cheap.
function watchStore(): void {
  if (watching) return;
  watching = true;
  let user = signedInUser();
  store.subscribe(() => {
    const now = signedInUser();
    if (now === user) return;
    user = now;
    for (const listener of [...sessionListeners]) listener();
  });
}
