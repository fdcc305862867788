import { useLayoutEffect, useSyncExternalStore, type RefObject } from 'react';
import { keyboard } from '@platform/keyboard';

/**
 * How much of the page's lower end the keyboard covers, in CSS pixels. A holder that gives up that room gets the field
 * that is typed into back in sight.
 */
export function useKeyboardHeight(holder?: RefObject<HTMLElement | null>): number {
  const height = useSyncExternalStore(keyboard.watch, () => keyboard.height);
  useLayoutEffect(() => {
    if (height > 0) holder?.current?.querySelector(':focus')?.scrollIntoView({ block: 'nearest' });
  }, [holder, height]);
  return height;
}
