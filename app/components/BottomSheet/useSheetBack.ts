import { useEffect, useEffectEvent } from 'react';
import { back } from '@platform/back';

/** Hears the back button while `eligible`, before the navigation does. */
export function useSheetBack(eligible: boolean, onBack: () => void): void {
  const leave = useEffectEvent(onBack);
  useEffect(() => {
    if (!eligible) return;
    return back.on(() => {
      leave();
      return true;
    });
  }, [eligible]);
}
