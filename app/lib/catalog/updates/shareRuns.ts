/** Deduplicates concurrent work: callers with the same key share one run and its outcome. */
export function shareRuns<Key, Result>(): (key: Key, run: () => Promise<Result>) => Promise<Result> {
  const running = new Map<Key, Promise<Result>>();
  return (key, run) => {
    let current = running.get(key);
    if (!current) {
      current = run().finally(() => running.delete(key));
      running.set(key, current);
    }
    return current;
  };
}
