import { useSyncExternalStore } from 'react';
import { globalVersion, subscribeUserData } from '../changes';
import { getSyncState } from '../reads';
import type { SyncState } from '../records';

let known: { version: string; state: SyncState } | undefined;

/** Which user's data is on the device and how fresh it is: the one thing that may be read whoever is signed in. */
export const useSyncState = (): SyncState => useSyncExternalStore(subscribeUserData, currentSyncState);

export function currentSyncState(): SyncState {
  const version = globalVersion('sync');
  if (known?.version !== version) known = { version, state: getSyncState() };
  return known.state;
}
