import { useEffect, useEffectEvent } from 'react';
import { subscribeNetworkOnline } from './flag';

/** Calls `act` once the network is back, if `isWaiting` is true. */
export function useBackOnline(isWaiting: boolean, act: () => void): void {
  const run = useEffectEvent(act);
  useEffect(() => {
    if (!isWaiting) return;
    const { remove } = subscribeNetworkOnline((isOnline) => isOnline && run());
    return remove;
  }, [isWaiting]);
}
