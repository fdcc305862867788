/**
 * Whether the data on the device is the signed-in user's. When clearing it at a change of account has failed, another
 * user's data is still there, and nobody may see it.
 */
import { createSignal } from '@platform/signal';
import { store } from '@app/store/handle';
import { subscribeUserData } from '../changes';
import { currentSyncState } from './syncState';

export const isOwnData = (): boolean => currentSyncState().userId === signedInUser();

/** Calls the listener after every change of the data, and when somebody signs in or out. */
export function subscribeOwnData(listener: () => void): () => void {
  watchStore();
  const stops = [subscribeUserData(listener), userChanged.subscribe(listener)];
  return () => stops.forEach((stop) => stop());
}

const signedInUser = (): string | null => store.getState().loginReducer.uid ?? null;

const userChanged = createSignal();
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
    userChanged.emit();
  });
}
