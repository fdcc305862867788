/** The feedback for a user who holds a card before the camera: how far the hold has come, and what would help. */
import { R } from '@platform/vision/centering';
import { HOLDING, type CaptureStatus } from './capture';

export interface LiveProgressState {
  /** The furthest that this hold has come. */
  readonly peak: number;
  readonly heldS: number;
}

export const initialProgressState: LiveProgressState = { peak: 0, heldS: 0 };

const share = (part: number, whole: number) => (whole > 0 ? Math.min(1, Math.max(0, part / whole)) : 0);

/** The progress to show, which never goes back within one hold. */
export function liveProgress(state: LiveProgressState, capture: CaptureStatus): LiveProgressState {
  const isHolding = capture.state === HOLDING;
  const heldS = isHolding ? capture.heldS : 0;
  const before = isHolding && heldS >= state.heldS ? state.peak : 0;
  const now = Math.max(share(capture.good, capture.needed), share(capture.heldS, capture.capS));
  return { peak: Math.max(before, now), heldS };
}

const HINTS = {
  [R.out_of_frame]: 'keepInView',
  [R.low_resolution]: 'moveCloser',
  [R.blurred]: 'tooBlurry',
  [R.motion_blurred]: 'tooBlurry',
  [R.clipped]: 'glare',
  [R.rival_cut_edge]: 'removeSleeve',
} as const;
export type Hint = (typeof HINTS)[number] | 'pointAtCard';

export const hintFor = (reason: number): Hint | null => HINTS[reason] ?? null;

/** Lets a hint through once two pictures in a row ask for it, and takes it away in the same way. */
export function createHintFilter() {
  let shown: Hint | null = null;
  let candidate: Hint | null = null;
  return {
    next(hint: Hint | null): Hint | null {
      if (hint === candidate) shown = hint;
      candidate = hint;
      return shown;
    },
    reset() {
      shown = candidate = null;
    },
  };
}
