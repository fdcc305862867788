/** Tells everybody who has subscribed that something has changed. What it is, they read where it is kept. */
export interface Signal {
  emit(): void;
  /** Calls the listener at every signal until the returned function is called. Fits `useSyncExternalStore`. */
  subscribe(listener: () => void): () => void;
}

export function createSignal(): Signal {
  const listeners = new Set<() => void>();
  return {
    emit() {
      // A copy: listeners may leave, or bring others, while they are called.
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
