/** A press of the shutter takes a card that was just seen, or waits a moment for one. */
import type { Quad } from '@platform/vision';
import type { MatchGroup } from '@app/lib/scanList';
import type { HeldMatch, Kept, TapResult } from './events';

const WAIT_MS = 500;
/** A wait that no picture has settled, since none came, ends this long after its time. */
const SAFETY_MS = 1000;
/** What was seen earlier may have been another card. */
const FRESH_MS = 300;

export const isFresh = (since: number, now: number) => now - since <= FRESH_MS;

/** Returns the held match once, and nothing while matching is paused. */
export function takeHeldCommit(kept: Kept, now: number, isPaused: boolean): HeldMatch | undefined {
  const { held } = kept;
  if (isPaused || !held || !isFresh(held.at, now)) return undefined;
  kept.held = undefined;
  return held;
}

/** The press that waits for a card. */
export function createWaitingPress() {
  let deadline: number | undefined;
  /** The newest outline that was seen since. */
  let polygon: Quad | undefined;
  let safety: ReturnType<typeof setTimeout> | undefined;

  function end() {
    deadline = polygon = undefined;
    clearTimeout(safety);
  }

  return {
    isWaiting: () => deadline !== undefined,

    begin(now: number) {
      end();
      deadline = now + WAIT_MS;
      safety = setTimeout(end, WAIT_MS + SAFETY_MS);
    },

    /** Ends the wait with what a picture shows; undefined while it goes on, or nothing waits. */
    settle(seen: Quad | undefined, groups: readonly MatchGroup[], now: number): TapResult | undefined {
      if (deadline === undefined) return undefined;
      const isMatched = groups.length > 0;
      polygon = seen ?? polygon;
      if (!isMatched && now < deadline) return undefined;
      const result: TapResult = isMatched
        ? { status: 'matched', polygon: seen, matchGroups: groups }
        : { status: polygon ? 'nomatch' : 'none', polygon };
      end();
      return result;
    },

    end,
  };
}
