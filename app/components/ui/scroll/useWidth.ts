import { useLayoutEffect, useState, type RefObject } from 'react';
import { windowSize } from '@platform/windowSize';

/** The element's width; the window's until it is known. */
export function useWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(windowSize.current.width);
  useLayoutEffect(() => {
    // A hidden element has a width of 0, which must not replace the last real one.
    const observer = new ResizeObserver(([entry]) => {
      const measured = entry!.contentRect.width;
      setWidth((known) => (measured < 1 || Math.abs(measured - known) < 0.5 ? known : measured));
    });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return width;
}
