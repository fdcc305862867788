import { useEffect, useEffectEvent } from 'react';
import { back } from '@platform/back';

/** While it is active, the back button does this and nothing else. */
export function useBack(active: boolean, onBack: () => void): void {
  const leave = useEffectEvent(onBack);
  useEffect(() => {
    if (!active) return;
    return back.on(() => {
      leave();
      return true;
    });
  }, [active]);
}
