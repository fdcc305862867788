import { useEffect } from 'react';
import { orientation } from '@platform/orientation';
import { windowSize } from '@platform/windowSize';
import { PORTRAIT_LOCK_MAX_SHORT_SIDE_DP } from '@app/config/screen';

export const shouldLockPortrait = (width: number, height: number, override = false): boolean =>
  !override && Math.min(width, height) < PORTRAIT_LOCK_MAX_SHORT_SIDE_DP;

/** Many browsers refuse to lock the orientation, and then the screen simply turns. */
export async function applyOrientationLock(upright: boolean): Promise<void> {
  try {
    if (upright) await orientation.lockUpright();
    else orientation.unlock();
  } catch {
    // Not supported here.
  }
}

/** Phones stay upright, tablets turn. */
export function useOrientationPolicy(): void {
  useEffect(() => {
    let locked: boolean | undefined;
    const apply = () => {
      const { width, height } = windowSize.current;
      const lock = shouldLockPortrait(width, height);
      if (lock === locked) return;
      locked = lock;
      void applyOrientationLock(lock);
    };
    apply();
    return windowSize.watch(apply);
  }, []);
}
