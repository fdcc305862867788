import { useEffect, useRef } from 'react';
import { back } from '@platform/back';
import { useBackPress } from './useBackPress';

/** While it is active and its screen in front, the back button does this and nothing else. */
export function useBack(active: boolean, onBack: () => void): void {
  const press = useBackPress(onBack);
  // Kept while the screen is hidden: on return effects run in the order of the page, not in that of opening.
  const place = useRef<number>(undefined);
  useEffect(() => {
    if (!active) {
      place.current = undefined;
      return;
    }
    place.current ??= back.newPlace();
    return back.on(press, place.current);
  }, [active, press]);
}
