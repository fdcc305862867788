/** While something runs under a key, whoever asks for the same again shares its outcome. */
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
