/**
 * Turns what is measured in one picture after another into a hold and then into a lock: the card has to lie still, show
 * the same face and be measured well several times.
 */
import type { Quad } from '@platform/vision';
import { median, R, REASONS, type MeasuredEdge, type MeasuredFrame } from '@platform/vision/centering';

export const IDLE = 0;
export const HOLDING = 1;
export const LOCKED = 2;

/** `problem` when nothing is wrong, and when a border wasn't found; otherwise it is the reason's code. */
const NO_PROBLEM = -1;
export const MISSING_SIDE = -2;

/** Why a hold began anew. */
export const RESTARTS = { none: 0, noCard: 1, moved: 2, designChanged: 3 } as const;

interface CaptureOptions {
  /** Number of consecutive pictures that must agree before a measurement counts. */
  readonly agreeFrames: number;
  /** Good pictures that make a lock. */
  readonly goodFrames: number;
  /** Seconds after which a hold is locked with what it has. */
  readonly holdCapS: number;
}
const LIVE: CaptureOptions = { agreeFrames: 2, goodFrames: 5, holdCapS: 3.5 };

export interface CaptureStatus {
  readonly state: typeof IDLE | typeof HOLDING | typeof LOCKED;
  readonly good: number;
  readonly needed: number;
  readonly heldS: number;
  readonly capS: number;
  readonly problem: number;
  readonly restarted: number;
  /** The reason that the user can do something about, or -1. */
  readonly hintReason: number;
}

type LockedEdge = MeasuredEdge & { readonly unstable: boolean };

export interface CaptureResult {
  readonly edges: readonly (LockedEdge | null)[];
  /** Enough pictures were good; otherwise the time was up. */
  readonly clean: boolean;
}

/**
 * How far a corner may move between two pictures, as a part of the picture. A hand that holds a phone still moves it
 * less.
 */
const STILL = 0.012;
/** How far a border's width may differ between the pictures of one hold, in millimetres. */
const STEADY = 0.25;

/** The problems that the user is told of, the most urgent first. */
const HINTS = [R.out_of_frame, R.low_resolution, R.motion_blurred, R.blurred, R.rival_cut_edge, R.clipped];
const BLOCKING = REASONS.map((_, code) => code);
const firstIn = (mask: number, codes: readonly number[]) => codes.find((code) => mask & (1 << code)) ?? -1;

interface Capture {
  /** Takes the next picture; null where it shows no card. The time is in seconds. */
  update(time: number, frame: MeasuredFrame | null, key: number): CaptureStatus;
  /** Null until it has locked. */
  readonly result: CaptureResult | null;
  rescan(): void;
}

export function createCapture({ agreeFrames, goodFrames, holdCapS }: CaptureOptions = LIVE): Capture {
  let last: { corners: Quad; key: number } | undefined;
  let agreeing = 0;
  let since: number | undefined;
  let held: MeasuredFrame[] = [];
  let good: MeasuredFrame[] = [];
  let result: CaptureResult | null = null;

  function rescan() {
    last = undefined;
    since = undefined;
    agreeing = 0;
    held = [];
    good = [];
    result = null;
  }

  function restartReason(frame: MeasuredFrame | null, key: number): number {
    if (!last) return RESTARTS.none;
    if (!frame) return RESTARTS.noCard;
    if (key !== last.key) return RESTARTS.designChanged;
    return isStill(last.corners, frame.corners) ? RESTARTS.none : RESTARTS.moved;
  }

  function update(time: number, frame: MeasuredFrame | null, key: number): CaptureStatus {
    const wasHolding = since !== undefined;
    const reason = result ? RESTARTS.none : restartReason(frame, key);
    if (reason !== RESTARTS.none) rescan();
    let problem = NO_PROBLEM;
    if (frame && !result) {
      last = { corners: frame.corners, key };
      agreeing++;
      problem = frame.edges.includes(null) ? MISSING_SIDE : firstIn(frame.hintMask, BLOCKING);
      if (agreeing >= agreeFrames) {
        since ??= time;
        held.push(frame);
        if (problem === NO_PROBLEM) good.push(frame);
        const isClean = good.length >= goodFrames;
        if (isClean || time - since >= holdCapS)
          result = { edges: summarise(isClean ? good : held), clean: isClean };
      }
    }
    return {
      state: result ? LOCKED : since === undefined ? IDLE : HOLDING,
      good: good.length,
      needed: goodFrames,
      heldS: since === undefined ? 0 : time - since,
      capS: holdCapS,
      problem,
      restarted: wasHolding ? reason : RESTARTS.none,
      hintReason: frame ? firstIn(frame.hintMask, HINTS) : -1,
    };
  }

  return {
    update,
    rescan,
    get result() {
      return result;
    },
  };
}

const isStill = (one: Quad, other: Quad) =>
  one.every(([x, y], corner) => Math.hypot(x - other[corner]![0], y - other[corner]![1]) < STILL);

/** The middle of each side's measurements; one that most pictures lack is missing. */
function summarise(frames: readonly MeasuredFrame[]): (LockedEdge | null)[] {
  return [0, 1, 2, 3].map((side) => {
    const edges = frames.map((frame) => frame.edges[side]).filter((edge) => edge != null);
    if (edges.length * 2 <= frames.length) return null;
    const middle = (of: (edge: MeasuredEdge) => number) => median(edges.map(of));
    const width = middle((edge) => edge.width);
    return {
      width,
      widthStart: middle((edge) => edge.widthStart),
      widthEnd: middle((edge) => edge.widthEnd),
      angle: middle((edge) => edge.angle),
      snr: middle((edge) => edge.snr),
      reasons: edges.reduce((mask, edge) => mask | edge.reasons, 0),
      firstDoubt: Number(edges.filter((edge) => edge.firstDoubt > 0).length * 2 > edges.length),
      unstable: edges.filter((edge) => Math.abs(edge.width - width) > STEADY).length * 4 > edges.length,
    };
  });
}

/** A picked photo is a hold of its own. */
export function lockFromFrame(frame: MeasuredFrame): CaptureResult | null {
  const capture = createCapture({ agreeFrames: 1, goodFrames: 1, holdCapS: 0 });
  capture.update(0, frame, 0);
  return capture.result;
}
