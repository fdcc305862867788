/**
 * A screen that others hide keeps its state, but React cleans up its effects and runs them again when it returns. These
 * hooks tell a return from a change, and hiding from leaving.
 */
import {
  createContext,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  type ReactNode,
} from 'react';
import { useStable } from './useStable';

/**
 * Calls `act` when the value has changed, before the change is painted. The first value is no change, unless `before`
 * says what it is compared with. A value that changed while the screen was hidden counts on return.
 */
export function useWhenChanged<Value>(value: Value, act: (value: Value) => void, before = value): void {
  const seen = useRef(before);
  const run = useEffectEvent(act);
  useLayoutEffect(() => {
    if (Object.is(seen.current, value)) return;
    seen.current = value;
    run(value);
  }, [value]);
}

const LeavingContext = createContext<Set<() => void> | undefined>(undefined);

/**
 * Calls `act` when the screen is closed for good, even while it is hidden. It acts with the values that the screen had
 * when it was last shown: what may change until then belongs into a ref.
 */
export function useWhenLeft(act: () => void): void {
  const leaving = useContext(LeavingContext);
  const run = useStable(act);
  useEffect(() => {
    // Components outside the screens are never hidden, so their cleanup means that they are gone.
    if (!leaving) return run;
    leaving.add(run);
  }, [leaving, run]);
}

/** Stands around each screen, outside what hides it. */
export function ScreenLife({ children }: { children: ReactNode }) {
  const [leaving] = useState(() => new Set<() => void>());
  useEffect(
    () => () => {
      for (const act of leaving) act();
    },
    [leaving],
  );
  return <LeavingContext value={leaving}>{children}</LeavingContext>;
}
