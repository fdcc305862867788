import type { RefObject } from 'react';
import { useWhenChanged } from '@app/utils/hiddenScreens';

/**
 * Focuses a field that appears, and tells a dialog around it to do so as it opens: a closed one can't focus anything
 * yet, and looks for this attribute, which React keeps to itself.
 */
export function useOpeningFocus(field: RefObject<HTMLElement | null>, wanted: boolean | undefined): void {
  const focus = () => {
    if (!wanted) return;
    field.current?.setAttribute('autofocus', '');
    field.current?.focus();
  };
  useWhenChanged(wanted === true, focus, false);
}
