/** One sign-in at a time, whichever button of whichever screen began it, until its user has been loaded. */
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import type { SignInMethod } from '@app/lib/functions';
import { createSignal } from '@platform/signal';

let owner: SignInMethod | null = null;
let running = false;
let pending = false;
const changed = createSignal();

/** The sign-in method that holds the lock. */
export const signInProgress = {
  subscribe: changed.subscribe,
  get: (): SignInMethod | null => owner,
};

function setOwner(next: SignInMethod | null): void {
  if (owner === next) return;
  owner = next;
  changed.emit();
}

function release(): void {
  if (!running && !pending) setOwner(null);
}

/** Does nothing while another sign-in holds the lock. */
export async function runSignIn(method: SignInMethod, body: () => Promise<void>): Promise<void> {
  if (owner) return;
  running = true;
  setOwner(method);
  try {
    await body();
  } finally {
    running = false;
    release();
  }
}

/** Keeps the lock of a sign-in that the user began while its user is loaded; one that nobody began takes none. */
export function setSignInPending(isPending: boolean): void {
  pending = isPending && owner !== null;
  release();
}

export function useSignIn(method: SignInMethod) {
  const holder = useSyncExternalStore(signInProgress.subscribe, signInProgress.get);
  const disabled = holder !== null;
  const loading = holder === method;
  const run = useCallback((body: () => Promise<void>) => runSignIn(method, body), [method]);
  return useMemo(() => ({ disabled, loading, run }), [disabled, loading, run]);
}
