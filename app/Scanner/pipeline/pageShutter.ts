/** A press of the shutter over a binder page takes the cards that were just seen, or waits until some are. */
import { BINDER_COMMIT_COOLDOWN_MS } from '../binder/slots';
import type { Kept } from './events';
import { isFresh } from './shutter';

/** Nine cards take longer than one, and a slow phone may still be working on the first picture of the page. */
const WAIT_MS = 2000;

/** `take` gets the page, or nothing where none was seen in time. */
export function createPageShutter(kept: Kept, take: (page?: Kept['binder']) => void) {
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let pressedAt = 0;

  /** The page as it was last seen, which is used up whether it is of use or not. */
  function lastSeen(now: number): Kept['binder'] {
    const { binder } = kept;
    kept.binder = undefined;
    return binder && binder.slots.length > 0 && isFresh(binder.frameAt, now) ? binder : undefined;
  }

  function forget() {
    clearTimeout(waiting);
    waiting = kept.binder = undefined;
  }

  function finish(page?: Kept['binder']) {
    forget();
    take(page);
  }

  return {
    /** A press counts unless another waits or was answered only just now. */
    isReady: (now: number) => !waiting && now - pressedAt >= BINDER_COMMIT_COOLDOWN_MS,

    press(now: number) {
      pressedAt = now;
      const page = lastSeen(now);
      if (page) finish(page);
      else waiting = setTimeout(finish, WAIT_MS);
    },

    /** Another picture has been looked at. */
    lookAgain(now: number) {
      const page = waiting && lastSeen(now);
      if (page) finish(page);
    },

    forget,
  };
}
