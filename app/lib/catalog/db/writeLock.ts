let last: Promise<unknown> = Promise.resolve();

/**
 * Runs everything that writes into the catalogue one after the other, whether the one before succeeded or not. A task
 * must not wait for another such task: it would wait for itself.
 */
export function withWriteLock<Result>(task: () => Promise<Result>): Promise<Result> {
  const result = last.then(task);
  last = result.catch(() => {});
  return result;
}
