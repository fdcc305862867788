/** Measures the card before the camera, picture after picture, until it has been held still for long enough. */
import { vision, type Quad } from '@platform/vision';
import type { CameraFrame } from '@platform/camera';
import { createCapture, LOCKED, type CaptureResult, type CaptureStatus } from '@app/lib/centering/capture';
import type { CenteringLock } from '@app/lib/centering/faces';
import { captureKey, lockFace, type TargetSlot } from '@app/lib/centering/slotRule';
import type { MeasuredFrame } from '@platform/vision/centering';
import { addTiming, emptyTiming, track } from '@app/lib/toolTelemetry';
import { recordErrorOnce } from '@app/utils/logs';

export interface LiveStatus {
  readonly capture: CaptureStatus;
  /** Fractions of the camera's view; null without a card. */
  readonly corners: Quad | null;
}

interface Options {
  isMeasuring: () => boolean;
  /** Whether a card may be taken now; otherwise it is only shown that it is seen. */
  isArmed: () => boolean;
  slot: () => TargetSlot;
  /** Milliseconds between two pictures, while the battery saver wants fewer. */
  pause: () => number;
  onStatus(status: LiveStatus): void;
  /** False: nobody wanted it, and it goes on measuring. */
  onLock(lock: CenteringLock): boolean;
}

const REPORT_EVERY_MS = 5000;

/** The card laid flat, from the picture that was measured last. */
export async function lockOf(
  frame: MeasuredFrame,
  result: CaptureResult,
  slot: TargetSlot,
  source: CenteringLock['source'],
): Promise<CenteringLock> {
  const face = lockFace(slot, frame.isBack);
  const { design } = frame;
  return { face, design, layout: 'standard', result, source, card: await vision.flatten(frame.corners) };
}

/** A back that is only just known mustn't turn into a front from one picture to the next. */
const stillBack = (before: MeasuredFrame | null, now: MeasuredFrame | null): MeasuredFrame | null =>
  now && !now.isBack && before?.isBack ? { ...now, isBack: true, design: before.design } : now;

export function createMeasuring(options: Options) {
  const { isMeasuring, isArmed, slot, pause, onStatus, onLock } = options;
  const capture = createCapture();
  let isBusy = false;
  let isDone = false;
  /** The previous measured picture. */
  let last: MeasuredFrame | null = null;
  let began = 0;
  /** The number of the present attempt: results of earlier ones are stale. */
  let attempt = 0;
  let times = { frames: 0, infer: emptyTiming(), match: emptyTiming() };
  let reported = performance.now();

  function rescan() {
    attempt++;
    capture.rescan();
    isDone = false;
    last = null;
  }

  function report(now: number, took: number) {
    times.frames++;
    addTiming(times.infer, took);
    if (now - reported < REPORT_EVERY_MS) return;
    track({ k: 'frames', delta: times });
    times = { frames: 0, infer: emptyTiming(), match: emptyTiming() };
    reported = now;
  }

  async function look(frame: CameraFrame, began: number) {
    const own = attempt;
    const target = slot();
    const isCurrent = () => own === attempt && isMeasuring();
    const measured = stillBack(last, await vision.measure(frame.take(), last?.corners ?? null));
    const now = performance.now();
    report(now, now - began);
    if (!isCurrent()) return;
    last = measured;
    const counts = isArmed() ? measured : null;
    const status = capture.update(now / 1000, counts, counts ? captureKey(target, counts) : 0);
    onStatus({ capture: status, corners: measured?.corners ?? null });
    if (status.state !== LOCKED || !measured) return;
    const lock = await lockOf(measured, capture.result!, target, 'live');
    if (!isCurrent()) return;
    isDone = true;
    if (!onLock(lock)) rescan();
  }

  return {
    onFrame(frame: CameraFrame) {
      const now = performance.now();
      if (isBusy || isDone || !isMeasuring() || now - began < pause()) return;
      isBusy = true;
      began = now;
      look(frame, now)
        .catch((error) => {
          recordErrorOnce(error);
          rescan();
        })
        .finally(() => (isBusy = false));
    },
    /** A picture is being looked at. */
    isBusy: () => isBusy,
    /** Begins anew, with another hold. */
    rescan,
  };
}
