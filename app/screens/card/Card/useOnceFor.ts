import { useEffect, useEffectEvent, useRef } from 'react';
import { whenIdle } from '@platform/idle';

/**
 * Acts at the first idle moment after the value has become another one, unless it changes again before that. A screen
 * that was hidden runs its effects anew when it comes back; that is no change.
 */
export function useOnceFor<Value>(value: Value | undefined, act: (value: Value) => void): void {
  const done = useRef<Value>(undefined);
  const run = useEffectEvent(act);
  useEffect(() => {
    if (value === done.current) return;
    done.current = undefined;
    if (value === undefined) return;
    return whenIdle(() => {
      done.current = value;
      run(value);
    });
  }, [value]);
}
