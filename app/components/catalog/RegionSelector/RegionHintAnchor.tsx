/*
 * Tells the onboarding hint where the flag is on screen. While the hint is due, it registers a
 * function that measures the wrapped span when asked, not beforehand, so the answer fits the
 * current layout.
 */
import { useEffect, useRef, type ReactNode } from 'react';
import { registerRegionHintAnchor, useRegionHintDue } from '@app/lib/onboarding/regionHint';

/** Around the flag that the hint points at. */
export function RegionHintAnchor({ children }: { children: ReactNode }) {
  const place = useRef<HTMLSpanElement>(null);
  const isDue = useRegionHintDue();
  useEffect(() => {
    if (!isDue) return;
    // What registering returns is handed to React as the cleanup, run on unmount or once the hint
    // is no longer due.
    return registerRegionHintAnchor((answer) => answer(place.current?.getBoundingClientRect() ?? null));
  }, [isDue]);
  return (
    <span ref={place} style={{ display: 'grid' }}>
      {children}
    </span>
  );
}
