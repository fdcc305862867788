/** A press of the shutter takes a card that was just seen, or waits a moment for one. */
import type { Quad } from '@platform/vision';
import type { MatchGroup } from '@app/lib/scanList';
import type { HeldMatch, Kept, TapResult } from './events';

export const TAP_MATCH_WINDOW_MS = 500;
/** Nine cards take longer than one. */
export const BINDER_WINDOW_MS = 2000;
/** An older match may have been of another card. */
export const TAP_HELD_MATCH_MAX_AGE_MS = 300;

const isFresh = (since: number, now: number) => now - since <= TAP_HELD_MATCH_MAX_AGE_MS;

/** Returns the held match once, and nothing while matching is paused. */
export function takeHeldCommit(kept: Kept, now: number, isPaused: boolean): HeldMatch | undefined {
  const { held } = kept;
  if (isPaused || !held || !isFresh(held.at, now)) return undefined;
  kept.held = undefined;
  return held;
}

/** The page as it was last seen, which is used up whether it is of use or not. */
export function takeBinderState(kept: Kept, now: number): Kept['binder'] {
  const { binder } = kept;
  kept.binder = undefined;
  return binder && binder.slots.length > 0 && isFresh(binder.frameAt, now) ? binder : undefined;
}

/** A press of the shutter that still waits for a match. */
export interface TapWindow {
  readonly deadline: number;
  /** The newest outline that was seen since. */
  polygon?: Quad;
}

/** Returns undefined while the press goes on waiting. */
export function resolveTapFrame(
  window: TapWindow,
  seen: Quad | undefined,
  groups: readonly MatchGroup[],
  now: number,
): TapResult | undefined {
  if (groups.length > 0) return { status: 'matched', polygon: seen, matchGroups: groups };
  window.polygon = seen ?? window.polygon;
  if (now < window.deadline) return undefined;
  return { status: window.polygon ? 'nomatch' : 'none', polygon: window.polygon };
}
