import { useLayoutEffect, useState, type RefObject } from 'react';

/** A header that unfolds is one change, not one a frame. */
const SETTLED = 64;

/**
 * How high a list's header is, which may change at any time; rows that are being read stay where they are then. What
 * else stands above the rows stays over them, so that places are counted from its lower edge.
 */
export function useRowsStart(
  scroller: RefObject<HTMLElement | null>,
  header: RefObject<HTMLElement | null>,
): number {
  const [start, setStart] = useState(0);
  // Ends together with the elements it measures.
  useLayoutEffect(() => {
    const element = header.current!;
    let height: number | undefined;
    let timer: ReturnType<typeof setTimeout>;
    const observer = new ResizeObserver(() => {
      const list = scroller.current;
      // On its way out of sight it has no height, which says nothing.
      if (!list) return;
      const before = height;
      height = element.offsetHeight;
      if (before === undefined) return setStart(height);
      if (list.scrollTop > before) list.scrollTop += height - before;
      clearTimeout(timer);
      timer = setTimeout(setStart, SETTLED, height);
    });
    observer.observe(element);
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, [scroller, header]);
  return start;
}
