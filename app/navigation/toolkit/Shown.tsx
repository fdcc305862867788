/**
 * Tells which parts of the navigation are on the screen. Navigators behind others stay mounted, so that the whole
 * history stays known; the screens inside them keep their state and scroll position, but neither render nor run
 * effects.
 */
import { Activity, createContext, useContext, useLayoutEffect, useRef, type ReactNode } from 'react';

const ShownContext = createContext(true);

export const useShown = () => useContext(ShownContext);

/** A part can only be shown where everything around it is. */
export function Shown({ when, children }: { when: boolean; children: ReactNode }) {
  return <ShownContext value={useShown() && when}>{children}</ShownContext>;
}

export function WhileShown({ children }: { children: ReactNode }) {
  return <Activity mode={useShown() ? 'visible' : 'hidden'}>{children}</Activity>;
}

/**
 * Like `WhileShown`, for one element that is costly to lay out, inside a scene that hides it by itself. React would
 * hide it with `display: none`, and laying it out anew is half of what coming back to a screen costs.
 */
export function LaidOutWhileHidden({ className, children }: { className?: string; children: ReactNode }) {
  const isShown = useShown();
  const holder = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!isShown) (holder.current!.firstElementChild as HTMLElement | null)?.style.removeProperty('display');
  }, [isShown]);
  return (
    <div ref={holder} className={className}>
      <WhileShown>{children}</WhileShown>
    </div>
  );
}
