import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';

/**
 * An observable value outside React's state, for what changes too often, or is needed too soon, to render: watchers
 * change styles or start animations. A component that does have to render with it uses `useLiveValue`.
 */
export interface LiveValue<Value> {
  readonly value: Value;
  set(value: Value): void;
  /** Calls the watcher after every change until the returned function is called. */
  watch(watcher: () => void): () => void;
}

export function liveValue<Value>(initial: Value): LiveValue<Value> {
  let value = initial;
  const changed = createSignal();
  return {
    get value() {
      return value;
    },
    set(next) {
      if (Object.is(next, value)) return;
      value = next;
      changed.emit();
    },
    watch: changed.subscribe,
  };
}

export const useLiveValue = <Value>(live: Pick<LiveValue<Value>, 'value' | 'watch'>): Value =>
  useSyncExternalStore(live.watch, () => live.value);
