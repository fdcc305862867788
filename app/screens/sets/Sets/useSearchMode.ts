import { useEffect, useRef, useState, type RefObject } from 'react';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import type { LiveValue } from '@app/utils/liveValue';

/**
 * Hides the market section while the user searches. It comes back once the field is left empty and
 * the list is at its top, where nothing jumps under a finger.
 */
export function useSearchMode(
  list: RefObject<HTMLElement | null>,
  /** The element around the search field. */
  row: RefObject<HTMLElement | null>,
  scrollY: LiveValue<number>,
) {
  const [isOn, setIsOn] = useState(false);
  const endsAtTop = useRef(true);

  useEffect(() => scrollY.watch(() => scrollY.value <= 0 && endsAtTop.current && setIsOn(false)), [scrollY]);
  // Runs before the next paint, since the search row has just moved to the top of the list.
  useWhenChanged(isOn, () => isOn && list.current!.scrollTo({ top: 0 }));

  return {
    isOn,
    focus() {
      endsAtTop.current = false;
      const scroller = list.current!;
      const distance = row.current!.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
      const above = distance + scroller.scrollTop;
      if (above > 1) scroller.scrollTo({ top: above, behavior: 'smooth' });
      else setIsOn(true);
    },
    type() {
      endsAtTop.current = false;
      setIsOn(true);
    },
    blur(isEmpty: boolean) {
      endsAtTop.current = isEmpty;
      if (isEmpty && scrollY.value <= 0) setIsOn(false);
    },
  };
}
