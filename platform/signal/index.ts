/** A minimal event emitter. It only tells that something has changed; subscribers read the new value themselves. */
interface Signal<Value = void> {
  emit(value: Value): void;
  /** Calls the listener at every signal until the returned function is called. Fits `useSyncExternalStore`. */
  subscribe(listener: (value: Value) => void): () => void;
}

export function createSignal<Value = void>(): Signal<Value> {
  const listeners = new Set<(value: Value) => void>();
  return {
    emit(value) {
      // A copy: listeners may leave, or bring others, while they are called.
      for (const listener of [...listeners]) listener(value);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
