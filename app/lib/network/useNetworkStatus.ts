/*
 * Turns what the device says about its network into the network flag and the store's offline
 * state. Once the app is idle, each event leads to `report`, which takes a return at once but a
 * loss only after a confirmation, and only in the foreground. The server watch starts and stops
 * along with it.
 */
import { useEffect } from 'react';
import { appState } from '@platform/appState';
import { whenIdle } from '@platform/idle';
import { network } from '@platform/network';
import { syncUserData } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { isOfflineState, setNetworkOnline } from './flag';
import { watchServer } from './watchServer';

/** Debounces going offline: a network that comes back sooner was never gone. */
const OFFLINE_CONFIRM_MS = 1500;

/** Keeps the network flag and the store in step with the device. Mounted once. */
export function useNetworkStatus(): void {
  useEffect(watchNetwork, []);
}

export function watchNetwork(): () => void {
  // What was last reported here, not the store's value, which watchServer changes too. While it is
  // undefined, the first report counts as news but not as a return.
  let known: 'online' | 'offline' | undefined;
  let confirmation: ReturnType<typeof setTimeout> | undefined;

  function cancelConfirmation() {
    clearTimeout(confirmation);
    confirmation = undefined;
  }

  function report(confirmed: boolean) {
    if (!isOfflineState({ isConnected: network.online })) {
      cancelConfirmation();
      const wasOffline = known === 'offline';
      const isNews = known !== 'online';
      known = 'online';
      // The flag changes before the dispatches, so that code they run already reads the new value.
      setNetworkOnline(true);
      if (isNews) store.dispatch(setOffline(false));
      if (wasOffline) store.dispatch(syncUserData('online'));
    } else if (appState.current !== 'active') {
      // Ignored in the background, where phones cut an app's network.
      cancelConfirmation();
    } else if (confirmed || known === 'offline') {
      cancelConfirmation();
      const isNews = known !== 'offline';
      known = 'offline';
      setNetworkOnline(false);
      if (isNews) store.dispatch(setOffline(true));
    } else {
      // Further events don't restart a running timer: with losses reported at 0 and 1000 ms, it
      // still fires at 1500.
      confirmation ??= setTimeout(() => report(true), OFFLINE_CONFIRM_MS);
    }
  }

  const stops = [
    whenIdle(() => {
      try {
        stops.push(
          network.watch(() => report(false)),
          appState.watch(() => appState.current === 'active' && report(false)),
          watchServer(),
        );
        report(false);
      } catch (error) {
        recordErrorOnce(error);
      }
    }, 500),
    cancelConfirmation,
  ];
  // Reads the list when called, so it also stops the watches that the idle callback added later.
  return () => stops.forEach((stop) => stop());
}
