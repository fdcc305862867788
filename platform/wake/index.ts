/** Keeps the screen on while somebody wants it. Where the browser can't, the screen goes dark as usual. */

const wishes = new Set<symbol>();
let lock: Promise<WakeLockSentinel | undefined> | undefined;

/** Keeps the screen on until the returned function is called, by this and all other callers. */
export function keepAwake(): () => void {
  const wish = Symbol();
  wishes.add(wish);
  follow();
  return () => {
    wishes.delete(wish);
    follow();
  };
}

function follow(): void {
  const wanted = wishes.size > 0 && document.visibilityState === 'visible';
  if (wanted) {
    lock ??= navigator.wakeLock?.request('screen').catch(() => undefined);
  } else {
    void lock?.then((held) => held?.release());
    lock = undefined;
  }
}

// The browser takes the lock away from a hidden page and doesn't give it back.
document.addEventListener('visibilitychange', follow);
