import { useRef } from 'react';
import { STAR_TAP_GUARD_MS } from '@app/lib/lists/ordering';

/** Returns false for a tap that follows the last accepted one on the same control too soon to be meant. */
export function useTapGuard(): (control: string) => boolean {
  const accepted = useRef(new Map<string, number>());
  return (control) => {
    const now = performance.now();
    if (now - (accepted.current.get(control) ?? -Infinity) < STAR_TAP_GUARD_MS) return false;
    accepted.current.set(control, now);
    return true;
  };
}
