import { useMemo, type RefObject } from 'react';

type Element = RefObject<HTMLElement | null>;

/** Brings the list's toolbar to the top of the screen, with the first rows right under it. */
export function useToolbarPlace({ root, scroller, header }: Record<'root' | 'scroller' | 'header', Element>) {
  return useMemo(() => {
    /** How far the list has to go up for it. */
    const rest = () => {
      if (!header.current) return 0;
      const { offsetTop, offsetHeight } = header.current;
      return offsetTop + offsetHeight + Number.parseFloat(getComputedStyle(header.current).marginBottom);
    };
    return {
      showFirstRows() {
        const list = scroller.current!;
        list.scrollTo({ top: Math.min(list.scrollTop, rest()) });
      },
      /** Brings what lies this far below the first row's upper edge right under the toolbar. */
      showRowsFrom(distance: number) {
        scroller.current!.scrollTo({ top: rest() + distance });
      },
      /** However little is found meanwhile: what is typed stays away from the keyboard, and nothing moves. */
      holdAtTop(hold: boolean) {
        const list = scroller.current;
        if (!list) return;
        root.current!.style.setProperty('--searched', hold ? `${rest() + list.clientHeight}px` : null);
        if (hold) list.scrollTo({ top: Math.max(list.scrollTop, rest()) });
      },
    };
  }, [root, scroller, header]);
}
