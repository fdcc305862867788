import { createContext, useContext, useLayoutEffect } from 'react';
import { liveValue, type LiveValue } from '@app/utils/liveValue';

/**
 * Whether the tab bar is slid away: because a list that scrolls has `set` it, or as long as anybody holds it away. So a
 * list that leaves can't bring the bar back over an open sheet.
 */
interface HiddenFlag extends LiveValue<boolean> {
  /** Whether anybody holds the bar away. Then the keyboard doesn't reach it either. */
  readonly isHeld: LiveValue<boolean>;
  /** Holds it away until the returned function is called. */
  hold(): () => void;
}

export function createHiddenFlag(): HiddenFlag {
  const hidden = liveValue(false);
  const isHeld = liveValue(false);
  let isScrolledAway = false;
  let holds = 0;
  const update = () => {
    isHeld.set(holds > 0);
    hidden.set(isScrolledAway || holds > 0);
  };
  return {
    get value() {
      return hidden.value;
    },
    watch: hidden.watch,
    isHeld,
    set(isAway) {
      isScrolledAway = isAway;
      update();
    },
    hold() {
      holds += 1;
      update();
      return () => {
        holds -= 1;
        update();
      };
    },
  };
}

/** The tabs hand it to everything inside them. */
export const HideComponentContext = createContext<HiddenFlag | undefined>(undefined);

export function useHideComponent(): HiddenFlag {
  const hidden = useContext(HideComponentContext);
  if (!hidden) throw new Error('useHideComponent must be used within a HideComponentContext.Provider');
  return hidden;
}

/** Keeps the tab bar, if there is one, out of the way of what reaches down to the window's lower edge. */
export function useWithoutTabBar(isCovering: boolean): void {
  const hidden = useContext(HideComponentContext);
  useLayoutEffect(() => (isCovering ? hidden?.hold() : undefined), [isCovering, hidden]);
}
