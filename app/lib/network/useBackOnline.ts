import { useEffect, useEffectEvent } from 'react';
import { subscribeNetworkOnline } from './flag';

/** Acts once the network is back, for whoever `isWaiting` for it. */
export function useBackOnline(isWaiting: boolean, act: () => void): void {
  const run = useEffectEvent(act);
  useEffect(() => {
    if (!isWaiting) return;
    const { remove } = subscribeNetworkOnline((isOnline) => isOnline && run());
    return remove;
  }, [isWaiting]);
}
