import { useLayoutEffect, useRef, useState } from 'react';

/**
 * A function whose identity never changes and which calls the newest one, so that components which take it as a prop
 * don't render anew.
 */
export function useStable<Args extends unknown[], Result>(
  newest: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(newest);
  useLayoutEffect(() => {
    latest.current = newest;
  });
  return useState(
    () =>
      (...args: Args) =>
        latest.current(...args),
  )[0];
}
