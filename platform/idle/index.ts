/** Work that can wait until the page has nothing better to do. */

/** Runs the work at the next idle moment, after `timeout` milliseconds at the latest; returns the way to cancel. */
export function whenIdle(work: () => void, timeout?: number): () => void {
  if (typeof requestIdleCallback === 'function') {
    const id = requestIdleCallback(() => work(), timeout === undefined ? {} : { timeout });
    return () => cancelIdleCallback(id);
  }
  // Some browsers have no `requestIdleCallback`. A timeout lets at least all pending work run first.
  const id = setTimeout(work, 1);
  return () => clearTimeout(id);
}
